#include "matchcore/flights/ShootSolutionManager.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/ReadPosition.h"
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

Number NeedNumber(pugi::xml_node parent, const char* name) {
    return Number::Parse(Need(parent, name).text().get());
}

RangeValue NeedRange(pugi::xml_node parent, const char* name) {
    const pugi::xml_node range = Need(parent, name);
    return {NeedNumber(range, "min"), NeedNumber(range, "max")};
}

std::vector<Number> ReadNumbers(pugi::xml_node parent, const char* name) {
    std::vector<Number> numbers;
    for (const pugi::xml_node node : parent.children(name)) numbers.push_back(Number::Parse(node.text().get()));
    return numbers;
}

}  // namespace

ShootSolutionManager::ShootSolutionManager() {
    RegisterFile("shootsolutionset", [this](std::string_view text) { ReadShootSolution(text); });
    for (int32_t n = 0; n < SECTOR_FILES; ++n) {
        RegisterFile("shoot_" + std::to_string(n),
                     [this, n](std::string_view text) { ReadShootSolutionSector(n, text); });
    }
}

void ShootSolutionManager::ReadShootSolution(std::string_view text) {
    const pugi::xml_document document = LoadXmlConfig(text);
    if (!document.first_child()) return;
    const pugi::xml_node root = document.child("root");
    cleanRange = NeedRange(root, "cleanRate");
    distanceList = ReadNumbers(root.child("distance_range"), "distance");
    angleList = ReadNumbers(root.child("angle_range"), "angle");
    const pugi::xml_node heights = Need(root, "reBoundH");
    reBoundHByType = {NeedRange(heights, "high"), NeedRange(heights, "middle"), NeedRange(heights, "low")};
    reBoundHRateBySector.clear();
    for (const pugi::xml_node rate : root.child("reboundHRate").children("rate")) {
        reBoundHRateBySector.push_back({NeedNumber(rate, "high"), NeedNumber(rate, "middle"), NeedNumber(rate, "low")});
    }
}

void ShootSolutionManager::ReadShootSolutionSector(int32_t index, std::string_view text) {
    const pugi::xml_document document = LoadXmlConfig(text);
    ShootSolutionSector sector;
    int32_t id = index * 1000;
    const auto readAll = [&](const char* name, bool bSuccess, std::vector<ShootSolution>& list) {
        for (const pugi::xml_node node : document.child("root").children(name)) {
            ReadPosition::SetRow(LineOf(text, node));
            ShootSolution solution(id);
            if (!solution.Create(node, bSuccess)) continue;
            list.push_back(std::move(solution));
            ++id;
            ReadPosition::CountRow();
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
    return at == shootSolutionSectors.end() || iSector >= sectorCount() ? nullptr : &at->second;
}

int32_t ShootSolutionManager::CalcSectorIdx(const Vector3& rim, const Vector3& pos) const {
    const Vector3 toRim = MatchUtils::Horizontal(rim - pos);
    const Number distance = toRim.magnitude();
    Number angle = Vector3::FromToAngle(toRim / distance, Vector3::right);
    if (angle > IM::Math::HALF_CIRCLE) angle = IM::Math::CIRCLE - angle;
    const int32_t distanceBand = MatchUtils::SectorSearchIndex(distanceList, distance);
    const int32_t angleBand = MatchUtils::SectorSearchIndex(angleList, angle);
    return angleBand + distanceBand * static_cast<int32_t>(angleList.size() + 1);
}

bool ShootSolutionManager::IsInBand(const ShootSolution& solution, ReboundType band) const {
    const RangeValue& range = reBoundHByType[static_cast<size_t>(band)];
    return range.min <= solution.m_fMaxHeight && solution.m_fMaxHeight <= range.max;
}

ReboundType ShootSolutionManager::BandOf(int32_t sector, Number value) const {
    // Without any row every ball comes down low; a row that is missing at the end is the last one again.
    if (reBoundHRateBySector.empty()) return ReboundType::low;
    const size_t last = std::min<size_t>(5, reBoundHRateBySector.size() - 1);
    const auto& [high, middle, low] = reBoundHRateBySector[std::min(static_cast<size_t>(sector / 6), last)];
    if (value < high) return ReboundType::high;
    // Not "up to high + middle from high on": all machines agree on this, and tables keep middle <= high.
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

    const Number value = random.value();  // also where it decides nothing
    const ReboundType band = BandOf(sectorIndex, value);
    const std::vector<ShootSolution>& list = sector->list(bSuccess);
    Candidates candidates;
    for (const ShootSolution& solution : list) {
        if (solution.m_type == type && (bSuccess || IsInBand(solution, band))) candidates.push_back(&solution);
    }
    if (candidates.empty()) {
        Debug::LogFormat("No corresponding solution of type: {0} sector:{1}", type, sectorIndex);
        for (const ShootSolution& solution : list) candidates.push_back(&solution);
    }

    if (bSuccess && type != ShootSolutionType::Dunk) {
        Candidates clean;
        std::copy_if(candidates.begin(), candidates.end(), std::back_inserter(clean),
                     [&](const ShootSolution* solution) { return solution->m_bCleanShot == bCleanShot; });
        if (clean.empty()) {
            Debug::LogFormat("No clean shot solution, sector: {0}", sectorIndex);
        } else {
            candidates = std::move(clean);
        }
    }
    if (candidates.empty()) {
        Debug::LogError("no solution found.");
        return nullptr;
    }
    const auto index = static_cast<size_t>(random.RandomInt()) % candidates.size();
    Debug::LogWarningFormat("result solution maxHight:{0}", candidates[index]->m_fMaxHeight);
    return candidates[index];
}

const ShootSolution* ShootSolutionManager::GetShootSolution(int32_t iSector, bool bSuccess, int32_t iIndex) const {
    const ShootSolutionSector* sector = GetSector(iSector);
    if (!sector) return nullptr;
    const auto& list = sector->list(bSuccess);
    return iIndex < 0 || static_cast<size_t>(iIndex) >= list.size() ? nullptr : &list[static_cast<size_t>(iIndex)];
}

}  // namespace hc
