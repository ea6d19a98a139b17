// Checks a table whose rows lead to one another, such as the sections of the career or the steps of a lesson. Authors
// who copy a row may forget to change where the copy leads, or to make another row lead to it.
#pragma once

#include <functional>
#include <initializer_list>
#include <set>
#include <string_view>
#include <vector>

#include "tools/datacheck/checks/SourceTable.h"

namespace hc::datacheck {

struct Sequence {
    const char* id;    // the column with the ids of the rows
    const char* next;  // the column that says where a row leads
    // Where an author must write a row's id so that players get there, such as "next of another row".
    const char* wayThere;
    // The ids of the rows to which no other row needs to lead.
    std::set<std::string_view> starts;
    // Returns the ids of the rows to which a row leads. 0 and an empty id stand for an end.
    std::function<std::vector<std::string_view>(const SourceTable::Row& row)> following;
};

// Returns the id of the first row that isn't switched off; empty if there is none.
std::set<std::string_view> FirstId(const SourceTable& table, const char* column);
// Returns all ids in these columns, even in rows that are switched off.
std::set<std::string_view> IdsIn(const SourceTable& table, std::initializer_list<const char*> columns);

// Reports rows that lead back to themselves and never to an end, and rows to which no other row leads.
void CheckSequence(Report& report, const SourceTable& table, const Sequence& sequence);

}  // namespace hc::datacheck
