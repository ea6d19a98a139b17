// Checks shot flights: from every part of the court there must be one for each way to score and to miss.
#include <algorithm>

#include "matchcore/flights/ShootSolutionManager.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

void CheckFlights(Content& content) {
    const auto& flights = Content::Table<ShootSolutionManager>();
    const SourceLocation bounds = content.WholeFile("shootsolutionset");
    // Five bounds cut the distances and the angles into six ranges each, and 6 * 6 = 36. A wrong
    // count is reported, but the flights are still checked below.
    if (flights.sectorCount() != ShootSolutionManager::SECTOR_FILES) {
        content.report.Add(bounds, "Five distances and five angles must divide the court into 36 sectors, not {0}.",
                           flights.sectorCount());
    }
    for (int32_t i = 0; i < ShootSolutionManager::SECTOR_FILES; ++i) {
        const SourceLocation place = content.WholeFile(Format("shoot_{0}", i));
        const auto* sector = flights.GetSector(i);
        // The checks below read the sector's lists, so a missing sector gets this one report and
        // no others.
        if (!sector) {
            content.report.Add(place, "This sector has no flights, so nobody can shoot from there.");
            continue;
        }
        for (const auto type : {ShootSolutionType::Shoot, ShootSolutionType::Layup}) {
            // Two types with two ways to go in make four kinds of flight that each sector needs.
            for (const bool bounces : {false, true}) {
                const bool isThere = std::any_of(
                    sector->success.begin(), sector->success.end(),
                    [&](const ShootSolution& flight) { return flight.m_type == type && flight.m_BounceIn == bounces; });
                if (!isThere) {
                    content.report.Add(place, "There is no flight of a {0} that {1}.", type,
                                       bounces ? "bounces in" : "goes in clean");
                }
            }
            // A miss is sorted by its greatest height: each rebound type has a range in
            // reBoundHByType, with the enum's value as index. Both ends belong to the range, so a
            // flight exactly on a border shared by two ranges would count for both.
            for (const auto& [band, name] : EnumTable(ReboundType{})) {
                const RangeValue& range = flights.reBoundHByType[static_cast<size_t>(band)];
                const bool isThere =
                    std::any_of(sector->fail.begin(), sector->fail.end(), [&](const ShootSolution& flight) {
                        return flight.m_type == type && range.min <= flight.m_fMaxHeight &&
                               flight.m_fMaxHeight <= range.max;
                    });
                if (!isThere)
                    content.report.Add(place, "There is no flight of a missed {0} with a {1} rebound.", type, name);
            }
        }
    }
}

}  // namespace hc::datacheck
