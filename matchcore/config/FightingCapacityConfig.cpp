/*
 * Loads the tables that balance teams of unequal strength and looks up values in them. Each reader
 * fills one map: expected leads by capacity ratio, factors by level, and factors by position and
 * attribute id. The last of these translates attribute names through AttrNameConfig, which
 * therefore has to be available first; without it, the file has no effect. A caller takes the
 * result of GetExpectedScoreDiff, subtracts the actual lead and passes the difference to
 * GetEnhanceFactor.
 */
#include "matchcore/config/FightingCapacityConfig.h"

#include "base/Debug.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// The limit holds in both directions, so the table AttrEnhance needs a row for each level from -6
// to 6.
constexpr int32_t kMaxLevel = 6;

}  // namespace

FightingCapacityConfig::FightingCapacityConfig() {
    RegisterFile("ExpectedScoreDiff", [this](std::string_view text) { ReadScoreDiff(text); });
    RegisterFile("AttrEnhance", [this](std::string_view text) { ReadEnhanceFactor(text); });
    RegisterFile("CapacityFactor", [this](std::string_view text) { ReadCapacityFactor(text); });
}

void FightingCapacityConfig::ReadScoreDiff(std::string_view text) {
    struct Row {
        IM::Number ratio;
        int32_t difference = 0;
    };
    static const TableReader<Row> kColumns = {{"fc_ratio", &Row::ratio}, {"score_diff", &Row::difference}};
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) { scoreDiff.InsertOrAssign(row.ratio, row.difference); });
}

void FightingCapacityConfig::ReadEnhanceFactor(std::string_view text) {
    struct Row {
        int32_t level = 0;
        IM::Number factor;
    };
    static const TableReader<Row> kColumns = {{"level", &Row::level}, {"factor", &Row::factor}};
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) { enhanceFactor.InsertOrAssign(row.level, row.factor); });
}

void FightingCapacityConfig::ReadCapacityFactor(std::string_view text) {
    const auto* attributes = ConfigManager::GetConfig<AttrNameConfig>();
    if (!attributes) return;
    const pugi::xml_document document = LoadXmlConfig(text);
    ForEachRow(text, RequireChild(document, "Data"), [&](pugi::xml_node row) {
        const auto position = ReadStrict<int32_t>(RequireText(row, "position"));
        OrderedMap<uint32_t, IM::Number> factors;
        // Each name serves twice: AttrNameConfig gives the attribute id for it, and the row has an
        // element of that name with the factor.
        for (const char* symbol : {"shoot_far", "shoot_near", "shoot_middle", "layup", "speed", "ph"}) {
            factors.InsertUnique(attributes->GetIdByName(Name(symbol)), IM::Number::Parse(RequireText(row, symbol)));
        }
        capacityFactor.InsertUnique(position, std::move(factors));
    });
}

int32_t FightingCapacityConfig::GetExpectedScoreDiff(IM::Number fcRatio) const {
    CheckState();
    if (fcRatio < IM::Number::one) Debug::LogError("FC ratio can not be smaller than 1.");
    int32_t difference = 0;
    // Takes the lead of the last ratio that isn't above fcRatio, which needs the ratios in
    // ascending order. With the rows 1 -> 0, 1.2 -> 3 and 1.5 -> 6, a ratio of 1.3 passes the
    // first two, stops at 1.5 and returns 3. If even the first ratio is higher, the result is 0.
    for (const auto& [ratio, points] : scoreDiff) {
        if (fcRatio < ratio) break;
        difference = points;
    }
    return difference;
}

IM::Number FightingCapacityConfig::GetEnhanceFactor(int32_t level) const {
    CheckState();
    level = IM::Math::Clamp(level, -kMaxLevel, kMaxLevel);
    if (const IM::Number* factor = enhanceFactor.Find(level)) return *factor;
    Debug::LogErrorFormat("Enhance factor of level {0} does not exist.  配置文件[AttrEnhance]", level);
    // A factor of one leaves the multiplied attributes unchanged if the table lacks the level.
    return IM::Number::one;
}

}  // namespace hc
