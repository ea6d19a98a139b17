// Contains all shot flights, and picks one for each shot. The court around the basket is divided into sectors by
// distance and angle. Each sector has a file with flights that go in and flights that miss. Distances are measured on
// the ground from the rim. Angles go from the left corner (0) to the right corner (180); a point behind the basket
// counts as its mirror image in front. The program dataforge makes these files (tools/dataforge/flights).
#pragma once

#include <array>
#include <map>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Random.h"
#include "matchcore/flights/ShootSolution.h"
#include "matchcore/terms/MatchTypes.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

class ShootSolutionManager : public ConfigBase {
public:
    static constexpr int32_t SECTOR_FILES = 36;

    struct ShootSolutionSector {
        const std::vector<ShootSolution>& list(bool bSuccess) const { return bSuccess ? success : fail; }

        std::vector<ShootSolution> success;
        std::vector<ShootSolution> fail;
    };
    template <class T>
    using PerRebound = std::array<T, 3>;  // indexed by ReboundType

    ShootSolutionManager();

    void ReadShootSolution(std::string_view text);
    void ReadShootSolutionSector(int32_t index, std::string_view text);

    // Returns whether any flights are loaded. Loads nothing itself.
    bool LoadShootSolutionSet() const;

    int32_t CalcSectorIdx(const IM::Vector3& rim, const IM::Vector3& pos) const;
    // Picks a flight for a shot from `pos`, or returns nullptr. Draws two random numbers; only one if the sector has no
    // flight with that outcome, and none if it has no flights.
    const ShootSolution* GetShootSolution(IM::Random& random, const IM::Vector3& shootTarget, const IM::Vector3& pos,
                                          bool bSuccess, ShootSolutionType type, bool bCleanShot) const;
    // Returns the flight at an index among a sector's flights with that outcome, or nullptr. Draws no random numbers.
    const ShootSolution* GetShootSolution(int32_t iSector, bool bSuccess, int32_t iIndex) const;
    // Returns nullptr if there is no such sector, or its file couldn't be read.
    const ShootSolutionSector* GetSector(int32_t iSector) const;
    int32_t sectorCount() const { return static_cast<int32_t>((distanceList.size() + 1) * (angleList.size() + 1)); }

    RangeValue cleanRange;  // limits of the probability of a clean shot
    std::vector<IM::Number> distanceList;
    std::vector<IM::Number> angleList;
    PerRebound<RangeValue> reBoundHByType;  // range of heights for each type of rebound
    // Probability of each type of rebound. Row i applies to the sectors 6 * i to 6 * i + 5.
    std::vector<PerRebound<IM::Number>> reBoundHRateBySector;

private:
    bool IsInBand(const ShootSolution& solution, ReboundType band) const;
    ReboundType BandOf(int32_t sector, IM::Number value) const;

    std::map<int32_t, ShootSolutionSector> shootSolutionSectors;
};

}  // namespace hc
