/*
 * Turns the text of two tables into maps keyed by row ID. The constructor registers one reading
 * function for each table. Each of them describes its columns, either as a member to fill or as a
 * function that parses the cell, and ReadById() then rebuilds the map from the rows.
 */
#include "client/platform/privileges/PlatformPrivilegeConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

using Privilege = PlatformPrivilegeData;

constexpr const char* kPrivileges = "PlatformPrivilege";
constexpr const char* kLinks = "PlatfromLink";

// Logs an error with the number of the cell's line. Line 0 has the titles.
void Complain(std::string_view column, std::string_view text, std::string_view cell) {
    // Counts the line breaks between the start of the table and the cell, so `cell` must be a view
    // into `text`, not a copy. Two breaks before the cell give row 2.
    Debug::LogErrorFormat("{0} {1} Error At Row : {2}", kPrivileges, column,
                          std::count(text.data(), cell.data(), '\n'));
}

// A cell such as "101:5&102:20" gives the pairs {101, 5} and {102, 20}. A pair that isn't made of
// two numbers is logged and skipped, while the others are kept. An empty cell is valid and means
// no additions.
void ReadAdditions(Privilege& row, std::string_view cell, std::string_view text) {
    for (const std::string_view pair : Split(cell, '&')) {
        std::string_view goods, amount;
        SplitPair(pair, ':', goods, amount);
        const auto key = ParseNumber<uint32_t>(goods);
        const auto value = ParseNumber<uint32_t>(amount);
        if (key && value) {
            row.Additions.emplace_back(*key, *value);
        } else if (!cell.empty()) {
            Complain("Additions", text, cell);
        }
    }
}

void ReadMatchTypes(Privilege& row, std::string_view cell, std::string_view text) {
    for (const std::string_view part : Split(cell, '&')) {
        const auto type = ParseNumber<uint32_t>(part);
        if (!type && !cell.empty()) Complain("Matchs", text, cell);
        // Keeps the first of equal types, so "1&2&1" gives 1 and 2.
        if (type && std::ranges::count(row.Matchs, *type) == 0) row.Matchs.push_back(*type);
    }
}

// Reads only the part after the '&': "7&300" stores 300. If the cell can't be split, the member
// keeps its default of 0.
CellReader<Privilege> SecondPart(uint32_t Privilege::*member) {
    return [member](Privilege& row, std::string_view cell) {
        std::string_view first, second;
        if (SplitPair(cell, '&', first, second)) ReadLenient(second, row.*member);
    };
}

template <class Row>
void ReadById(const TableReader<Row>& columns, std::string_view text, const char* file,
              OrderedMap<uint32_t, Row>& rows) {
    // Clearing first makes a repeated read replace the table instead of mixing old and new rows.
    rows.Clear();
    columns.Read(text, [&](Row& row) {
        if (rows.Contains(row.ID)) Debug::LogErrorFormat("{0} Had Contain Key : {1}", file, row.ID);
        // With a duplicate ID, the later row wins.
        rows.InsertOrAssign(row.ID, row);
    });
}

}  // namespace

PlatformPrivilegeConfig::PlatformPrivilegeConfig() {
    RegisterFile(kPrivileges, [this](std::string_view text) { ReadPrivileges(text); });
    RegisterFile(kLinks, [this](std::string_view text) { ReadLinks(text); });
}

void PlatformPrivilegeConfig::ReadPrivileges(std::string_view text) {
    using Row = Privilege;
    // Not static, unlike the columns in ReadLinks(): two of the functions capture `text`, and a
    // static table would keep the view from the first call.
    const TableReader<Row> columns = {
        {"id", &Row::ID},
        {"name", &Row::Name},
        {"icon", &Row::Icon},
        {"image", &Row::Image},
        {"additions", [text](Row& row, std::string_view cell) { ReadAdditions(row, cell, text); }},
        {"matchs", [text](Row& row, std::string_view cell) { ReadMatchTypes(row, cell, text); }},
        {"novice", SecondPart(&Row::Novice)},
        {"renew", SecondPart(&Row::Renew)},
        {"link", &Row::Link},
    };
    ReadById(columns, text, kPrivileges, privileges);
}

void PlatformPrivilegeConfig::ReadLinks(std::string_view text) {
    using Row = PlatformLinkData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::ID},
        {"link", [](Row& row, std::string_view cell) { row.Link = Trim(cell); }},
    };
    ReadById(kColumns, text, kLinks, links);
}

// Don't keep the pointer across a new read of the table, because ReadById() clears the map.
const PlatformPrivilegeData* PlatformPrivilegeConfig::GetPlatformPrivilegeDataByID(uint32_t id) const {
    return OrError(privileges.Find(id), "PlatformPrivilegeData Not Exist : {0}", id);
}

const PlatformLinkData* PlatformPrivilegeConfig::GetPlatformLinkDataByID(uint32_t id) const {
    return OrError(links.Find(id), "PlatfromLink Not Exist : {0}", id);
}

}  // namespace hc
