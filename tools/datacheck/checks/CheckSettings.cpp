// Checks the settings in the table "Common".
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

// Says how the text of a value must be readable. Each kind has its case in ExpectedInstead().
enum class Kind { Whole, Decimal, Text, Hours, Colour };

struct Setting {
    const char* key;
    Kind kind;
};

using enum Kind;
// Each setting listed here is required and must fit its kind. Other rows of "Common" aren't looked
// at, so a new setting is checked only once it is added here.
constexpr Setting kSettings[] = {
    {"gDiamondGoodsID", Whole},
    {"gGoldGoodsID", Whole},
    {"gHonorGoodsID", Whole},
    {"gHpGoodsID", Whole},
    {"gTeamExpGoodsID", Whole},
    {"gRoleExpGoodsID", Whole},
    {"gPrestigeGoodsID", Whole},
    {"gReputationID", Whole},
    {"gQualityColor1", Colour},
    {"gQualityColor2", Colour},
    {"gQualityColor3", Colour},
    {"gQualityColor4", Colour},
    {"gQualityColor5", Colour},
    {"gEnableGuide", Whole},
    {"gEnableDebugStartGuide", Whole},
    {"gFashionOpen", Whole},
    {"gEnableTalkingData", Whole},
    {"gChallengePVPOpenTime2", Hours},
    {"gQualifyingTimes", Whole},
    {"gShootSequence", Text},
    {"gPracticeCD", Whole},
    {"gMaxQualityNum", Whole},
    {"gPVPValidLatency", Whole},
    {"gAllHedgingID", Whole},
    {"gShootCardDiamond", Text},
    {"gBlockRateAdjust_KeyMatched", Decimal},
    {"AlleyoopRadius", Decimal},
    {"BuffDuration", Decimal},
    {"AlleyoopDefenseAngle", Decimal},
    {"gStart_Sprint", Decimal},
    {"gSprint", Decimal},
    {"MissCatchProb", Decimal},
    {"gReboundHeightFactor", Decimal},
    {"g3V3passrand1", Decimal},
    {"g3V3passrand2", Decimal},
    {"gDefenseAIWait", Decimal},
};

// Needs exactly `count` parts, all of them numbers: with & and 2, "10&22" passes, but "10" and
// "10&22&23" don't.
bool AreNumbers(std::string_view text, char separator, size_t count) {
    const auto parts = Split(text, separator);
    if (parts.size() != count) return false;
    for (const std::string_view part : parts) {
        if (!ParseNumber<float>(part)) return false;
    }
    return true;
}

// Returns what the value should be, or nullptr if it is right.
const char* ExpectedInstead(Kind kind, const SourceTable::Row& row) {
    const std::string_view value = row.Cell("value");
    switch (kind) {
        case Whole:
            return ParseNumber<uint32_t>(value) ? nullptr : "a whole number";
        case Decimal:
            return Content::IsDecimal(row.At("value"), value) ? nullptr : "a decimal number";
        case Hours:
            return AreNumbers(value, '&', 2) ? nullptr : "two hours separated by &, such as 10&22";
        case Colour:
            return AreNumbers(value, ',', 3) ? nullptr : "red, green and blue from 0 to 1, separated by commas";
        case Text:
            // Any text is right. CheckSettings() has already made sure that there is one.
            return nullptr;
    }
    // None of the kinds above gets here. A new kind without a case would, and then all its values
    // would be accepted.
    return nullptr;
}

}  // namespace

void CheckSettings(Content& content) {
    const SourceTable& common = content.Source("Common");
    for (const Setting& setting : kSettings) {
        const auto* row = common.Find("description", setting.key);
        // A missing row and an empty value get the same report, for the whole file, because there
        // may be no row to point to. The null test comes first, so the branch below can use the
        // row.
        if (!row || row->Cell("value").empty()) {
            content.report.Add(common.WholeFile(), "The setting {0} is missing.", setting.key);
        } else if (const char* wanted = ExpectedInstead(setting.kind, *row)) {
            content.report.Add(row->At("value"), "{0} must be {1}, not \"{2}\".", setting.key, wanted,
                               row->Cell("value"));
        }
    }
}

}  // namespace hc::datacheck
