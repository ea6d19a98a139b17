// The table of all shot flights, and the choice of one for a shot. The court around the basket is cut into sectors
// by distance and angle; each has a file of flights that score and of flights that miss. Distances are measured on
// the ground from the rim; angles go from the left corner (0) to the right one (180), and the strip behind the basket
// is folded to the front.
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
    using PerRebound = std::array<T, 3>;  // by ReboundType

    ShootSolutionManager();

    void ReadShootSolution(std::string_view text);
    void ReadShootSolutionSector(int32_t index, std::string_view text);

    // Asked by every new match: false when there is nothing to shoot with.
    bool LoadShootSolutionSet() const;

    int32_t CalcSectorIdx(const IM::Vector3& rim, const IM::Vector3& pos) const;
    // The flight for a shot at the rim's centre. Draws twice, or once less for each step that it doesn't reach.
    const ShootSolution* GetShootSolution(IM::Random& random, const IM::Vector3& shootTarget, const IM::Vector3& pos,
                                          bool bSuccess, ShootSolutionType type, bool bCleanShot) const;
    // A fixed flight by its place in the sector's file; none when there is no such place. Draws nothing.
    const ShootSolution* GetShootSolution(int32_t iSector, bool bSuccess, int32_t iIndex) const;
    // None when there is no such sector, or its file couldn't be read.
    const ShootSolutionSector* GetSector(int32_t iSector) const;
    int32_t sectorCount() const { return static_cast<int32_t>((distanceList.size() + 1) * (angleList.size() + 1)); }

    RangeValue cleanRange;  // bounds of the rate of clean shots
    std::vector<IM::Number> distanceList;
    std::vector<IM::Number> angleList;
    PerRebound<RangeValue> reBoundHByType;                     // how high a miss of each kind rises
    std::vector<PerRebound<IM::Number>> reBoundHRateBySector;  // one row for each six sectors

private:
    bool IsInBand(const ShootSolution& solution, ReboundType band) const;
    ReboundType BandOf(int32_t sector, IM::Number value) const;

    std::map<int32_t, ShootSolutionSector> shootSolutionSectors;
};

}  // namespace hc
