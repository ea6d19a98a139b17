/*
 * Converts the text of single table cells to dates, unique pairs and links, for the column readers
 * of several tables.
 */
#include "client/halltables/TableCells.h"

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/CommonFunction.h"

namespace hc {

int64_t ReadLocalDate(std::string_view cell) {
    return cell == "0" ? 0 : CommonFunction::ConvertStrTimeInt(cell);
}

void ReadUniquePairs(Amounts& pairs, std::string_view cell) {
    ForEachPair(cell, '&', [&](std::string_view key, std::string_view value) {
        pairs.InsertUnique(ParseStrict<uint32_t>(key), ParseStrict<uint32_t>(value));
    });
}

void ReadLink(std::vector<uint32_t>& link, std::string_view cell) {
    // Appends one or two numbers: "12" adds 12, "12:3" adds 12 and 3. Parts after the second are
    // ignored.
    const auto parts = Split(cell, ':');
    link.push_back(ParseStrict<uint32_t>(parts[0]));
    if (parts.size() > 1) link.push_back(ParseStrict<uint32_t>(parts[1]));
}

}  // namespace hc
