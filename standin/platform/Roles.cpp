// The roles that an account has: who plays, and raising them.
#include <algorithm>
#include <set>

#include "schema/msg/PlayerShow.h"
#include "standin/Tables.h"
#include "standin/platform/Topics.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

void ChangeSquad(Visit& visit, const msg::ChangeFightRole& request, msg::ChangeFightRoleResp& answer) {
    std::vector<msg::FightRole> places = request.info;
    std::ranges::stable_sort(places, {}, &msg::FightRole::status);
    std::vector<uint32_t> roles;
    for (const msg::FightRole& place : places) {
        roles.push_back(OrRefuse(visit.account.FindRole(place.role_id), NOT_OWNED_ROLE).id);
    }
    const size_t size = visit.account.extra().squad.size();
    if (roles.empty() || roles.size() != size || std::set(roles.begin(), roles.end()).size() != size) {
        throw Refusal(NOT_ENOUGH_ROLES);
    }
    SetSquad(visit.account, roles);
    answer.info = visit.account.extra().squad;
}

// A level's row says what the next one costs.
void RaiseLevel(Visit& visit, const msg::EnhanceLevelReq& request, msg::EnhanceLevelResp& answer) {
    msg::RoleInfo& role = OrRefuse(visit.account.FindRole(request.role_id), NOT_OWNED_ROLE);
    const auto& levels = visit.tables.roleLevels.configs;
    OrRefuse(levels.Find(role.level + 1), REACH_MAX);
    for (const RoleLevelItem& price : OrRefuse(levels.Find(role.level), ERROR_CONFIGURATION).listItem) {
        visit.account.Take(price.goodId, price.count);
    }
    ++role.level;
    visit.account.Recompute(role);
    answer.role = role;
    answer.ability = role.ability;
}

void RaiseQuality(Visit& visit, const msg::ImproveQualityReq& request, msg::ImproveQualityResp& answer) {
    answer.role_id = request.role_id;
    msg::RoleInfo& role = OrRefuse(visit.account.FindRole(request.role_id), NOT_OWNED_ROLE);
    const std::optional<Amounts> price = visit.tables.PriceAfterQuality(role.quality);
    if (!price) throw Refusal(REACH_MAX);
    for (const auto& [goods, count] : *price) visit.account.Take(goods, count);
    answer.new_quality = ++role.quality;
    visit.account.Recompute(role);
}

}  // namespace

void FollowTables(Visit& visit) {
    for (msg::RoleInfo& role : visit.account.extra().roles) {
        if (visit.tables.roles.roleBaseDatas.Contains(role.id)) visit.account.Recompute(role);
    }
}

void SetSquad(Account& account, const std::vector<uint32_t>& roles) {
    std::vector<msg::FightRole>& squad = account.extra().squad;
    squad.clear();
    for (const uint32_t role : roles) {
        squad.push_back({.role_id = role, .status = static_cast<msg::FightStatus>(squad.size() + 1)});
    }
    account.info.captain = roles.front();
}

void AddRoleAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Answer(ChangeFightRoleID, ChangeFightRoleRespID, ChangeSquad);
    platform.Answer(EnhanceLevelReqID, EnhanceLevelRespID, RaiseLevel);
    platform.Answer(ImproveQualityReqID, ImproveQualityRespID, RaiseQuality);
}

}  // namespace hc::standin
