/*
 * Tests the data tools: the CSV table reader, the workbook parser, the client of a table service,
 * the process runner and the directory copy. Workbooks come from a folder in the source tree, and
 * damaged or altered ones are built in memory by changing one zip entry. The service tests run
 * against a local HTTP server that hands out prepared replies in order and keeps the requests, so
 * that both directions can be checked. The last tests use real child processes, files and links.
 */
#include "base/disk.h"
#include "client/devtools/csv/csv_reader.h"
#include "client/devtools/data_tools/file_system.h"
#include "client/devtools/data_tools/google_sheets_excel_parser.h"
#include "client/devtools/data_tools/gridly_api.h"
#include "client/devtools/data_tools/process_runner.h"
#include "client/devtools/project_folder.h"
#include "engine/loop/at_end.h"
#include "support/local_server.h"
#include "support/test_app.h"
#include "support/test_folder.h"

#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>
#include <mutex>
#include <random>

namespace {

namespace Disk = Base::Disk;
namespace fs = std::filesystem;
using Kesmar::Platform::ProcessRunner;
using Kesmar::UI::GridlyAPI;
using Workbook = Kesmar::GoogleSheetsExcelParser;

// Relative, so the tests must start in the root of the source tree.
const std::string WorkbookFolder = "tests/client/devtools/data_tools/workbooks/";

// Ends a cell with | and a row with ; so that empty ones stay visible: "Hammer||12|;" has an empty
// second cell.
std::string cellsOf(const Workbook::SheetData& sheet) {
    std::string text;
    for (const auto& row : sheet.rows) {
        for (const auto& cell : row.cells) text += cell.value + "|";
        text += ";";
    }
    return text;
}

// A real workbook, in which one entry has another text.
std::string workbookWith(const std::string& entry, const std::function<std::string(std::string)>& change) {
    // The other entries are copied unchanged and in order. A name that matches no entry gives the
    // workbook back with its contents unaltered.
    Base::Pack::ZipReader original(*Disk::read(WorkbookFolder + "by_calc.xlsx"));
    std::vector<Base::Pack::ZipFile> files;
    for (const std::string& name : original.names()) {
        files.push_back({name, name == entry ? change(*original.read(name)) : *original.read(name)});
    }
    return Base::Pack::writeZip(files);
}

// Swaps just the XML of the sheet that the tests load as "Prices"; the workbook around it stays
// real.
std::string workbookWithRows(const std::string& rows) {
    return workbookWith("xl/worksheets/sheet1.xml", [&](auto) { return "<w><sheetData>" + rows + "</sheetData></w>"; });
}

class TableService : public testing::Test {
protected:
    // No Content-Length is sent, so the closing of the connection marks the end of the body.
    static std::string reply(int status, const std::string& body, const std::string& headers = {}) {
        return "HTTP/1.1 " + std::to_string(status) + " X\r\nConnection: close\r\n" + headers + "\r\n" + body;
    }
    static GridlyAPI::Records records(int count) { return GridlyAPI::Records(size_t(count), {"id", "path", {}}); }
    static std::string bodyOf(const std::string& request) { return request.substr(request.find("\r\n\r\n") + 4); }

    std::string answer(const std::string& request) {
        const std::lock_guard guard(lock);
        asked.push_back(request);
        // The request was counted just before, so the first one gets index 0. With three answers,
        // the fifth request gets index 2 again. A test must fill answers before it sends anything,
        // or at() throws.
        return answers.at(std::min(asked.size(), answers.size()) - 1);
    }

    Engine::TestApp app;
    std::mutex lock;
    std::vector<std::string> asked, answers; // the last answer is repeated
    // Declared after the lock and the lists its handler uses, so it is destroyed before them; api
    // needs its address and comes last.
    LocalServer server{[this](const std::string& request) { return answer(request); }};
    const GridlyAPI api{server.address() + "/v1", "the-key"};
};

} // namespace

TEST(CsvReader, ReadsQuotesAndLineBreaks) {
    // Doubled quotes stay doubled, and a comma at the end of a line adds no cell. In a quoted cell
    // that spans lines, a comma before the break comes out as a line break as well.
    const std::pair<const char*, const char*> cases[] = {
        {"a,b\r\nc\n", "<a><b>;<c>;"},
        {"a,,b,\n\nc", "<a><><b>;;<c>;"},
        {R"("a,b","say ""so"" twice",x"y)", R"(<a,b><say ""so"" twice><x"y>;)"},
        {"1,\"first\nsecond\",2\n3", "<1><first\nsecond><2>;<3>;"},
        {"\"a,b\nc\"", "<a\nb\nc>;"},
        {"\"\nin\n\",after", "<\nin\n><after>;"},
        {R"("",x)", "<><x>;"},
    };
    for (const auto& [text, expected] : cases) {
        CsvTable table = CsvReader::ReadCsv(text);
        std::string cells;
        for (size_t row = 0; row < table.RowsCount(); ++row) {
            for (const std::string& cell : table.GetRow(row)) cells += "<" + cell + ">";
            cells += ";";
        }
        EXPECT_EQ(cells, expected) << text;
    }
    CsvTable table;
    // Writing to (1, 1) makes the table grow: row 0 comes out as an empty line and the cell before
    // this one as "". The inner quote is not doubled.
    table(1, 1) = "a\"b";
    EXPECT_EQ(table.ToString(), "\n\"\",\"a\"b\"\n");
}

TEST(Workbooks, ThoseOfTwoOfficeProgramsReadAlike) {
    for (const char* file : {"by_calc.xlsx", "by_gnumeric.xlsx"}) {
        SCOPED_TRACE(file);
        const auto workbook = Workbook::Load(WorkbookFolder + file, false);
        ASSERT_EQ(workbook->Sheets().size(), 2u);
        const Workbook::SheetData& prices = workbook->LoadSheet("Prices");
        // The 25 empty cells put "far" at index 27, which is column AB. The column count below
        // stays 3 all the same, so it is not the length of the longest row.
        EXPECT_EQ(cellsOf(prices), "Hammer||12|12.25|;Hammer|24|" + std::string(25, '|') + "far|;");
        EXPECT_EQ(prices.columnCount, 3);
        EXPECT_EQ(cellsOf(workbook->FindSheet("Größen & Texte")->Load()), "two words|Grüße <3\naus Withy|;");
        EXPECT_THROW(workbook->LoadSheet("None"), std::runtime_error);
    }
}

TEST(Workbooks, OwnSheetsComeFirstAndDumpsStayInTheirFolder) {
    // Made absolute because the working directory changes before this path is used.
    const std::string other = fs::absolute(WorkbookFolder + "by_gnumeric.xlsx");
    const std::string renamed = workbookWith("xl/workbook.xml", [](std::string xml) {
        return xml.replace(xml.find("Größen"), std::strlen("Größen"), "/../../up");
    });
    const TestFolder folder;
    // Created after the folder, so the old working directory is back before the folder object
    // goes.
    const Engine::AtEnd back = [before = fs::current_path()] { fs::current_path(before); };
    fs::current_path(folder.path());

    Workbook workbook(renamed, true);
    workbook.LoadSubSheet(other);
    // Both workbooks have a sheet of this name, and the one from the main workbook has to win.
    EXPECT_EQ(workbook.FindSheet("Prices"), &workbook.Sheets()[0]);
    EXPECT_EQ(cellsOf(workbook.LoadSheet("Größen & Texte")), cellsOf(workbook.LoadSheet("/../../up & Texte")));
    // Characters such as slashes, dots, spaces and & turn into underscores, so a sheet name cannot
    // lead the dump out of Economy.
    EXPECT_EQ(Disk::read("Economy/debug________up___Texte.txt"), "two words,Grüße <3\naus Withy,\n");
}

TEST(Workbooks, DamageIsAnErrorAndNeverACrash) {
    // " 7.0\n" becomes 7 while 7.00 keeps its zeros, and 5000000000.0 loses its fraction without
    // being squeezed into 32 bits. The cells without a reference follow the one before.
    const char* numbers = "<row><c r=\"A1\"><v> 7.0\n</v></c><c><v>7.00</v></c><c><v>5000000000.0</v></c></row>";
    EXPECT_EQ(cellsOf(Workbook(workbookWithRows(numbers), false).LoadSheet("Prices")), "7|7.00|5000000000|;");
    std::string wide, deep;
    // XFD is column 16384, the last one a sheet may have, so a single such row is within the
    // format. 600 of them would come to 9,830,400 cells, and it is this sum that must be refused.
    for (int i = 0; i < 600; ++i) wide += R"(<row><c r="XFD1"/></row>)";
    // Tags this deep would exhaust the stack of a parser that recursed without a limit.
    for (int i = 0; i < 200'000; ++i) deep += "<a>";
    for (const std::string& rows :
         {std::string(R"(<row><c r="XFE1"/></row>)"), std::string(R"(<row><c r="ZZZZZZZZZZZZ1"/></row>)"),
          std::string(R"(<row><c r="A1" t="s"><v>99</v></c></row>)"), wide, deep}) {
        EXPECT_THROW(Workbook(workbookWithRows(rows), false).LoadSheet("Prices"), std::runtime_error)
            << rows.substr(0, 40);
    }

    // The fixed seed repeats the same damage in each run.
    std::mt19937 random(1);
    int refused = 0;
    for (int i = 0; i < 150; ++i) {
        const char* entries[] = {"xl/workbook.xml", "xl/sharedStrings.xml", "xl/worksheets/sheet1.xml"};
        const std::string bytes = workbookWith(entries[i % 3], [&](std::string xml) {
            for (int hit = 0; hit < 3; ++hit) xml[random() % xml.size()] = "<>\"/A9&"[random() % 7];
            return xml;
        });
        try {
            // One workbook in ten is also cut off at a random length. Any exception but a
            // runtime_error escapes the handler and fails the test.
            Workbook(i % 10 ? bytes : bytes.substr(0, random() % bytes.size()), false).LoadSheet("Prices");
        } catch (const std::runtime_error&) {
            ++refused;
        }
    }
    // Shows that the damage really reaches the parser; without it, a loop that refused nothing
    // would pass.
    EXPECT_GT(refused, 50);
}

TEST_F(TableService, DownloadsPageByPageUntilTheTotalOrACancel) {
    const std::string full = Base::toJson(records(1000)), total = "X-Total-Count: 2500\r\n";
    // The total of 2500 takes three pages, so the shares are 0, 1000/2500, 2000/2500 and 1. The
    // fourth reply has no total and serves the later calls.
    answers = {reply(200, full, total), reply(200, full, total), reply(200, Base::toJson(records(500)), total),
               reply(200, full)};
    std::vector<float> shares;
    const auto note = [&](float share) {
        shares.push_back(share);
        // False means carry on; the last call below returns true, which cancels and yields no
        // view.
        return false;
    };
    EXPECT_EQ(api.GetFullView("a/b", {"en", "d&e"}, note, GridlyAPI::FilteringQuery{"c", "=", "\"x\""})->size(), 2500u);
    EXPECT_EQ(shares, (std::vector<float>{0, 0.4f, 0.8f, 1}));
    // The third page starts at offset 2000. Slash, ampersand and the JSON of page and query must
    // arrive percent-encoded, or they would break up the address.
    EXPECT_EQ(asked.at(2).substr(0, asked[2].find(" HTTP")),
              "GET /v1/views/a%2Fb/records?columnIds=en,d%26e&page=%7B%22offset%22%3A2000%2C%22limit%22%3A1000%7D"
              "&query=%7B%20%22c%22%3A%20%7B%20%22%3D%22%3A%20%22%5C%22x%5C%22%22%20%7D%20%7D");
    EXPECT_NE(asked[2].find("Authorization: ApiKey the-key\r\n"), std::string::npos);

    // Without a total, one full page counts as the whole view, although the server would go on
    // repeating it.
    EXPECT_EQ(api.GetFullView("v", {}, note)->size(), 1000u); // without a total
    EXPECT_EQ(shares.back(), 1);
    EXPECT_FALSE(api.GetFullView("v", {}, [](float) { return true; }));
}

TEST_F(TableService, TextsComeThroughWithQuotesAndEmoji) {
    answers = {reply(200, R"([{"id":"k","path":null,"cells":[
        {"columnId":"en","value":"\u00e9 \U00e9 \u0022q\u0022 \u005c \u000a \\u00e9 \ud83d\ude00","dependencyStatus":"upToDate"},
        {"columnId":"n","value":[1,2]},{"columnId":"x"}]}])"),
               reply(201, "")};
    auto view = api.GetView("v", {}, {});
    const auto cells = view.at(0).cells;
    EXPECT_EQ(cells.at(0).GetValue<std::string>(), "é é \"q\" \\ \n \\u00e9 😀");
    EXPECT_EQ(cells.at(1).GetArray<int>(), (std::vector{1, 2}));
    // A list asked for as text is an error, whereas a cell without a value just gives nothing.
    EXPECT_THROW(cells[1].GetValue<std::string>(), Base::JsonError);
    EXPECT_FALSE(cells.at(2).GetValue<std::string>());

    api.PostRecordsBatch("v", view);
    // The batch call empties the vector it is given, so a caller who still needs the records has
    // to keep a copy.
    EXPECT_TRUE(view.empty());
    EXPECT_NE(
        asked.at(1).find(R"("value":"é é \"q\" \\ \n \\u00e9 😀","referencedIds":null,"dependencyStatus":"upToDate")"),
        std::string::npos)
        << asked[1];
}

TEST_F(TableService, UploadsInBatchesAndAsksBeforeEachRetry) {
    // 2001 records make batches of 1000, 1000 and 1. The second is refused once and sent again,
    // hence four requests; the last reply serves the final two.
    answers = {reply(201, ""), reply(500, "busy"), reply(201, "")};
    int failures = 0;
    api.PostRecords("v", records(2001), {}, [&](const std::string& failure) {
        ++failures;
        // True asks for another try, so the message has to begin this way for the upload to go on.
        return failure.starts_with("GridlyAPI.PostRecordsBatch failed: ");
    });
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "busy"));
    EXPECT_EQ(failures, 1);
    std::vector<size_t> sizes;
    for (const std::string& request : asked)
        sizes.push_back(Base::fromJson<GridlyAPI::Records>(bodyOf(request)).size());
    EXPECT_EQ(sizes, (std::vector<size_t>{1000, 1000, 1000, 1}));

    // The callback cancels as soon as the share is above 0, after the first batch: 4 requests
    // before and 1 now make 5.
    api.PostRecords("v", records(2001), [](float share) { return share > 0; });
    EXPECT_EQ(asked.size(), 5u);
    EXPECT_THROW(api.DeleteRecords("v", {"a"}), GridlyAPI::GridlyException); // 201 is not its answer
    EXPECT_TRUE(app.log().has(Engine::Log::Error, ""));
    EXPECT_EQ(bodyOf(asked.back()), R"({"ids":["a"]})");
}

TEST_F(TableService, AFileGoesAsAFormWhoseBoundaryItDoesNotHold) {
    const TestFolder folder;
    // The length is given because the bytes begin with a zero, at which a plain C string would
    // end. They contain "boundary0", so the client has to move on to "boundary1".
    const std::string bytes("\0\r\n--boundary0--", 16);
    Disk::write(folder.path() + "/f", bytes);
    answers = {reply(201, R"({"id":"7","size":16})")};
    EXPECT_EQ(api.PostBinaryFile("v", "r 1", "c", "a\"b.png", folder.path() + "/f", "image/png").size, 16);
    EXPECT_TRUE(asked.at(0).starts_with("POST /v1/views/v/files?recordId=r%201&columnId=c "));
    EXPECT_NE(asked[0].find("Content-Type: multipart/form-data; boundary=boundary1\r\n"), std::string::npos);
    EXPECT_EQ(bodyOf(asked[0]),
              "--boundary1\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a%22b.png\"\r\n"
              "Content-Type: image/png\r\n\r\n" +
                  bytes + "\r\n--boundary1--\r\n");
}

TEST(ProcessRunner, TellsHowARealChildHasEnded) {
    Engine::TestApp app;
    const TestFolder folder;
    Disk::makeFolders(folder.path() + "/content");
    Disk::makeFolders(folder.path() + "/external");
    // Scripts are looked up in the folder "external" beside the content folder given here.
    Dunmere::ProjectFolder::SetData(folder.path() + "/content");
    // The script takes its exit code and a number of lines to print on both streams, then lists
    // its other arguments. The space in its name tests the quoting of paths.
    Disk::write(folder.path() + "/external/a b.py",
                "import sys\n"
                "for _ in range(int(sys.argv[2])): print('o' * 99); print('e' * 99, file=sys.stderr)\n"
                "print(sys.argv[3:])\n"
                "sys.exit(int(sys.argv[1]))\n");
    // Quotes group words as in a shell and "" stays an empty argument, but no shell runs: ;rm and
    // $HOME arrive as plain text.
    EXPECT_EQ(ProcessRunner::RunExternalScriptForOutput("a b.py", R"(0 0  "x y"z ;rm $HOME "")"),
              "['x yz', ';rm', '$HOME', '']\n");
    // 5000 lines of 100 bytes and "[]\n" make 500,003. As much goes to stderr, so both pipes must
    // be drained while the child runs, or it would block.
    EXPECT_EQ(ProcessRunner::RunExternalScriptForOutput("a b.py", "0 5000").size(), 500'003u); // more than a pipe holds
    // Exit code 100 has a different meaning for each call: an authentication error here, invalid
    // data in the next.
    EXPECT_THROW(ProcessRunner::RunExternalScriptForOutput("a b.py", "100 0"), ProcessRunner::AuthenticationError);
    EXPECT_THROW(ProcessRunner::RunExternalScript("a b.py", "100 0"), ProcessRunner::InvalidDataError);
    EXPECT_EQ(ProcessRunner::RunExternalScriptForExitCode("a b.py", "1 0"), 1);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "FAILED cmdLine.\nExit code: 1\nOUT: []\n\nERR: "));

    EXPECT_TRUE(ProcessRunner::RunPythonProcess(folder.path(), "\"external/a b.py\"", "0 1"));
    EXPECT_FALSE(ProcessRunner::RunProcess("", "sh", R"(-c "echo a; echo; echo b >&2; exit 3")"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Error running command: sh\nstdout:\na\n\nstderr:\nb\n"));
    // The limit of 0.05 seconds has to end the wait long before the child would finish.
    EXPECT_THROW(ProcessRunner::RunProcess("", "sleep", "1000", 0.05f), std::runtime_error);
    EXPECT_THROW(ProcessRunner::RunProcess("", "no-such-program", ""), std::runtime_error);
}

TEST(CopyDirectory, ReplacesAndKeepsAndFollowsNoLink) {
    Engine::TestApp app;
    const TestFolder folder;
    // "from2" starts with the text "from" without lying inside it, so a bare comparison of
    // prefixes would refuse this copy.
    const std::string from = folder.path() + "/from", to = folder.path() + "/from2",
                      outside = folder.path() + "/outside";
    Disk::makeFolders(from + "/sub");
    Disk::makeFolders(to);
    // Each file holds its own path, which later tells where a copy came from.
    for (const std::string& file : {from + "/a", from + "/b", from + "/sub/c", to + "/a", to + "/kept", outside})
        Disk::write(file, file);
    // Points back at its own parent, so a copy that followed it would never end.
    fs::create_directory_symlink(from, from + "/loop");
    // The target already has a link named b. It must be replaced by a file, since writing through
    // it would overwrite the file outside.
    fs::create_symlink(outside, to + "/b");

    EXPECT_TRUE(Kesmar::IO::FileSystem::CopyDirectory(from, to));
    for (const char* name : {"/a", "/b", "/sub/c"}) EXPECT_EQ(Disk::read(to + name), from + name);
    EXPECT_EQ(Disk::read(to + "/kept"), to + "/kept");
    EXPECT_EQ(Disk::read(outside), outside);
    EXPECT_TRUE(fs::is_symlink(to + "/loop"));

    // A folder cannot be copied into itself, be it directly, into a subfolder yet to be made, or
    // by way of a link that leads back.
    for (const std::string& inside : {from, from + "/sub/new", from + "/loop/x"}) {
        EXPECT_FALSE(Kesmar::IO::FileSystem::CopyDirectory(from, inside));
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Error saving:"));
}
