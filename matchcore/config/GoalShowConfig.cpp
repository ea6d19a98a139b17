/*
 * Loads four tables about goal shows and follows the links between them. A show's id leads to its
 * row in goalShowDatas, and that row's action leads to the clips in gShowAnimDatas.
 * GetAnimDataByID() and GetLeagueTypeList() both start with FindShow(), which logs an unknown id,
 * so they needn't report it again. Each read method empties its own container first, so reading a
 * table again replaces its rows.
 */
#include "matchcore/config/GoalShowConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

GoalShowConfig::GoalShowConfig() {
    RegisterFile("GoalShowAttr", [this](std::string_view text) { ReadShows(text); });
    RegisterFile("GoalShowExperienceCard", [this](std::string_view text) { ReadExperienceCards(text); });
    RegisterFile("GoalShowAnim", [this](std::string_view text) { ReadAnims(text); });
    RegisterFile("TriggerCondition", [this](std::string_view text) { ReadTriggers(text); });
}

void GoalShowConfig::ReadShows(std::string_view text) {
    static const TableReader<GoalShowData> kColumns = {
        {"show_id", &GoalShowData::id},
        {"show_name", &GoalShowData::show_name},
        {"time_limit", &GoalShowData::time_limit},
        {"league_type", &GoalShowData::league_type},
        {"position", &GoalShowData::position},
        {"belong_role", Strict(&GoalShowData::belong_role)},
        {"action", &GoalShowData::action},
        {"video", &GoalShowData::video},
    };
    goalShowDatas.Clear();
    // Shows, cards and triggers keep the first row for a repeated key.
    kColumns.Read(text, [this](const GoalShowData& show) { goalShowDatas.InsertIfAbsent(show.id, show); });
}

void GoalShowConfig::ReadExperienceCards(std::string_view text) {
    static const TableReader<GoalShowExCard> kColumns = {
        {"show_card_id", &GoalShowExCard::id},
        {"show_card_name", &GoalShowExCard::name},
        {"show_id", &GoalShowExCard::show_id},
    };
    goalShowExCards.Clear();
    kColumns.Read(text, [this](const GoalShowExCard& card) { goalShowExCards.InsertIfAbsent(card.id, card); });
}

void GoalShowConfig::ReadAnims(std::string_view text) {
    static const TableReader<GShowAnimData> kColumns = {
        {"goalShowId", &GShowAnimData::id},
        {"Anim", List(&GShowAnimData::anims, '&')},
        {"duration", Strict(&GShowAnimData::duration)},
        {"type", Strict(&GShowAnimData::type)},
    };
    gShowAnimDatas.clear();
    // A list, not a map: rows with the same id are kept in the order of the file, and
    // GetAnimDataByID() finds the first of them.
    kColumns.Read(text, [this](GShowAnimData& anims) { gShowAnimDatas.push_back(std::move(anims)); });
}

void GoalShowConfig::ReadTriggers(std::string_view text) {
    static const TableReader<TriggerCondition> kColumns = {
        {"id", Strict(&TriggerCondition::type)},
        {"value", Strict(&TriggerCondition::value)},
        {"isOpen",
         [](TriggerCondition& trigger, std::string_view cell) { trigger.isOpen = ParseStrict<int32_t>(cell) == 1; }},
    };
    triggerDatas.Clear();
    kColumns.Read(text,
                  [this](const TriggerCondition& trigger) { triggerDatas.InsertIfAbsent(trigger.type, trigger); });
}

const GoalShowData* GoalShowConfig::FindShow(uint32_t showId) const {
    const GoalShowData* show = goalShowDatas.Find(showId);
    if (!show) Debug::LogErrorFormat("没有对应的进球秀配置id:{0}", showId);
    return show;
}

// Takes two steps, either of which can fail with its own log entry: from the show's id to its row,
// then from the row's action to the clips. The result points into gShowAnimDatas, so it must not
// be kept across another ReadAnims(), which clears that list.
const GShowAnimData* GoalShowConfig::GetAnimDataByID(uint32_t showId) const {
    const GoalShowData* show = FindShow(showId);
    if (!show) return nullptr;
    // The ids are compared as text, so "07" and "7" are different clips.
    const auto at = std::find_if(gShowAnimDatas.begin(), gShowAnimDatas.end(),
                                 [&](const GShowAnimData& anims) { return anims.id == show->action; });
    if (at != gShowAnimDatas.end()) return &*at;
    Debug::LogErrorFormat("没有对应的进球秀动画id:{0}", show->action);
    return nullptr;
}

// Parses the list anew on each call: "1&3" gives the leagues numbered 1 and 3, in this order. An
// empty field returns early, before anything reaches the strict parser.
std::vector<core::LeagueType> GoalShowConfig::GetLeagueTypeList(uint32_t showId) const {
    std::vector<core::LeagueType> leagues;
    const GoalShowData* show = FindShow(showId);
    if (!show || show->league_type.empty()) return leagues;
    for (const std::string_view piece : Split(show->league_type, '&')) {
        leagues.push_back(static_cast<core::LeagueType>(ParseStrict<int32_t>(piece)));
    }
    return leagues;
}

}  // namespace hc
