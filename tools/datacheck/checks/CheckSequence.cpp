/*
 * Treats the rows of a table as a graph, with the links that Sequence::following returns, and
 * looks for two mistakes: loops that nobody can leave, and rows that nobody can enter.
 * CheckLoops() follows the links backwards from the ends to find the rows that are fine, then
 * examines the rest. CheckReached() collects the targets of all links and reports the rows that
 * aren't among them. Callers can fill Sequence::starts with FirstId() or IdsIn(). Ids are views of
 * the table's text, not copies, so the table must outlive them.
 */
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

// Returns all ids to which these links lead from `start`, directly or indirectly.
std::set<Id> AllAfter(Id start, const Links& links) {
    // Contains `start` itself only if some path leads back to it. CheckLoops() relies on this.
    std::set<Id> found;
    std::vector<Id> open = {start};
    while (!open.empty()) {
        const auto row = links.find(open.back());
        open.pop_back();
        if (row == links.end()) continue;
        for (const Id next : row->second) {
            // An id is queued only when it is new, so the search ends even if the links form a
            // loop.
            if (found.insert(next).second) open.push_back(next);
        }
    }
    return found;
}

// Reports each loop without a way out once, at its last row in the file, which is probably the new one.
void CheckLoops(Report& report, const SourceTable& table, const Sequence& sequence) {
    constexpr Id kEnd;  // stands for all ids without a row
    Links links, backwards;
    for (const SourceTable::Row& row : table.rows()) {
        if (IsRow(row.Cell(sequence.id))) links.emplace(row.Cell(sequence.id), sequence.following(row));
    }
    for (const auto& [id, following] : links) {
        // Turns each link around. Targets without a row are gathered under kEnd, so one search
        // from there finds all rows that can finish. With A to B, B to 0, C to D and D to C, it
        // finds A and B.
        for (const Id next : following) backwards[links.contains(next) ? next : kEnd].push_back(id);
    }
    std::set<Id> done = AllAfter(kEnd, backwards);  // the rows from which players get to an end
    for (auto row = table.rows().rbegin(); row != table.rows().rend(); ++row) {
        const Id id = row->Cell(sequence.id);
        if (!links.contains(id) || done.contains(id)) continue;
        const std::set<Id> after = AllAfter(id, links), before = AllAfter(id, backwards);
        // All rows that lead here are settled now, including the others in the same loop, so a
        // loop gets one report.
        done.insert(before.begin(), before.end());
        // The row is in a closed loop if everything it leads to also leads back to it. If A leads
        // to B, and B and C lead to each other, A fails this test, because B never returns to A.
        // Sets are sorted, as includes() requires.
        if (!std::ranges::includes(before, after)) continue;  // leads to a loop, but isn't in it
        // Relies on `following` returning at least one id for the row.
        const Id next = links.at(id).front();
        report.Add(row->At(sequence.next), "Row {0} leads back to {1}, so players would never get out of this loop.",
                   id, next == id ? "itself" : Format("row {0}", next));
    }
}

void CheckReached(Report& report, const SourceTable& table, const Sequence& sequence) {
    std::set<Id> reached = sequence.starts;
    for (const SourceTable::Row& row : table.allRows()) {
        for (const Id next : sequence.following(row)) {
            // A row that leads to itself doesn't count as reached, since players would have to be
            // there already. Rows that are switched off do count as leading somewhere, but aren't
            // reported themselves.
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
            // A 0 or an empty piece may get into the result. It does no harm as a start, because
            // CheckReached() skips such ids anyway.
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
