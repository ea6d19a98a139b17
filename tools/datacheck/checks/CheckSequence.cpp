#include "tools/datacheck/checks/CheckSequence.h"

#include <algorithm>
#include <map>

#include "base/Text.h"

namespace hc::datacheck {

namespace {

using Id = std::string_view;
using Links = std::map<Id, std::vector<Id>>;

bool IsRow(Id id) {
    return !id.empty() && id != "0";
}

// Returns all ids to which the way from a row can lead. An end is among them as an id without a row.
std::set<Id> AllAfter(Id start, const Links& links) {
    std::set<Id> found;
    std::vector<Id> open = {start};
    while (!open.empty()) {
        const auto row = links.find(open.back());
        open.pop_back();
        if (row == links.end()) continue;
        for (const Id next : row->second) {
            if (found.insert(next).second) open.push_back(next);
        }
    }
    return found;
}

// Reports each loop without a way out once, at its last row in the file, which is probably the new one.
void CheckLoops(Report& report, const SourceTable& table, const Sequence& sequence) {
    Links links;
    for (const SourceTable::Row& row : table.rows()) {
        if (IsRow(row.Cell(sequence.id))) links.emplace(row.Cell(sequence.id), sequence.following(row));
    }
    std::set<Id> reported;
    for (auto row = table.rows().rbegin(); row != table.rows().rend(); ++row) {
        const Id id = row->Cell(sequence.id);
        const std::set<Id> after = AllAfter(id, links);
        const auto leadsBack = [&](Id other) { return AllAfter(other, links).contains(id); };
        if (after.empty() || reported.contains(id) || !std::ranges::all_of(after, leadsBack)) continue;
        reported.insert(after.begin(), after.end());
        const Id next = links.at(id).front();
        report.Add(row->At(sequence.next), "Row {0} leads back to {1}, so players would never get out of this loop.",
                   id, next == id ? "itself" : Format("row {0}", next));
    }
}

void CheckReached(Report& report, const SourceTable& table, const Sequence& sequence) {
    std::set<Id> reached = sequence.starts;
    for (const SourceTable::Row& row : table.allRows()) {
        for (const Id next : sequence.following(row)) {
            if (next != row.Cell(sequence.id)) reached.insert(next);
        }
    }
    for (const SourceTable::Row& row : table.rows()) {
        const Id id = row.Cell(sequence.id);
        if (!IsRow(id) || reached.contains(id)) continue;
        report.Add(row.At(sequence.id),
                   "Nothing leads to row {0}, so players never get there. Its id must be in the column {1}.", id,
                   sequence.wayThere);
    }
}

}  // namespace

std::set<std::string_view> FirstId(const SourceTable& table, const char* column) {
    if (table.rows().empty()) return {};
    return {table.rows().front().Cell(column)};
}

std::set<std::string_view> IdsIn(const SourceTable& table, std::initializer_list<const char*> columns) {
    std::set<std::string_view> ids;
    for (const SourceTable::Row& row : table.allRows()) {
        for (const char* column : columns) {
            const auto parts = Split(row.Cell(column), '&');
            ids.insert(parts.begin(), parts.end());
        }
    }
    return ids;
}

void CheckSequence(Report& report, const SourceTable& table, const Sequence& sequence) {
    CheckLoops(report, table, sequence);
    CheckReached(report, table, sequence);
}

}  // namespace hc::datacheck
