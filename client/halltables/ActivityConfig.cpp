/*
 * Loads the chest table into a vector in row order, and finds a chest by a linear search for its
 * type and id.
 */
#include "client/halltables/ActivityConfig.h"

#include "base/Find.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Each part overwrites the one before, so "101&205" gives 205. A part that isn't a number leaves
// the value as it was.
void ReadLastAward(ActivityData& chest, std::string_view cell) {
    for (const std::string_view part : Split(cell, '&')) chest.awards = ParseOr(part, chest.awards);
}

}  // namespace

ActivityConfig::ActivityConfig() {
    RegisterFile("Activity", [this](std::string_view text) { Read(text); });
}

void ActivityConfig::Read(std::string_view text) {
    using Row = ActivityData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"type", &Row::type},
        {"activity", &Row::activity},
        {"level_range", ValidList(&Row::level, '&')},
        {"awards", ReadLastAward},
        {"icon", &Row::icon},
    };
    // A new read replaces the rows, and with them the chests that earlier results of
    // GetActivityData point to.
    activityConfig.clear();
    kColumns.Read(text, [this](const Row& chest) { activityConfig.push_back(chest); });
}

const ActivityData* ActivityConfig::GetActivityData(uint32_t type, uint32_t id) const {
    CheckState();
    return FindIf(activityConfig, [=](const ActivityData& chest) { return chest.type == type && chest.id == id; });
}

}  // namespace hc
