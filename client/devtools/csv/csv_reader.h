#pragma once

#include <string>
#include <string_view>
#include <vector>

// A grid of texts that grows to wherever it is read or written. Rows may differ in length.
class CsvTable {
public:
    using Row = std::vector<std::string>;

    size_t RowsCount() const { return m_table.size(); }
    Row& GetRow(size_t row);
    static void ExpandRow(Row& row, size_t lastCol);
    std::string& operator()(size_t row, size_t column);
    void SetOrConcat(size_t row, size_t column, std::string_view text) { (*this)(row, column) += text; }

    std::string ToString() const; // each cell between quotes, as it is

private:
    std::vector<Row> m_table;
};

// Reads comma-separated text, in which a quoted value may run over several lines. Doubled quotes stay doubled.
class CsvReader {
public:
    static CsvTable ReadCsv(std::string_view csvText);
    static std::vector<std::string_view> SplitCsvLine(std::string_view line); // a last comma adds no value
};
