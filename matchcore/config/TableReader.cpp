/*
 * Cuts a table into rows and cells and hands them to callbacks, without knowing the row's type.
 * For each row, both parsers move the cursor and call beginRow, then onCell for the cells of known
 * columns, and finally endRow unless the row was dropped. onCell gets the column's index in
 * `columns`, not its place in the file, so files may order their columns freely. In the text form,
 * cells are views into the input, so a callback must copy what it keeps.
 */
#include "matchcore/config/TableReader.h"

#include <algorithm>
#include <pugixml.hpp>

#include "base/Debug.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

constexpr std::string_view kLineEnd = "\r\n";
// Some editors write a byte order mark at the start of a file. It must not become part of the first column's name.
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

}  // namespace

bool HasRows(std::string_view text) {
    const bool hasRows = text.find(kLineEnd) != std::string_view::npos;
    // The message takes the file's name from the cursor, so it needs an open TableCursor::File.
    if (!hasRows) Debug::LogErrorFormat("配置文件{0}，未读出内容！", TableCursor::file());
    return hasRows;
}

namespace detail {

namespace {

constexpr size_t kUnknown = SIZE_MAX;

size_t FindColumn(const std::vector<std::string_view>& columns, std::string_view name) {
    const auto at = std::find(columns.begin(), columns.end(), name);
    return at == columns.end() ? kUnknown : static_cast<size_t>(at - columns.begin());
}

// Returns whether a cell drops its row. Not called for a table that declares the column "switch" and handles it itself.
bool IsSwitchedOff(std::string_view column, std::string_view cell) {
    return column == "switch" && cell == "#";
}

// Removes the first piece from `rest`, and returns it. Sets `isLast` if no separator follows the piece.
std::string_view TakePiece(std::string_view& rest, std::string_view separator, bool& isLast) {
    const size_t end = rest.find(separator);
    isLast = end == std::string_view::npos;
    const std::string_view piece = rest.substr(0, end);
    // Empty pieces count too: with a tab as separator, "5\t\t7" gives "5", "" and "7", and only
    // the last sets `isLast`.
    rest.remove_prefix(isLast ? rest.size() : end + separator.size());
    return piece;
}

}  // namespace

void TableParser::Read(std::string_view text, const std::vector<std::string_view>& columns, const OnCell& onCell,
                       const std::function<void()>& beginRow, const std::function<void()>& endRow) {
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    bool isLastLine = false;
    std::vector<std::string_view> header;
    std::vector<size_t> places;
    for (const std::string_view name : Split(TakePiece(text, kLineEnd, isLastLine), '\t')) {
        if (name.empty()) continue;
        header.push_back(name);
        places.push_back(FindColumn(columns, name));
    }
    if (TableCursor::observer) TableCursor::observer->OnColumns(columns, header);
    for (size_t line = 2; !isLastLine; ++line) {
        std::string_view rest = TakePiece(text, kLineEnd, isLastLine);
        if (rest.empty()) continue;
        TableCursor::SetRow(line);
        beginRow();
        bool isLastCell = false;
        bool isDropped = false;
        // A row with fewer cells than the header ends early, and its remaining columns get no
        // call.
        for (size_t i = 0; i < header.size() && !isLastCell && !isDropped; ++i) {
            const std::string_view cell = TakePiece(rest, "\t", isLastCell);
            if (places[i] == kUnknown) {
                isDropped = IsSwitchedOff(header[i], cell);
                continue;
            }
            TableCursor::SetColumn(header[i]);
            onCell(places[i], cell);
        }
        // Cells before "switch" have already reached onCell, but without endRow the row isn't
        // kept, and the next beginRow starts afresh.
        if (isDropped) continue;
        TableCursor::CountRow();
        endRow();
    }
    // Not reached if a callback throws, so the cursor still names the failing cell for as long as
    // its File exists.
    TableCursor::SetRow(0);
}

void TableParser::ReadXml(std::string_view text, const std::vector<std::string_view>& columns, const OnCell& onCell,
                          const std::function<void()>& beginRow, const std::function<void()>& endRow) {
    const pugi::xml_document document = LoadXmlConfig(text);
    for (const pugi::xml_node row : document.document_element().children()) {
        if (row.type() != pugi::node_element || IsCommented(row)) continue;
        TableCursor::SetRow(LineOf(text, row));
        beginRow();
        for (const pugi::xml_node cell : row.children()) {
            const size_t place = FindColumn(columns, cell.name());
            if (place == kUnknown) continue;
            TableCursor::SetColumn(columns[place]);
            // An element without text gives an empty cell. A missing element gives no call at all,
            // so the member's default stays.
            onCell(place, cell.text().get());
        }
        TableCursor::CountRow();
        endRow();
    }
    TableCursor::SetRow(0);
}

}  // namespace detail

}  // namespace hc
