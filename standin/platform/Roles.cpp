// Requests for the roles of an account: choosing the squad, and raising a role's level or quality.
#include <algorithm>
#include <set>

#include "schema/msg/PlayerShow.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

// The status values in the request give only the order: SetSquad() numbers the places anew, and
// the first role becomes the captain. All checks come before that call, so a refused request
// leaves the squad as it was.
void ChangeSquad(RequestContext& context, const msg::ChangeFightRole& request, msg::ChangeFightRoleResp& answer) {
    std::vector<msg::FightRole> places = request.info;
    std::ranges::stable_sort(places, {}, &msg::FightRole::status);
    std::vector<uint32_t> roles;
    for (const msg::FightRole& place : places) {
        roles.push_back(OrRefuse(context.account.FindRole(place.role_id), NOT_OWNED_ROLE).id);
    }
    const size_t size = context.account.extra().squad.size();
    // A squad keeps its size. The set drops duplicates, so 5, 5, 7 count as two roles and are
    // refused for a squad of three. The test for an empty list matters if the squad is empty too:
    // the sizes would agree, but SetSquad() needs a first role.
    if (roles.empty() || roles.size() != size || std::set(roles.begin(), roles.end()).size() != size) {
        throw Refusal(NOT_ENOUGH_ROLES);
    }
    SetSquad(context.account, roles);
    answer.info = context.account.extra().squad;
}

// Raises a role's level. The price is in the row of the level that it has now.
void RaiseLevel(RequestContext& context, const msg::EnhanceLevelReq& request, msg::EnhanceLevelResp& answer) {
    msg::RoleInfo& role = OrRefuse(context.account.FindRole(request.role_id), NOT_OWNED_ROLE);
    const auto& levels = context.tables.roleLevels.configs;
    // At level 4, row 5 must exist, or the request is refused with REACH_MAX. The price then comes
    // from row 4.
    OrRefuse(levels.Find(role.level + 1), REACH_MAX);
    for (const RoleLevelItem& price : OrRefuse(levels.Find(role.level), ERROR_CONFIGURATION).listItem) {
        context.account.Take(price.goodId, price.count);
    }
    ++role.level;
    context.account.Recompute(role);
    answer.role = role;
    answer.ability = role.ability;
}

void RaiseQuality(RequestContext& context, const msg::ImproveQualityReq& request, msg::ImproveQualityResp& answer) {
    answer.role_id = request.role_id;
    msg::RoleInfo& role = OrRefuse(context.account.FindRole(request.role_id), NOT_OWNED_ROLE);
    // Looked up for the present quality, before the increase. If there is no price, the quality
    // can't rise further.
    const std::optional<Amounts> price = context.tables.QualityUpgradePrice(role.quality);
    if (!price) throw Refusal(REACH_MAX);
    for (const auto& [goods, count] : *price) context.account.Take(goods, count);
    answer.new_quality = ++role.quality;
    context.account.Recompute(role);
}

}  // namespace

void RecomputeAttributes(RequestContext& context) {
    for (msg::RoleInfo& role : context.account.extra().roles) {
        // Roles without base data are skipped and keep their values.
        if (context.tables.roles.roleBaseDatas.Contains(role.id)) context.account.Recompute(role);
    }
}

// `roles` must not be empty, because its first entry becomes the captain.
void SetSquad(Account& account, const std::vector<uint32_t>& roles) {
    std::vector<msg::FightRole>& squad = account.extra().squad;
    squad.clear();
    for (const uint32_t role : roles) {
        // The size is read before the place is added, so roles 12, 7 and 9 get the status 1, 2 and
        // 3.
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
