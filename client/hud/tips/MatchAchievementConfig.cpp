/*
 * Holds the achievement rows of one configuration file and finds the row that a statistic has
 * reached. The constructor registers the file with a callback to Read(), which files each row
 * under its statistic and level. GetMatchAchievement() searches that table and returns a pointer
 * into it, not a copy.
 */
#include "client/hud/tips/MatchAchievementConfig.h"

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Returns a reader for a column with keys of texts. The reader stores each text in `member`, in the player's language.
// If there is no text for a key, `member` stays empty.
CellReader<MatchAchievement> TextOfKey(std::string MatchAchievement::*member) {
    // GetConstString() gives the key back when it has no text, so an unchanged key counts as
    // missing.
    return [member](MatchAchievement& row, std::string_view key) {
        const std::string text = CommonFunction::GetConstString(key);
        if (text != key) row.*member = text;
    };
}

}  // namespace

MatchAchievementConfig::MatchAchievementConfig() {
    RegisterFile(std::string(GlobalConst::DIR_XML_MATCH_ACHIEVEMENT), [this](std::string_view text) { Read(text); });
}

void MatchAchievementConfig::Read(std::string_view text) {
    static const TableReader<MatchAchievement> kColumns = {
        {"type", &MatchAchievement::type},
        {"level", &MatchAchievement::level},
        {"value", &MatchAchievement::value},
        {"title", TextOfKey(&MatchAchievement::title)},
        {"intro", TextOfKey(&MatchAchievement::intro)},
    };
    if (text.empty()) return Debug::LogErrorFormat("未读到配置文件{0}的数据！", GlobalConst::DIR_XML_MATCH_ACHIEVEMENT);
    kColumns.Read(text, [this](const MatchAchievement& row) {
        auto& levels = achievements.GetOrAdd(row.type);
        if (levels.Contains(row.level)) {
            Debug::LogErrorFormat("Match achievement config error. Type: {0} Level:{1} already existed.", row.type,
                                  row.level);
        }
        // For a repeated level the first row stays, and the later one is only logged.
        levels.InsertIfAbsent(row.level, row);
    });
}

const MatchAchievement* MatchAchievementConfig::GetMatchAchievement(StatisticsType type, uint32_t value) const {
    const auto* const levels = achievements.Find(type);
    if (!levels) return nullptr;
    // Takes the first row that fits, so the order matters: with rows of 20, 15 and 10, a value of
    // 16 skips 20 and gives 15. With 10 in front it would give 10.
    for (const auto& [level, row] : *levels) {
        if (row.value <= value) return &row;
    }
    return nullptr;
}

}  // namespace hc
