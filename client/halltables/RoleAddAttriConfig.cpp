#include "client/halltables/RoleAddAttriConfig.h"

#include "base/Find.h"
#include "base/PlainNumber.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Reads ranges of levels. "1,10&11,20" has levels 1 to 10 and levels 11 to 20.
void ReadBands(RoleAddAttri& row, std::string_view cell) {
    for (const std::string_view piece : Split(cell, '&')) {
        const auto ends = Split(piece, ',');
        levelInterval& band = row.m_levelInterval.emplace_back();
        if (ends.size() <= 2) band = {ParseStrict<uint32_t>(ends.front()), ParseStrict<uint32_t>(ends.back())};
    }
}

// Reads the weights of attributes for each range of levels. In "1,50:2,30&1,100", attribute 1 has the weight 50 and
// attribute 2 has 30 in the first range. In the second range, attribute 1 has 100.
void ReadWeights(RoleAddAttri& row, std::string_view cell) {
    for (const std::string_view piece : Split(cell, '&')) {
        Amounts& weights = row.m_weightInterval.emplace_back();
        for (const std::string_view pair : Split(piece, ':')) {
            std::string_view key, weight;
            if (!SplitPair(pair, ',', key, weight)) continue;
            weights.InsertUnique(ParseStrict<uint32_t>(key), ParseStrict<uint32_t>(weight));
        }
    }
}

// Reads by how much attributes can rise in each range of levels. "1:1.5&2" has the amounts 1 and 1.5 for the first
// range, and 2 for the second.
void ReadPoints(RoleAddAttri& row, std::string_view cell) {
    for (const std::string_view piece : Split(cell, '&')) {
        std::vector<float>& points = row.m_pointInterval.emplace_back();
        for (const std::string_view point : Split(piece, ':')) points.push_back(ParseStrict<float>(PlainNumber(point)));
    }
}

// Reads a colour such as "255,128,0".
void ReadColour(RoleAddAttri& row, std::string_view cell) {
    const auto parts = Split(cell, ',');
    const auto share = [&](size_t i) { return ParseStrict<float>(PlainNumber(parts[i])) / 255; };
    if (parts.size() == 3) row.bgColor = {share(0), share(1), share(2), 1};
}

template <class T>
const T* At(const std::vector<T>& list, int32_t index) {
    return static_cast<size_t>(index) < list.size() ? &list[static_cast<size_t>(index)] : nullptr;
}

}  // namespace

int32_t RoleAddAttri::GetIndexByLevel(uint32_t level) const {
    const auto holds = [level](const levelInterval& band) {
        return band.lowLevel <= level && level <= band.heighLevel;
    };
    const levelInterval* band = FindIf(m_levelInterval, holds);
    return band ? static_cast<int32_t>(band - m_levelInterval.data()) : 0;
}

const Amounts* RoleAddAttri::GetWeightDicByIndex(int32_t index) const {
    return At(m_weightInterval, index);
}

const std::vector<float>* RoleAddAttri::GetPointsAttrByIndex(int32_t index) const {
    return At(m_pointInterval, index);
}

RoleAddAttriConfig::RoleAddAttriConfig() {
    RegisterFile("RoleAddAttri", [this](std::string_view text) { Read(text); });
}

void RoleAddAttriConfig::Read(std::string_view text) {
    using Row = RoleAddAttri;
    static const TableReader<Row> kColumns = {
        {"ID", &Row::id},
        {"name", &Row::name},
        {"level_interval", ReadBands},
        {"weight_interval", ReadWeights},
        {"point_interval", ReadPoints},
        {"bg_color", ReadColour},
    };
    configs.Clear();
    kColumns.Read(text, [this](const Row& row) { configs.InsertIfAbsent(row.id, row); });
}

const RoleAddAttri* RoleAddAttriConfig::GetConfigData(uint32_t id) const {
    CheckState();
    return configs.Find(id);
}

}  // namespace hc
