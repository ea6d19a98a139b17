// The career: which sections are open, the match of each, and the stars and awards for winning it.
#include <algorithm>
#include <span>

#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "schema/KeyValues.h"
#include "schema/msg/Rooms.h"
#include "standin/Tables.h"
#include "standin/platform/Matches.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

constexpr size_t kFullTeam = 3;

// ---- progress through the chapters

void Open(msg::ChapterProto& chapter, uint32_t section) {
    if (FindBy(chapter.sections, &msg::SectionProto::id, section)) return;
    chapter.sections.push_back({.id = section, .is_activate = 1});
}

// Opens the chapter's first section, and the sections that follow those which the player has won. A section may be
// followed by the first section of another chapter. OpenCareer() opens such a section together with its chapter, so
// this function doesn't.
void OpenSections(const CareerConfig& career, const cfg::ChapterConfig& row, msg::ChapterProto& chapter) {
    const auto isOurs = [&](uint32_t section) {
        return career.sectionConfig.Contains(section) && !FindIf(career.chapterConfig, [&](const auto& other) {
                   return other.first != row.id && other.second.first_section_id == section;
               });
    };
    Open(chapter, row.first_section_id);
    chapter.star_num = 0;
    for (size_t i = 0; i < chapter.sections.size(); ++i) {
        const cfg::SectionConfig* section = career.sectionConfig.Find(chapter.sections[i].id);
        if (!section || !chapter.sections[i].is_complete) continue;
        chapter.star_num += chapter.sections[i].medal_rank;
        for (const std::string_view next : Split(section->next_section_id, '&')) {
            if (isOurs(ParseOr<uint32_t>(next))) Open(chapter, ParseOr<uint32_t>(next));
        }
    }
    chapter.is_complete = std::ranges::all_of(chapter.sections, &msg::SectionProto::is_complete);
}

msg::SectionProto& SectionOf(Account& account, const msg::CareerMatchReq& place) {
    auto& chapter =
        OrRefuse(FindBy(account.extra().chapters, &msg::ChapterProto::id, place.chapter_id), CAREER_CHAPTER_LOCK);
    return OrRefuse(FindBy(chapter.sections, &msg::SectionProto::id, place.section_id), CAREER_SECTION_LOCK);
}

// ---- stars

using Stats = msg::MatchRoleData;
using Count = uint32_t Stats::*;

constexpr Count kNear[] = {&Stats::near_score, &Stats::layup_near_score, &Stats::dunk_near_score};
constexpr Count kMiddle[] = {&Stats::mid_score, &Stats::layup_mid_score, &Stats::dunk_mid_score};
constexpr Count kFar[] = {&Stats::far_score};

// Counts the baskets of the player's team if `areHis`, otherwise those of the other team. `kinds` are the statistics to
// add up. `report.career` can't be used, since it has points and not baskets.
uint64_t Baskets(const RequestContext& context, const msg::ExitGameReq& report, std::span<const Count> kinds,
                 bool areHis) {
    uint64_t sum = 0;
    if (!report.team_data) return sum;
    for (const msg::PlayerMatchData& player : report.team_data->player_data) {
        if (!player.role_data || (player.acc_id == context.account.info.acc_id_str) != areHis) continue;
        for (const Count kind : kinds) sum += (*player.role_data).*kind;
    }
    return sum;
}

// Returns whether a goal of the section is reached. Goals are numbered like the fields of StarConditionProto.
bool IsReached(uint32_t goal, uint32_t value, const RequestContext& context, const msg::ExitGameReq& report) {
    const msg::EndCareerReq end = report.career.value_or(msg::EndCareerReq());
    const auto teamHas = [&](uint32_t msg::RoleMatchData::*count) {
        uint64_t sum = 0;
        for (const msg::RoleMatchData& player : end.role_data) sum += player.*count;
        return sum >= value;
    };
    const auto baskets = [&](std::span<const Count> kinds, bool areHis) {
        return Baskets(context, report, kinds, areHis);
    };
    switch (goal) {
        case 1:
            return end.score_home >= uint64_t{end.score_away} + value;
        case 2:
            return baskets(kNear, true) >= value;
        case 3:
            return baskets(kMiddle, true) >= value;
        case 4:
            return baskets(kFar, true) >= value;
        case 5:
            return end.score_home >= value;
        case 6:
            return teamHas(&msg::RoleMatchData::rebound);
        case 7:
            return teamHas(&msg::RoleMatchData::block);
        case 8:
            return teamHas(&msg::RoleMatchData::assist);
        case 9:
            return teamHas(&msg::RoleMatchData::steal);
        case 10:
            return teamHas(&msg::RoleMatchData::skill_use);
        case 11:
            return end.score_home > end.score_away;
        case 12:
            return baskets(kNear, false) <= value;
        case 13:
            return baskets(kMiddle, false) <= value;
        case 14:
            return baskets(kFar, false) <= value;
        default:
            return false;
    }
}

uint32_t StarsFor(const cfg::SectionConfig& row, const RequestContext& context, const msg::ExitGameReq& report) {
    return uint32_t{IsReached(row.one_star_id, row.one_star_value, context, report)} +
           IsReached(row.two_star_id, row.two_star_value, context, report) +
           IsReached(row.three_star_id, row.three_star_value, context, report);
}

// ---- results

// Returns the awards for winning a section. The section has a list of award packs, and each win gives the next pack.
Account::Awards AwardsFor(RequestContext& context, const cfg::SectionConfig& row, const msg::SectionProto& section) {
    const cfg::CareerAwardLibConfig* library = context.tables.career.careerAwardLibConfig.Find(row.award_id);
    Account::Awards awards;
    if (library && !library->award_pack.empty()) {
        awards = OpenPack(context, library->award_pack[section.challenge_times % library->award_pack.size()]);
    }
    if (row.role_gift != 0 && !context.account.FindRole(row.role_gift))
        awards.push_back({.id = row.role_gift, .value = 1});
    return awards;
}

// Saves the result of a section. A win costs stamina. Any other result costs none, and earns the same as a lost match
// against other players.
void SettleSection(const msg::CareerMatchReq& place, RequestContext& context, const Outcome& outcome,
                   msg::ExitGameResp& answer) {
    const cfg::SectionConfig& row = *context.tables.career.sectionConfig.Find(place.section_id);
    msg::EndCareerResp& career = answer.career.emplace();
    if (outcome.hasWon) {
        msg::SectionProto& section = SectionOf(context.account, place);
        context.account.info.hp -= std::min(row.costing, context.account.info.hp);
        career.star_value = StarsFor(row, context, outcome.report);
        answer.awards = AwardsFor(context, row, section);
        section.is_complete = 1;
        section.get_role = row.role_gift != 0;
        section.medal_rank = std::max(section.medal_rank, career.star_value);
        ++section.challenge_times;
        OpenCareer(context);
    } else {
        answer.awards = ToList(context.tables.GoodsOfSetting("gMatchLoseGoods"));
    }
    career.chapters = context.account.extra().chapters;
}

// ---- the match

msg::NpcPlayerData Opponents(const std::vector<uint32_t>& roles) {
    msg::NpcPlayerData team{.npc_id = 1};
    for (const uint32_t role : roles) {
        team.npc_roles.push_back({.npc_role_id = role, .index = static_cast<uint32_t>(team.npc_roles.size())});
    }
    return team;
}

// Creates the match data of a section. If the section names no opponents, the client picks them from the game mode's
// lists.
msg::MatchDetailData MatchOf(RequestContext& context, const cfg::SectionConfig& row) {
    const GameMode& mode = OrRefuse(context.tables.modes.modes.Find(row.game_mode_id), ERROR_CONFIGURATION);
    const size_t usual = mode.matchType == core::MatchType::MT_NORMAL ? kFullTeam : 1;
    const size_t needed = row.member_need != 0 ? row.member_need : usual;
    const std::vector<msg::FightRole>& squad = context.account.extra().squad;
    if (squad.size() < needed) throw Refusal(NOT_ENOUGH_ROLES);
    std::vector<uint32_t> roles;
    for (size_t i = 0; i < needed; ++i) roles.push_back(squad[i].role_id);

    msg::MatchDetailData match{.match_type = static_cast<msg::MatchType>(mode.matchType),
                               .league_type = msg::LeagueType::LT_CAREER,
                               .game_mode_id = mode.ID,
                               .role_players = {Matches::PlayerDataOf(context.account, roles, true)},
                               .match_time = mode.time,
                               .scene_id = ParseOr<uint32_t>(mode.scene)};
    if (!row.npc_id.empty()) match.npc_players.push_back(Opponents(row.npc_id));
    return match;
}

}  // namespace

void OpenCareer(RequestContext& context) {
    const CareerConfig& career = context.tables.career;
    std::vector<msg::ChapterProto>& chapters = context.account.extra().chapters;
    if (chapters.empty() && !career.chapterConfig.empty()) {
        const auto idOf = [](const auto& chapter) { return chapter.first; };
        chapters.push_back({.id = std::ranges::min_element(career.chapterConfig, {}, idOf)->first});
    }
    for (size_t i = 0; i < chapters.size(); ++i) {
        const cfg::ChapterConfig* row = career.chapterConfig.Find(chapters[i].id);
        if (!row) continue;
        OpenSections(career, *row, chapters[i]);
        const uint32_t next = row->next_chapter_id;
        if (chapters[i].is_complete && career.chapterConfig.Contains(next) &&
            !FindBy(chapters, &msg::ChapterProto::id, next)) {
            chapters.push_back({.id = next});
        }
    }
}

void StartSection(RequestContext& context, Matches& matches, const msg::CareerMatchReq& request) {
    SectionOf(context.account, request);
    const CareerConfig& career = context.tables.career;
    const cfg::SectionConfig& row = OrRefuse(career.sectionConfig.Find(request.section_id), ERROR_CONFIGURATION);
    if (context.account.info.level <
        OrRefuse(career.chapterConfig.Find(request.chapter_id), ERROR_CONFIGURATION).unlock_level) {
        throw Refusal(NOT_ENOUGH_LEVEL);
    }
    if (context.account.info.hp < row.costing) throw Refusal(NOT_ENOUGH_HP);
    matches.Announce(MatchOf(context, row), std::bind_front(SettleSection, request));
}

}  // namespace hc::standin
