/*
 * Reads comma-separated text into a grid of cells. ReadCsv cuts the text into lines, SplitCsvLine
 * cuts a line into values, and a quote left open at the end of a line keeps the row and column
 * where they are, so that the next line is added to the same cell.
 */
#include "client/devtools/csv/csv_reader.h"

#include <algorithm>

CsvTable::Row& CsvTable::GetRow(size_t row) {
    if (row >= m_table.size()) m_table.resize(row + 1);
    return m_table[row];
}

void CsvTable::ExpandRow(Row& row, size_t lastCol) {
    if (lastCol >= row.size()) row.resize(lastCol + 1);
}

// Creates what is missing up to the cell. The reference holds only until the table or this row
// grows again.
std::string& CsvTable::operator()(size_t row, size_t column) {
    Row& cells = GetRow(row);
    ExpandRow(cells, column);
    return cells[column];
}

std::string CsvTable::ToString() const {
    std::string text;
    for (const Row& row : m_table) {
        for (size_t i = 0; i < row.size(); ++i) text += (i > 0 ? ",\"" : "\"") + row[i] + '"';
        text += '\n';
    }
    return text;
}

// Of the value at the beginning of the text; 0 when it is no quoted one. Without a single quote to end it, the first
// half of its last pair does.
static size_t ClosingQuoteOfCsvValue(std::string_view text) {
    if (!text.starts_with('"')) return 0;
    size_t closing = 0;
    // Steps over pairs of quotes. In "a""b",c the pair at 2 is passed and the single quote at 5
    // ends the value, which is a""b.
    for (size_t i = text.find('"', 1); i != std::string_view::npos; i = text.find('"', i + 2)) {
        if (i > 1) closing = i; // it is never empty
        if (!text.substr(i).starts_with("\"\"")) break;
    }
    return closing;
}

std::vector<std::string_view> CsvReader::SplitCsvLine(std::string_view line) {
    std::vector<std::string_view> values;
    while (!line.empty()) {
        if (const size_t closing = ClosingQuoteOfCsvValue(line)) {
            values.push_back(line.substr(1, closing - 1));
            line.remove_prefix(closing + 1);
        } else {
            values.push_back(line.substr(0, line.find_first_of(",\r\n")));
            line.remove_prefix(values.back().size());
            // Without this step the loop would stay in front of the line break forever.
            if (values.back().empty() && !line.starts_with(',')) { // a line break
                line.remove_prefix(1);
                continue;
            }
        }
        if (line.starts_with(',')) line.remove_prefix(1);
    }
    return values;
}

CsvTable CsvReader::ReadCsv(std::string_view csvText) {
    CsvTable table;
    size_t row = 0, column = 0;
    bool isInQuotes = false;
    while (!csvText.empty()) {
        const std::string_view line = csvText.substr(0, csvText.find_first_of("\r\n"));
        csvText.remove_prefix(line.size());
        csvText.remove_prefix(csvText.starts_with("\r\n") ? 2 : std::min<size_t>(1, csvText.size()));

        for (std::string_view value : SplitCsvLine(line)) {
            // A single quote both starts and ends with a quote, and taking off two characters
            // would go past its length. So it only opens or only closes, depending on the state.
            const bool isLoneQuote = value == "\"";
            const bool opens = isLoneQuote ? !isInQuotes : value.starts_with('"');
            const bool closes = isLoneQuote ? isInQuotes : value.ends_with('"');
            // The line break was cut away with the line and is put back here: "a on one line and
            // b" on the next give one cell with a, a break and b.
            if (isInQuotes) table.SetOrConcat(row, column, "\n");
            if (opens) value.remove_prefix(1);
            if (closes) value.remove_suffix(1);
            table.SetOrConcat(row, column, value);
            isInQuotes = (isInQuotes || opens) && !closes;
            if (!isInQuotes) ++column;
        }
        if (isInQuotes) continue;
        column = 0;
        // A blank line outside quotes also counts as a row, which appears in the table once a
        // later row is filled.
        ++row;
    }
    return table;
}
