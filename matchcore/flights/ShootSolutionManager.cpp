/*
 * Loads the shot flights and the tables that describe the sectors, and picks a flight for a shot.
 * The constructor registers one reader for the common settings and one for each sector file. For a
 * shot, the position gives a sector index, the index gives two lists of flights, and filters on
 * type, rebound height and the clean flag narrow the list before a random draw. If a filter would
 * leave nothing, it is dropped, so a sector with flights for the outcome always yields one. The
 * random draws and the order of the lists decide the result, so both must be the same on every
 * client.
 */
#include "matchcore/flights/ShootSolutionManager.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

pugi::xml_node Need(pugi::xml_node parent, const char* name) {
    const pugi::xml_node child = parent.child(name);
    if (!child) throw FormatError(Format("No element {0} in {1}", name, parent.name()));
    return child;
}

Number RequireNumber(pugi::xml_node parent, const char* name) {
    return Number::Parse(Need(parent, name).text().get());
}

RangeValue RequireRange(pugi::xml_node parent, const char* name) {
    const pugi::xml_node range = Need(parent, name);
    return {RequireNumber(range, "min"), RequireNumber(range, "max")};
}

// Keeps the order of the document. A missing parent gives an empty list, because a null pugixml
// node has no children.
std::vector<Number> ReadNumbers(pugi::xml_node parent, const char* name) {
    std::vector<Number> numbers;
    for (const pugi::xml_node node : parent.children(name)) numbers.push_back(Number::Parse(node.text().get()));
    return numbers;
}

}  // namespace

ShootSolutionManager::ShootSolutionManager() {
    // The callbacks capture `this`, so the manager must stay at its address for as long as they
    // can run.
    RegisterFile("shootsolutionset", [this](std::string_view text) { ReadShootSolution(text); });
    for (int32_t n = 0; n < SECTOR_FILES; ++n) {
        RegisterFile("shoot_" + std::to_string(n),
                     [this, n](std::string_view text) { ReadShootSolutionSector(n, text); });
    }
}

void ShootSolutionManager::ReadShootSolution(std::string_view text) {
    const pugi::xml_document document = LoadXmlConfig(text);
    // An empty document leaves the current settings as they are.
    if (!document.first_child()) return;
    const pugi::xml_node root = document.child("root");
    cleanRange = RequireRange(root, "cleanRate");
    distanceList = ReadNumbers(root.child("distance_range"), "distance");
    angleList = ReadNumbers(root.child("angle_range"), "angle");
    const pugi::xml_node heights = Need(root, "reBoundH");
    // The order high, middle, low must match the values of ReboundType, because IsInBand() uses
    // them as the index.
    reBoundHByType = {RequireRange(heights, "high"), RequireRange(heights, "middle"), RequireRange(heights, "low")};
    reBoundHRateBySector.clear();
    for (const pugi::xml_node rate : root.child("reboundHRate").children("rate")) {
        reBoundHRateBySector.push_back(
            {RequireNumber(rate, "high"), RequireNumber(rate, "middle"), RequireNumber(rate, "low")});
        TableCursor::CountRow();
    }
}

// Builds the sector in a local variable and stores it at the end, so an exception leaves the old
// flights in place. Storing replaces an earlier sector with that index, and pointers to its
// flights must not be used afterwards.
void ShootSolutionManager::ReadShootSolutionSector(int32_t index, std::string_view text) {
    const pugi::xml_document document = LoadXmlConfig(text);
    ShootSolutionSector sector;
    int32_t id = index * 1000;
    const auto readAll = [&](const char* name, bool bSuccess, std::vector<ShootSolution>& list) {
        for (const pugi::xml_node node : document.child("root").children(name)) {
            TableCursor::SetRow(LineOf(text, node));
            ShootSolution solution(id);
            // A skipped flight uses up no id. In sector 3 with three successes, these get 3000 to
            // 3002, and the first miss gets 3003.
            if (!solution.Create(node, bSuccess)) continue;
            list.push_back(std::move(solution));
            ++id;
            TableCursor::CountRow();
        }
    };
    readAll("success", true, sector.success);
    readAll("fail", false, sector.fail);
    shootSolutionSectors.insert_or_assign(index, std::move(sector));
}

bool ShootSolutionManager::LoadShootSolutionSet() const {
    return !shootSolutionSectors.empty();
}

const ShootSolutionManager::ShootSolutionSector* ShootSolutionManager::GetSector(int32_t iSector) const {
    const auto at = shootSolutionSectors.find(iSector);
    // The grid can have fewer sectors than there are files: 4 distances and 5 angles give 5 * 6 =
    // 30, so sectors 30 to 35 are hidden. The check is made on each lookup, so the files can be
    // read in any order.
    return at == shootSolutionSectors.end() || iSector >= sectorCount() ? nullptr : &at->second;
}

int32_t ShootSolutionManager::CalcSectorIdx(const Vector3& rim, const Vector3& pos) const {
    const Vector3 toRim = MatchUtils::Horizontal(rim - pos);
    const Number distance = toRim.magnitude();
    Number angle = Vector3::FromToAngle(toRim / distance, Vector3::right);
    // Mirrors directions beyond the half circle: 200 degrees becomes 160.
    if (angle > IM::Math::HALF_CIRCLE) angle = IM::Math::CIRCLE - angle;
    const int32_t distanceBand = MatchUtils::SectorSearchIndex(distanceList, distance);
    const int32_t angleBand = MatchUtils::SectorSearchIndex(angleList, angle);
    // Sectors are numbered angle by angle within each distance band. With 5 angle limits there are
    // 6 angle bands, so distance band 2 and angle band 3 give sector 15.
    return angleBand + distanceBand * static_cast<int32_t>(angleList.size() + 1);
}

bool ShootSolutionManager::IsInBand(const ShootSolution& solution, ReboundType band) const {
    const RangeValue& range = reBoundHByType[static_cast<size_t>(band)];
    // Both limits are inclusive, so a height that two ranges share belongs to both.
    return range.min <= solution.m_fMaxHeight && solution.m_fMaxHeight <= range.max;
}

ReboundType ShootSolutionManager::BandOf(int32_t sector, Number value) const {
    // Without any row, every rebound is low. Sectors beyond the last row use the last row.
    if (reBoundHRateBySector.empty()) return ReboundType::low;
    const size_t last = std::min<size_t>(5, reBoundHRateBySector.size() - 1);
    // Sector 20 uses row 3, or row 1 if there are only two rows. With the rates high 0.3 and
    // middle 0.2, values below 0.3 are high, those below 0.5 middle, and the rest low. The low
    // rate itself is never compared.
    const auto& [high, middle, low] = reBoundHRateBySector[std::min(static_cast<size_t>(sector / 6), last)];
    if (value < high) return ReboundType::high;
    // `value >= high` is already certain here. So the comparison with `middle` only matters if middle > high: values
    // between the two then count as low. This looks wrong, but must stay, because all clients do it.
    if (value >= middle && value < middle + high) return ReboundType::middle;
    return ReboundType::low;
}

const ShootSolution* ShootSolutionManager::GetShootSolution(IM::Random& random, const Vector3& shootTarget,
                                                            const Vector3& pos, bool bSuccess, ShootSolutionType type,
                                                            bool bCleanShot) const {
    const int32_t sectorIndex = CalcSectorIdx(shootTarget, pos);
    if (sectorIndex < 0 || sectorIndex >= sectorCount()) {
        Debug::LogErrorFormat("Illegal sector index:{0}", sectorIndex);
        return nullptr;
    }
    const ShootSolutionSector* sector = GetSector(sectorIndex);
    if (!sector || (sector->success.empty() && sector->fail.empty())) {
        Debug::LogError("no solution found.");
        return nullptr;
    }

    const Number value = random.value();  // only needed for a miss, but every client always draws it
    const ReboundType band = BandOf(sectorIndex, value);
    const std::vector<ShootSolution>& list = sector->list(bSuccess);
    // A miss must also reach the height of the drawn rebound type. If no flight fits, `hasKind` is
    // false and flights of every type and height are allowed.
    const auto isOfKind = [&](const ShootSolution& solution) {
        return solution.m_type == type && (bSuccess || IsInBand(solution, band));
    };
    const bool hasKind = std::any_of(list.begin(), list.end(), isOfKind);
    if (!hasKind) Debug::LogFormat("No corresponding solution of type: {0} sector:{1}", type, sectorIndex);

    const auto isClean = [&](const ShootSolution& solution) {
        return (!hasKind || isOfKind(solution)) && solution.m_bCleanShot == bCleanShot;
    };
    // For misses and dunks `bCleanShot` has no effect.
    const bool asksClean = bSuccess && type != ShootSolutionType::Dunk;
    const bool hasClean = asksClean && std::any_of(list.begin(), list.end(), isClean);
    if (asksClean && !hasClean) Debug::LogFormat("No clean shot solution, sector: {0}", sectorIndex);

    // Say 3 of 10 successes are layups and a layup is wanted. If one of the 3 has the wanted clean
    // flag, only that one is a candidate; if none has it, all 3 are.
    const auto isCandidate = [&](const ShootSolution& solution) {
        return hasClean ? isClean(solution) : !hasKind || isOfKind(solution);
    };
    const auto count = std::count_if(list.begin(), list.end(), isCandidate);
    // Only an empty list gets here with zero, since each filter is used only if some flight passes
    // it.
    if (count == 0) {
        Debug::LogError("no solution found.");
        return nullptr;
    }
    auto left = random.RandomInt() % count;
    // `left` counts down on candidates only, because && skips the decrement for other flights.
    // With 3 candidates and a draw of 7, `left` starts at 1 and the second candidate is chosen.
    const auto chosen = std::find_if(
        list.begin(), list.end(), [&](const ShootSolution& solution) { return isCandidate(solution) && left-- == 0; });
    Debug::LogWarningFormat("result solution maxHight:{0}", chosen->m_fMaxHeight);
    return &*chosen;
}

const ShootSolution* ShootSolutionManager::GetShootSolution(int32_t iSector, bool bSuccess, int32_t iIndex) const {
    const ShootSolutionSector* sector = GetSector(iSector);
    if (!sector) return nullptr;
    const auto& list = sector->list(bSuccess);
    // The index counts within one outcome's list, so for misses it differs from the last digits of
    // `m_id` when the sector also has successes.
    return iIndex < 0 || static_cast<size_t>(iIndex) >= list.size() ? nullptr : &list[static_cast<size_t>(iIndex)];
}

}  // namespace hc
