/*
 * Reads the sheets of an Excel workbook straight from the XML entries of its zip archive. The
 * constructor loads the shared texts and the list of sheets, while the cells of a sheet are parsed
 * only when LoadSheet asks for them. Sheets are also searched for in the parsers below this one,
 * and each is read with the archive and texts of its own workbook. In debug mode each stage also
 * writes what it has read to a text file.
 */
#include "client/devtools/data_tools/google_sheets_excel_parser.h"

#include "base/disk.h"
#include "base/pack/xml.h"
#include "base/text.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace Kesmar {

using Base::Pack::XmlDocument;
using Base::Pack::XmlElement;

// GetColumnIndex checks this after each letter, which also keeps a long label from overflowing its
// int.
static constexpr int MaxSheetColumns = 16'384;
// Of one sheet. A small file could otherwise fill the memory, with far columns or with one long text in all cells.
static constexpr size_t MaxSheetBytes = 256u << 20;

static std::vector<XmlElement> ChildrenOfFirst(const XmlDocument& document, const std::string& name) {
    const auto element = document.root().first(name);
    if (!element) throw std::runtime_error("The workbook has no element " + name);
    return element->children();
}

static std::string CellText(const XmlElement& cell) {
    for (const XmlElement& child : cell.children()) {
        // A cell with a formula has the formula and its result as separate children, and only the
        // result is wanted. A cell without a "v" gives its whole text.
        if (child.name() == "v") return child.text(); // without the formula that it comes from
    }
    return cell.text();
}

// "7.0" becomes "7"; all else stays.
static std::string WithoutZeroFraction(std::string value) {
    constexpr const char* Blanks = " \t\r\n";
    const size_t first = value.find_first_not_of(Blanks), end = value.find_last_not_of(Blanks) + 1;
    const std::string bare = first == std::string::npos ? "" : value.substr(first, end - first);
    const auto whole = Base::toNumber<std::int64_t>(bare.substr(0, bare.find('.')));
    // The number is written out again and compared, so only the exact form is shortened: "07.0"
    // and "7.50" stay as they are, and so does a whole part too large for 64 bits.
    return whole && Base::toText(*whole) + ".0" == bare ? Base::toText(*whole) : std::move(value);
}

std::unique_ptr<GoogleSheetsExcelParser> GoogleSheetsExcelParser::Load(const std::string& filePath, bool debug) {
    auto bytes = Base::Disk::read(filePath);
    if (!bytes) throw std::runtime_error("Cannot read " + filePath);
    return std::make_unique<GoogleSheetsExcelParser>(std::move(*bytes), debug);
}

GoogleSheetsExcelParser::GoogleSheetsExcelParser(std::string workbookBytes, bool debug)
    : m_zipFile(std::move(workbookBytes)), m_debug(debug) {
    LoadSharedStrings();
    LoadWorkbookSheets();
}

std::string GoogleSheetsExcelParser::ReadEntry(const std::string& name) {
    auto text = m_zipFile.read(name);
    if (!text) throw std::runtime_error("The workbook has no " + name);
    return std::move(*text);
}

void GoogleSheetsExcelParser::LoadSharedStrings() {
    const XmlDocument document(ReadEntry("xl/sharedStrings.xml"));
    // Cells refer to a text by its position in this list, so empty items must be kept too.
    for (const XmlElement& item : document.root().children()) m_sharedStrings.push_back(item.text());
    if (!m_debug) return;
    std::string lines;
    for (const std::string& text : m_sharedStrings) {
        // Line breaks are written as \n, so that each text takes one line of the dump and can be
        // found by its number.
        for (const char c : text) lines += c == '\n' ? "\\n" : c == '\r' ? "" : std::string(1, c);
        lines += '\n';
    }
    Dump("sharedStrings", lines);
}

void GoogleSheetsExcelParser::LoadWorkbookSheets() {
    const XmlDocument document(ReadEntry("xl/workbook.xml"));
    std::string lines;
    for (const XmlElement& sheet : ChildrenOfFirst(document, "sheets")) {
        const auto id = Base::toNumber<int>(sheet.attribute("sheetId"));
        if (!id) throw std::runtime_error("A sheet of the workbook has no id");
        // A sheet keeps the way back to its workbook, which LoadSheet needs when the sheet was
        // found through another parser.
        m_sheets.emplace_back(*this, std::string(sheet.attribute("name")), *id);
        lines += Base::toText(*id) + "\t" + m_sheets.back().name + "\n";
    }
    if (m_debug) Dump("workbook", lines);
}

GoogleSheetsExcelParser::Sheet* GoogleSheetsExcelParser::FindSheet(std::string_view name) {
    // The workbook's own sheets come first, so they hide sheets of the same name in the parsers
    // below. Among those, the first match wins.
    if (const auto own = std::ranges::find(m_sheets, name, &Sheet::name); own != m_sheets.end()) return &*own;
    for (const auto& parser : m_subParsers) {
        if (Sheet* sheet = parser->FindSheet(name)) return sheet;
    }
    return nullptr;
}

const GoogleSheetsExcelParser::SheetData& GoogleSheetsExcelParser::LoadSheet(const std::string& name) {
    Sheet* sheet = FindSheet(name);
    if (!sheet) throw std::runtime_error("Missing sheet: " + name);
    GoogleSheetsExcelParser& workbook = *sheet->m_parser;
    // Each call parses the entry again and replaces the data that the sheet held before.
    sheet->data =
        workbook.LoadSheetData(name, workbook.ReadEntry("xl/worksheets/sheet" + Base::toText(sheet->id) + ".xml"));
    return *sheet->data;
}

int GoogleSheetsExcelParser::GetColumnIndex(std::string_view label) {
    int number = 0;
    for (const char letter : label) {
        // The letters are digits from 1 to 26 without a zero: "AB" is 1 * 26 + 2 = 28, which gives
        // the index 27. An empty label gives -1.
        number = number * 26 + (letter - 'A' + 1);
        if (number > MaxSheetColumns)
            throw std::runtime_error("A column lies beyond the last one that a sheet can have");
    }
    return number - 1;
}

GoogleSheetsExcelParser::SheetData GoogleSheetsExcelParser::LoadSheetData(const std::string& name,
                                                                          std::string_view xml) const {
    const XmlDocument document(xml);
    SheetData data;
    size_t bytes = 0;
    for (const XmlElement& rowElement : ChildrenOfFirst(document, "sheetData")) {
        auto& cells = data.rows.emplace_back().cells;
        const std::vector<XmlElement> cellElements = rowElement.children();
        for (const XmlElement& cell : cellElements) {
            std::string value = CellText(cell);
            if (cell.attribute("t") == "s") {
                const auto index = Base::toNumber<size_t>(value);
                // The index comes from the file, so it is checked before it is used on the list.
                if (!index || *index >= m_sharedStrings.size())
                    throw std::runtime_error("A cell names a text that is not there");
                value = m_sharedStrings[*index];
            } else {
                value = WithoutZeroFraction(std::move(value));
            }
            const std::string_view place = cell.attribute("r");
            const int column = GetColumnIndex(place.substr(0, place.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ")));
            // Empty cells may be left out of the XML. If C follows A, one cell is held and the
            // column is 2, so a gap of 1 puts an empty cell at B. A cell without a place has
            // column -1 and simply goes behind the last one.
            const size_t gap = size_t(std::max(0, column - int(cells.size())));
            bytes += (gap + 1) * sizeof(SheetData::Cell) + value.size();
            // The check comes before the resize, so that the memory for a wide gap is never
            // requested.
            if (bytes > MaxSheetBytes) throw std::runtime_error("The sheet is too large: " + name);
            cells.resize(cells.size() + gap);
            cells.push_back({std::move(value)});
        }
        data.columnCount = std::max(data.columnCount, int(cellElements.size()));
    }
    if (!m_debug) return data;
    std::string lines;
    for (const SheetData::Row& row : data.rows) {
        for (const SheetData::Cell& cell : row.cells) lines += cell.value + ",";
        lines += '\n';
    }
    Dump(name, lines);
    return data;
}

void GoogleSheetsExcelParser::Dump(std::string name, const std::string& text) const {
    // A sheet's name comes from outside.
    std::ranges::replace_if(
        name, [](unsigned char c) { return c >= 0x80 || !(std::isalnum(c) || c == '-'); }, '_');
    // Everything but ASCII letters, digits and hyphens has become an underscore, so no folder can
    // be named here: "A/B 1" is written to debug_A_B_1.txt. Names that differ only in such
    // characters share one file.
    const std::string path = "Economy/debug_" + name.substr(0, 100) + ".txt";
    // A dump that fails throws, so in debug mode it also stops the loading.
    if (!Base::Disk::makeFolders("Economy") || !Base::Disk::write(path, text))
        throw std::runtime_error("Cannot write " + path);
}

} // namespace Kesmar
