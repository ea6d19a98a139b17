// Checks the tables that control contests, stamina and shots.
#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/TableCursor.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

void CheckStamina(Content& content) {
    // The first stage that fits a player's stamina decides how he recovers. So the stages must cover everything from
    // empty to full.
    constexpr int kSteps = 100;
    // Both ends are tested: 0 is a player with nothing left, and 100 is a full one.
    for (int percent = 0; percent <= kSteps; ++percent) {
        const IM::Number share = IM::Number::FromInt(percent) / IM::Number::FromInt(kSteps);
        bool isCovered = false;
        for (const auto& [_, stage] : Content::Table<PhRegainConfig>().stages) {
            // A stage includes its lower bound but not its upper one. Stages from 0 to 0.5 and
            // from 0.5 to 1 thus meet without a gap at 50%, but a full player has a share of 1,
            // and 1 < 1 is false. So the last stage must end above 1.
            isCovered |= stage.value1 <= share && share < stage.value2;
        }
        if (isCovered) continue;
        content.report.Add(
            content.WholeFile("PhRegain"),
            "There is no stage for a player who has {0}% of his stamina left, so he would never recover.", percent);
        // One message is enough, since a wide gap would otherwise be reported again for each
        // percent in it.
        return;
    }
}

void CheckPositions(Content& content) {
    const auto& bars = Content::Table<ArticleStrengthConfig>();
    const auto& rebounds = Content::Table<ReboundAttrConfig>();
    const auto& clips = Content::Table<SpecialActionConfig>();
    for (const auto& [position, name] : EnumTable(core::PositionType{})) {
        const auto number = static_cast<int32_t>(position);
        // Only positions 1 to 5 need rows; other values of the enum are skipped.
        if (number < 1 || number > 5) continue;
        const std::string key = std::to_string(number);
        const ArticleStrength* bar = bars.GetConfig(position);
        if (!bar) {
            // The order of these tests matters: the pointer is checked before it is used, and the
            // size before back(), which must not be called on an empty list.
            content.report.Add(content.WholeFile("ArticleStrength"), "Position {0} ({1}) has no timing bar.", number,
                               name);
        } else if (bar->sections.size() < 4 || bar->sections.back().end_time != IM::Number::one) {
            // At() compares the key with the cell as text, so "3" finds a cell with "3" but not
            // one with "03". Without a match, the problem is placed at the whole file.
            content.report.Add(content.Source("ArticleStrength").At("position", key, "position"),
                               "The timing bar needs at least four sections, and the last must end at 1.");
        }
        // This doesn't depend on the result for the bar, so one position can cause up to three
        // messages.
        if (!rebounds.reboundAttrs.Contains(position)) {
            content.report.Add(content.WholeFile("rebound"), "Position {0} ({1}) has no row.", number, name);
        }
        if (!clips.positionAction.Contains(position)) {
            content.report.Add(content.WholeFile("PositionAction"), "Position {0} ({1}) has no row.", number, name);
        }
    }
}

}  // namespace

void CheckTuning(Content& content) {
    CheckStamina(content);
    CheckPositions(content);
    if (!Content::Table<AIConfig>().configs.Contains(0)) {
        content.report.Add(content.WholeFile("AI"),
                           "Row 0 is missing. It applies to computer players without a profile of their own.");
    }
    if (Content::Table<AIConfig>().names.size() < 2) {
        content.report.Add(content.WholeFile("AIName"), "Computer players need at least two names.");
    }
    // values() reads everything that a match needs from this table. It logs what is missing, but throws if a number is
    // malformed.
    const TableCursor::File position("Hedging");
    // The cursor is declared before the try block, so it still exists in the handler, and errors
    // logged there can be placed in this table too.
    try {
        // The result is dropped, because the call is made only for the errors that it logs or
        // throws.
        Content::Table<HedgingConfig>().values();
    } catch (const FormatError& error) {
        Debug::LogException(error);
    }
}

}  // namespace hc::datacheck
