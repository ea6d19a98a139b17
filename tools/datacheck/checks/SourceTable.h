// A text table as its author sees it: lines, columns and cells. Checks use it to name the position of a problem, and to
// find cells that a table's reader ignores without an error.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/datacheck/checks/Report.h"

namespace hc::datacheck {

class SourceTable {
public:
    class Row {
    public:
        std::string_view Cell(std::string_view column) const;  // empty if there is no such column
        SourceLocation At(std::string_view column) const;

    private:
        friend class SourceTable;
        const SourceTable* m_table = nullptr;
        size_t m_line = 0;
        std::vector<std::string_view> m_cells;
    };

    SourceTable(std::string fileName, std::string text);
    SourceTable(const SourceTable&) = delete;
    SourceTable& operator=(const SourceTable&) = delete;

    const std::vector<std::string_view>& columns() const { return m_columns; }
    // The rows that the game reads. allRows() also has those that "#" in the column "switch" switches off.
    const std::vector<Row>& rows() const { return m_rows; }
    const std::vector<Row>& allRows() const { return m_allRows; }
    // Returns the first of allRows() with this text in the column, or nullptr.
    const Row* Find(std::string_view column, std::string_view text) const;
    // Returns the position of a cell: `column` of the row that has the key. If there is no such row, returns the whole
    // file.
    SourceLocation At(std::string_view keyColumn, std::string_view key, std::string_view column) const;
    SourceLocation WholeFile() const { return {m_fileName, 0, {}}; }

private:
    std::string m_fileName;
    std::string m_text;
    std::vector<std::string_view> m_columns;
    std::vector<Row> m_rows, m_allRows;
};

// Reports the first line that ends with LF only, so that the game doesn't find the row after it. Returns whether there
// is one.
bool ReportLostRow(Report& report, const std::string& file, std::string_view text);

}  // namespace hc::datacheck
