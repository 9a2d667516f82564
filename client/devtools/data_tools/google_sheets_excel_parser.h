#pragma once

#include "base/pack/zip.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Kesmar {

// Reads the sheets of a workbook (".xlsx") as rows of texts. Those of its sub-workbooks are found as if they were its
// own. Whatever is missing or damaged is thrown. With `debug` it writes what it reads into "Economy/" in the working
// folder.
class GoogleSheetsExcelParser {
public:
    struct SheetData {
        struct Cell {
            std::string value;
        };
        struct Row {
            std::vector<Cell> cells; // from column A, with empty ones where the file has none
        };
        std::vector<Row> rows;
        int columnCount = 0; // the most cells that the file has in one row
    };

    class Sheet {
    public:
        Sheet(GoogleSheetsExcelParser& parser, std::string sheetName, int sheetId)
            : name(std::move(sheetName)), id(sheetId), m_parser(&parser) {}

        std::string name;
        int id;
        std::optional<SheetData> data;

        const SheetData& Load() { return data ? *data : m_parser->LoadSheet(name); }

    private:
        friend class GoogleSheetsExcelParser;
        GoogleSheetsExcelParser* m_parser;
    };

    static std::unique_ptr<GoogleSheetsExcelParser> Load(const std::string& filePath, bool debug);
    GoogleSheetsExcelParser(std::string workbookBytes, bool debug);
    GoogleSheetsExcelParser(const GoogleSheetsExcelParser&) = delete; // its sheets point at it

    void LoadSubSheet(const std::string& fileName) { m_subParsers.push_back(Load(fileName, m_debug)); }

    const std::vector<Sheet>& Sheets() const { return m_sheets; }
    Sheet* FindSheet(std::string_view name); // its own first
    const SheetData& LoadSheet(const std::string& name);

    static int GetColumnIndex(std::string_view label); // "A" is 0, "AA" 26

private:
    std::string ReadEntry(const std::string& name);
    void LoadSharedStrings();
    void LoadWorkbookSheets();
    SheetData LoadSheetData(const std::string& name, std::string_view xml) const;
    void Dump(std::string name, const std::string& text) const;

    Base::Pack::ZipReader m_zipFile;
    std::vector<std::string> m_sharedStrings;
    std::vector<Sheet> m_sheets;
    std::vector<std::unique_ptr<GoogleSheetsExcelParser>> m_subParsers;
    const bool m_debug;
};

} // namespace Kesmar
