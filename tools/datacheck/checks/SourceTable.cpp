/*
 * Splits a table's text into columns and rows, and finds places in it for the report. The
 * constructor does all the parsing, and later lookups only search its result. Cells and column
 * names are views into the table's own text, and each row points back to its table, so rows must
 * not outlive it.
 */
#include "tools/datacheck/checks/SourceTable.h"

#include <algorithm>
#include <iterator>

#include "matchcore/config/TableCursor.h"
#include "matchcore/config/TableReader.h"

namespace hc::datacheck {

SourceTable::SourceTable(std::string fileName, std::string text)
    : m_fileName(std::move(fileName)), m_text(std::move(text)) {
    // The views must refer to the member, because the parameter has been moved from and ends with
    // the constructor.
    std::string_view all = m_text;
    if (all.starts_with("\xEF\xBB\xBF")) all.remove_prefix(3);  // the byte order mark
    // Without any CR LF, find() returns npos and the whole text counts as the header.
    for (const std::string_view name : Split(all.substr(0, all.find("\r\n")), '\t')) {
        // Columns without a name are left out, so an index in m_columns can differ from the
        // position in the file: in "id", "", "name", the last has index 1.
        if (!name.empty()) m_columns.push_back(name);
    }
    const TableCursor::File position(m_fileName);
    Row row;
    detail::TableParser::Read(
        all, m_columns, [&](size_t column, std::string_view cell) { row.m_cells[column] = cell; },
        [&] {
            row.m_table = this;
            row.m_line = TableCursor::line();
            // The same Row object serves for every line, so its cells are cleared here. Otherwise
            // a short row would keep cells of the row before it.
            row.m_cells.assign(m_columns.size(), {});
        },
        [&] { m_allRows.push_back(row); });
    // Without a column "switch", Cell() returns an empty text, so every row is kept.
    std::ranges::copy_if(m_allRows, std::back_inserter(m_rows),
                         [](const Row& each) { return each.Cell("switch") != "#"; });
}

std::string_view SourceTable::Row::Cell(std::string_view column) const {
    const auto& columns = m_table->m_columns;
    const auto at = std::find(columns.begin(), columns.end(), column);
    return at == columns.end() ? std::string_view() : m_cells[static_cast<size_t>(at - columns.begin())];
}

SourceLocation SourceTable::Row::At(std::string_view column) const {
    return {m_table->m_fileName, m_line, std::string(column)};
}

const SourceTable::Row* SourceTable::Find(std::string_view column, std::string_view text) const {
    const auto at =
        std::find_if(m_allRows.begin(), m_allRows.end(), [&](const Row& row) { return row.Cell(column) == text; });
    return at == m_allRows.end() ? nullptr : &*at;
}

SourceLocation SourceTable::At(std::string_view keyColumn, std::string_view key, std::string_view column) const {
    const Row* row = Find(keyColumn, key);
    return row ? row->At(column) : WholeFile();
}

bool ReportLostRow(Report& report, const std::string& file, std::string_view text) {
    // Cells in these files may contain LF. So a row is lost only if the one before it has too many cells.
    constexpr std::string_view kFilesWithLines[] = {"PracticeStep", "PracticeRuleStep", "conststring_", "maskWord"};
    const bool mayHaveLines =
        std::ranges::any_of(kFilesWithLines, [&](std::string_view name) { return file.starts_with(name); });
    const auto tabsIn = [](std::string_view row) { return std::ranges::count(row, '\t'); };
    // The header sets the limit. With three columns it has 2 tabs: a row with a line break inside
    // a cell still has 2, but two full rows joined by LF have 4.
    const auto mostTabs = tabsIn(text.substr(0, text.find_first_of("\r\n")));
    for (const std::string_view row : Split(text, "\r\n")) {
        const size_t end = row.find('\n');
        if (end == row.npos || (mayHaveLines && tabsIn(row) <= mostTabs)) continue;
        const auto line = 1 + std::ranges::count(text.substr(0, static_cast<size_t>(&row[end] - text.data())), '\n');
        report.Add({file, static_cast<size_t>(line), {}},
                   "This line ends with LF only, so the rows after it are lost. Save the file with CR LF line ends.");
        return true;
    }
    return false;
}

}  // namespace hc::datacheck
