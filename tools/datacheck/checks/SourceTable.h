// A text table as its author sees it: lines, columns and cells. The checks walk it wherever a reader keeps silent
// about what it can't use, and to say where something stands.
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
        std::string_view Cell(std::string_view column) const;  // empty when there is none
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
    const std::vector<Row>& rows() const { return m_rows; }
    // The first row that has the text in a column.
    const Row* Find(std::string_view column, std::string_view text) const;
    // The cell of that row, or the whole file when there is no such row.
    SourceLocation At(std::string_view keyColumn, std::string_view key, std::string_view column) const;
    SourceLocation WholeFile() const { return {m_fileName, 0, {}}; }

private:
    std::string m_fileName;
    std::string m_text;
    std::vector<std::string_view> m_columns;
    std::vector<Row> m_rows;
};

}  // namespace hc::datacheck
