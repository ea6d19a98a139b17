/*
 * Builds the data from which a match without the platform starts: seed, turn length, scene, and
 * players. Both creating functions begin with NewMatchData() and then add what the match type
 * needs, but CreateLocalMatchData() takes the home roles from its caller, while
 * CreatePractiseMatchData() takes them from a drill's table row. Players come in two kinds:
 * CreateMyRole() copies a role with what the account has added to it, and PlainPlayer() enters
 * little more than an id. The seed, the scene of a practice match and its opponents are drawn from
 * the same generator in a fixed order, so an extra draw shifts all later ones.
 */
#include "client/session/match/OfflineMatchData.h"

#include <algorithm>
#include <cmath>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/ConvertRoleInfo.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/ServerTime.h"
#include "client/halltables/PractiseConfig.h"
#include "client/session/GameManager.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "schema/Converter.h"
#include "schema/msg/Roles.h"

namespace hc {

namespace {

using enum msg::MatchType;

// Applies only to MT_NORMAL. The other match types leave match_time unset here.
constexpr uint32_t kPracticeSeconds = 180;
constexpr uint32_t kTeamSize = 3;

// Returns a player with only this role's standard values, without anything that the account has added.
msg::PlayerData PlainPlayer(uint32_t roleID, bool isHome) {
    const std::string& account = MainPlayer::Instance().AccountID();
    return {.acc_id = account, .roles = {{.id = roleID, .acc_id = account}}, .is_home_field = isHome ? 1u : 0u};
}

// Raises only attributes that the role already has; others are ignored. If the role has 40 points
// of an attribute, and two items add 3 each, two calls bring it to 46.
void AddClothingAttributes(msg::RoleInfoCore& role, const Goods& item) {
    for (const uint32_t id : item.GetFashionAttrIDList()) {
        const FashionAttr* const attribute = ConfigManager::GetConfig<FashionConfig>()->GetFashionAttr(id);
        if (!attribute) continue;
        const auto own = std::ranges::find(role.ext_attrs, attribute->player_attr_id, &msg::KeyValueData::id);
        if (own != role.ext_attrs.end()) own->value += attribute->player_attr_num;
    }
}

std::vector<uint32_t> ReleasedRoles() {
    return ConfigManager::GetConfig<BaseDataConfig>()->GetRoleIdList(ServerTime::Instance().mTime());
}

// Replaces each opponent who is also in the player's team, or who occurs twice among the opponents, by another released
// role. So nobody meets his double, as long as there are enough roles.
void ReplaceDoubles(std::vector<uint32_t>& rivals, const std::vector<uint32_t>& mine) {
    // Holds the roles that are still free. A role is removed as soon as an opponent has it, so it
    // can't be given out twice.
    std::vector<uint32_t> others = ReleasedRoles();
    std::erase_if(others, [&mine](uint32_t role) { return std::ranges::count(mine, role) > 0; });
    for (uint32_t& rival : rivals) {
        // A successful erase means that this opponent was free, and keeps his role. If no free
        // roles are left, the opponent stays as he is, even if he is a double.
        if (std::erase(others, rival) > 0 || others.empty()) continue;
        // With free roles {3, 4, 5} and opponents {1, 4, 4}, the first becomes others[1 % 3] = 4.
        // This leaves {3, 5}, so the next becomes others[4 % 2] = 3, and the last gets 5. An
        // opponent can thus lose his role to an earlier replacement.
        rival = others[rival % others.size()];  // picks varying roles, not always the first
        std::erase(others, rival);
    }
}

// Returns the account's first role that has the skill for the skill guide; 0 if there is none.
uint32_t RoleWithGuidedSkill() {
    for (const auto& role : MainPlayer::Instance().RoleList) {
        const auto& slots = role->m_roleInfo->skill_slot_info;
        const bool hasIt = std::ranges::count(slots, OfflineMatchData::SKILL_ID, &msg::SkillSlotProto::skill_id) > 0;
        // Id 0 is skipped, because the caller couldn't tell it from the result for "none".
        if (role->ID() != 0 && hasIt) return role->ID();
    }
    Debug::LogError("BeginSkillCastGuide, there is no role who has specific skill");
    return 0;
}

}  // namespace

// A seed that IsFrozenSeed() reports is replaced by 1; any other seed is used unchanged.
OfflineMatchData::OfflineMatchData(int32_t seed) : matchRelatedRandom(IM::Random::IsFrozenSeed(seed) ? 1 : seed) {}

msg::MatchDetailData OfflineMatchData::NewMatchData(msg::MatchType matchType, msg::LeagueType leagueType) {
    msg::MatchDetailData data;
    data.match_type = matchType;
    data.league_type = leagueType;
    data.random_seed = static_cast<uint32_t>(matchRelatedRandom.RandomInt(1, 100'000'000'000));
    // Rounds instead of truncating, because a float product may fall just below the whole number:
    // 65.9999 must become 66, not 65.
    data.update_interval = static_cast<uint32_t>(std::lround(GameManager::Instance().TURN_LENGTH * 1000));
    return data;
}

std::optional<msg::MatchDetailData> OfflineMatchData::CreateLocalMatchData(msg::MatchType matchType,
                                                                           msg::LeagueType leagueType,
                                                                           const std::vector<uint32_t>& mySelectRoles) {
    msg::MatchDetailData data = NewMatchData(matchType, leagueType);
    // Other leagues get just the basic data, without scene or players. That counts as success, not
    // as an error.
    if (leagueType != msg::LeagueType::LT_PRACTISE) return data;
    switch (matchType) {
        case MT_FREEPRACTICE:
            data.scene_id = RandomSceneId();
            if (mySelectRoles.empty()) {
                Debug::LogError("创建自由练习比赛出错，要一个球员");
                return std::nullopt;
            }
            break;
        case MT_NORMAL: {
            data.scene_id = RandomSceneId();
            data.match_time = kPracticeSeconds;
            msg::NpcPlayerData& team = data.npc_players.emplace_back();
            team.npc_id = 1;
            // The draw may contain roles of the player's own team or the same role twice, so
            // ReplaceDoubles() has to run before the ids are copied into the team.
            std::vector<uint32_t> rivals = RandomRoleInBase(kTeamSize);
            ReplaceDoubles(rivals, mySelectRoles);
            for (const uint32_t id : rivals) team.npc_roles.push_back({.npc_role_id = id});
            break;
        }
        case MT_GAMEGUIDE1ON1:
            if (const auto* row = ConfigManager::GetConfig<PracticePveConfig>()->GetConfig(1)) {
                data.game_mode_id = row->gamemode;
            }
            break;
        // Any other match type ignores the selected roles and gets no scene.
        default:
            return data;
    }
    // One role that the account lacks is enough to give up the whole match.
    if (!AddMyRoles(data, mySelectRoles)) return std::nullopt;
    return data;
}

std::optional<OfflineMatchData::PractiseMatchData> OfflineMatchData::CreatePractiseMatchData(msg::MatchType matchType,
                                                                                             msg::LeagueType leagueType,
                                                                                             uint32_t practiseID,
                                                                                             uint32_t proficiency) {
    msg::MatchDetailData data = NewMatchData(matchType, leagueType);
    PractiseData* const row = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(practiseID);
    if (!row) {
        Debug::LogErrorFormat("不存PractiseID:{0}的训练赛配置", practiseID);
        return std::nullopt;
    }
    // The proficiency matters only here, as part of the setting's name: 2 selects gTrialScene2.
    // Other drills have their scene as text in the table row.
    data.scene_id = matchType == MT_NEWPLAYER
                        ? ConfigManager::GetConfig<CommonConfig>()->GetUInt(Format("gTrialScene{0}", proficiency))
                        : ParseOr<uint32_t>(row->scene);
    // Must happen before AddHomePlayers(), which reads self_id to find the role to enter.
    if (matchType == MT_SKILLGUIDE && !row->self_id.empty()) row->self_id[0] = RoleWithGuidedSkill();

    if (!AddHomePlayers(data, *row)) return std::nullopt;
    // The opponents are entered as players of this account, too. The computer takes control of them when the drill
    // begins.
    for (const uint32_t id : row->npc_id) {
        // An id of 0 adds no player, and so takes no seat either.
        if (id != 0) data.role_players.push_back(PlainPlayer(id, false));
    }
    // Seats are numbered through both teams, so this must wait until everybody has been added.
    // With two home players and three opponents, home gets 0 and 1, and the opponents get 2 to 4.
    uint32_t seat = 0;
    for (msg::PlayerData& player : data.role_players) player.pos = seat++;
    return PractiseMatchData(std::move(data), {.practise = msg::PractiseDiffData{.practise_id = row->ID}});
}

bool OfflineMatchData::AddHomePlayers(msg::MatchDetailData& data, const PractiseData& row) {
    // An activity's row may leave the role open, with an empty list or a 0 in first place. This is
    // checked before the match type, so it applies to the skill guide as well.
    const bool takesAnyRole = row.is_activity == 1 && (row.self_id.empty() || row.self_id[0] == 0);
    if (takesAnyRole) {
        const std::vector<uint32_t> own = MainPlayer::Instance().GetRoleIDList();
        if (own.empty()) {
            Debug::LogError("MainPlayer身上不存在这个球员");
            return false;
        }
        // The result is used as an index, so this relies on Range() excluding its upper bound. The
        // draw doesn't touch matchRelatedRandom, which a static function can't reach.
        const auto drawn = static_cast<size_t>(CosmeticRandom::Instance().Range(0, static_cast<int32_t>(own.size())));
        data.role_players.push_back(PlainPlayer(own[drawn], true));
        return true;
    }
    // The skill guide needs the account's own role with the skills it has learned. All other
    // drills enter the standard role, so the account's additions make no difference there.
    if (data.match_type == MT_SKILLGUIDE) return AddMyRoles(data, row.self_id);
    for (const uint32_t id : row.self_id) data.role_players.push_back(PlainPlayer(id, true));
    return true;
}

// Stops at the first role that can't be created. The players before it remain in `data`, so
// callers must discard it on false.
bool OfflineMatchData::AddMyRoles(msg::MatchDetailData& data, const std::vector<uint32_t>& ids) {
    for (const uint32_t id : ids) {
        std::optional<msg::PlayerData> player = CreateMyRole(id);
        if (!player) return false;
        data.role_players.push_back(std::move(*player));
    }
    return true;
}

std::optional<msg::PlayerData> OfflineMatchData::CreateMyRole(uint32_t id) {
    const MainPlayer& account = MainPlayer::Instance();
    const msg::RoleInfo* const info = account.GetRoleInfo(id);
    if (!info) {
        Debug::LogError("MainPlayer身上不存在这个球员");
        return std::nullopt;
    }
    // This is a separate copy, so the attributes that clothes add below don't change the account's
    // role.
    msg::RoleInfoCore role = core::conv::Converter::ToOrigin(GameUtils::ConvertRoleInfo(*info));
    msg::PlayerData player{.acc_id = account.AccountID(), .is_home_field = 1};
    player.badge_info = msg::BadgeInfo{.badge_book = account.badgeSystemInfo->GetAllBadgeBooks()};
    for (const msg::FashionSlotProto& slot : role.fashion_slot_info) {
        const auto* const item = account.FashionGoodsList.Find(slot.fashion_uuid);
        // A slot whose item isn't among the account's clothes is passed over, and the role is
        // still created.
        if (!item) continue;
        player.fashion_items.push_back((*item)->GetProto());
        AddClothingAttributes(role, **item);
    }
    // The role is moved away here, so all changes to it have to come before.
    player.roles.push_back(std::move(role));
    return player;
}

uint32_t OfflineMatchData::RandomSceneId() {
    // The setting lists scene ids separated by &. From "11&12&13", a draw of 1 gives scene 12.
    const std::string setting = ConfigManager::GetConfig<CommonConfig>()->GetString("gFreePracticeScene");
    const auto scenes = Split(setting, '&');
    return ParseOr<uint32_t>(scenes[static_cast<size_t>(matchRelatedRandom.Range(0, std::ssize(scenes)))]);
}

std::vector<uint32_t> OfflineMatchData::RandomRoleInBase(uint32_t count) {
    constexpr uint32_t kMostRoles = 1000;  // a limit, because scripts may ask for any number
    const std::vector<uint32_t> released = ReleasedRoles();
    std::vector<uint32_t> drawn;
    // Without released roles, the result is empty, because there would be nothing to index. So
    // callers may get fewer roles than they asked for, also above the limit: 5000 gives 1000.
    while (!released.empty() && drawn.size() < std::min(count, kMostRoles)) {
        drawn.push_back(released[static_cast<size_t>(matchRelatedRandom.Range(0, std::ssize(released)))]);
    }
    return drawn;
}

}  // namespace hc
