// The introduction of a new account. At step 1 the player plays his first match, and gets a role for it. At step 2 he
// chooses a name and a captain, which completes the account. This file also saves which tutorials ("guides") he has
// finished.
#include <algorithm>
#include <array>

#include "base/Find.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "schema/msg/Login.h"
#include "schema/msg/Newcomer.h"
#include "stage/text/Utf8.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

constexpr uint32_t kStepAfterFirstMatch = 2;
constexpr size_t kLongestName = 16;  // characters
constexpr size_t kMostGuides = 1000;

msg::RoleInfo& GiveFirstRole(RequestContext& context) {
    msg::RoleInfo& role = context.account.GiveRole(context.tables.common.GetUInt("gInitalFirstRoleID"));
    const uint32_t skill = context.tables.common.GetUInt("gInitalSkillID");
    if (skill != 0 && role.skill_slot_info.empty()) context.account.Teach(role, skill);
    return role;
}

// Gives the player his captain, and the two mates who come with him.
void GiveCaptain(RequestContext& context, const RoleShopData& offer) {
    const uint32_t captain = offer.role_id;
    GiveFirstRole(context);
    std::vector<uint32_t> squad = {context.account.GiveRole(captain).id};
    for (const auto& [position, mate] : offer.mapCanChoose) squad.push_back(context.account.GiveRole(mate).id);
    SetSquad(context.account, squad);
    context.account.info.main_role_id = captain;
    context.account.info.icon = std::to_string(captain);
    context.account.info.create_step = context.tables.common.GetUInt("gMaxCreateStep");
}

// Returns the first captain of this position whom a new account may choose.
const RoleShopData& CaptainFor(const Tables& tables, msg::PositionType position) {
    for (const auto& [id, offer] : tables.roleShop.configs) {
        const RoleBaseData* role = tables.roles.roleBaseDatas.Find(id);
        if (offer.isCreateRole == 1 && role && role->position == static_cast<int32_t>(position)) return offer;
    }
    throw Refusal(ROLE_NOT_ALLOWED_TO_BUY);
}

// Ranges of characters, each with its first and its last one.
using Characters = std::initializer_list<std::pair<char32_t, char32_t>>;

// Characters that are invisible or look like the usual space, and combining accents.
constexpr Characters kDeceptive = {
    {0x0000, 0x001F},   {0x007F, 0x00A0},   {0x00AD, 0x00AD},   {0x0300, 0x036F}, {0x061C, 0x061C}, {0x115F, 0x1160},
    {0x1680, 0x1680},   {0x17B4, 0x17B5},   {0x180B, 0x180F},   {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x2000, 0x200F},
    {0x2028, 0x202F},   {0x205F, 0x206F},   {0x20D0, 0x20FF},   {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
    {0xD800, 0xF8FF},   {0xFE00, 0xFE0F},   {0xFE20, 0xFE2F},   {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFF},
    {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0x10FFFF}};
// Emoji that the game's font lacks, and symbols between them that it lacks, too. Players would see them as empty boxes.
constexpr Characters kEmoji = {{0x2049, 0x2049}, {0x2139, 0x2139}, {0x231A, 0x2328},  {0x23CF, 0x23FA},
                               {0x24C2, 0x24C2}, {0x25AB, 0x25AB}, {0x25FB, 0x2604},  {0x2611, 0x2618},
                               {0x261D, 0x261D}, {0x2620, 0x263A}, {0x2648, 0x2653},  {0x267B, 0x267F},
                               {0x2692, 0x2712}, {0x271D, 0x2721}, {0x2728, 0x2B55},  {0x3030, 0x3030},
                               {0x303D, 0x303D}, {0x3297, 0x3299}, {0x1F000, 0x1FAFF}};
constexpr Characters kLatin = {{'A', 'Z'},       {'a', 'z'},       {0x00C0, 0x00D6}, {0x00D8, 0x00F6},
                               {0x00F8, 0x02AF}, {0x1E00, 0x1EFF}, {0xFF21, 0xFF3A}, {0xFF41, 0xFF5A}};
constexpr Characters kGreekAndCyrillic = {{0x0370, 0x052F}, {0x1F00, 0x1FFF}};

bool HasAny(std::u32string_view name, const Characters& characters) {
    return std::ranges::any_of(name, [&](char32_t letter) {
        return std::ranges::any_of(characters,
                                   [&](const auto& range) { return range.first <= letter && letter <= range.second; });
    });
}

// Returns whether a player may have this name. Brackets aren't allowed, because text labels parse them as colour codes.
// The rules on letters prevent most names that look like another player's, such as "Anna" with a Cyrillic "A".
bool IsGoodName(std::string_view name) {
    std::u32string letters;
    for (size_t at = 0; at < name.size();) letters += ReadCharacter(name, at);
    return !letters.empty() && letters.size() <= kLongestName && Trim(name) == name &&
           name.find_first_of("[]") == name.npos && name.find("  ") == name.npos && !HasAny(letters, kDeceptive) &&
           !HasAny(letters, kEmoji) && !(HasAny(letters, kLatin) && HasAny(letters, kGreekAndCyrillic));
}

// The client repeats this request until it gets a response, so repeating it must not change anything.
void EndFirstMatch(RequestContext& context, const msg::CreateStepIn&, msg::CreateStepInResp& answer) {
    msg::PlayerInfo& info = context.account.info;
    answer.role = GiveFirstRole(context);
    info.create_step = std::max(info.create_step, kStepAfterFirstMatch);
    answer.acc_id = info.acc_id_str;
    answer.step = info.create_step;
}

void TakeName(RequestContext& context, const msg::CreateTeam& request, msg::CreateTeamResp& answer) {
    if (context.account.info.main_role_id != 0) throw Refusal(OP_INVALID_WITHSTATE);
    if (!IsGoodName(request.name)) throw Refusal(INVALID_NAME);
    const PlayerId owner = context.platform.store.FindByName(request.name);
    if (owner != 0 && owner != context.account.id()) throw Refusal(REPEATED_NAME);
    answer.name = context.account.info.name = request.name;
}

void TakeCaptain(RequestContext& context, const msg::CreateCaptain& request, msg::CreateStepInResp& answer) {
    const msg::PlayerInfo& info = context.account.info;
    if (info.main_role_id != 0) throw Refusal(ALREADY_OWNED_CAPTAIN);
    if (info.name.empty()) throw Refusal(INVALID_NAME);
    GiveCaptain(context, CaptainFor(context.tables, request.position));
    answer = {
        .acc_id = info.acc_id_str, .step = info.create_step, .role = *context.account.FindRole(info.main_role_id)};
}

msg::KeyValueData& GuideOf(Account& account, uint32_t module) {
    std::vector<msg::KeyValueData>& guides = account.info.guide_info->info;
    if (msg::KeyValueData* known = FindBy(guides, &msg::KeyValueData::id, module)) return *known;
    if (guides.size() >= kMostGuides) throw Refusal(REACH_MAX);
    return guides.emplace_back(msg::KeyValueData{.id = module});
}

void BeginGuide(RequestContext& context, const msg::BeginGuideModuleReq& request, msg::BeginGuideModuleResp& answer) {
    answer.module_id = request.module_id;
    answer.debug = request.debug;
    GuideOf(context.account, request.module_id);
}

void EndGuide(RequestContext& context, const msg::EndGuideModuleReq& request, msg::EndGuideModuleResp& answer) {
    answer.module_id = request.module_id;
    GuideOf(context.account, request.module_id).value = 1;
}

}  // namespace

void SkipTutorial(RequestContext& context) {
    msg::PlayerInfo& info = context.account.info;
    if (info.main_role_id != 0) return;
    info.create_step = std::max(info.create_step, kStepAfterFirstMatch);
    const std::string guides = context.tables.common.GetString("gNewcomerGuides");
    for (const std::string_view id : Split(guides, '&')) GuideOf(context.account, ParseOr<uint32_t>(id)).value = 1;
}

void SkipIntroduction(RequestContext& context) {
    if (context.account.info.main_role_id != 0) return;
    SkipTutorial(context);
    // Consecutive new accounts get captains of different positions, because friends who start together would otherwise
    // have the same captain.
    using enum msg::PositionType;
    constexpr std::array kPositions = {PT_PF, PT_SF, PT_C, PT_PG, PT_SG};
    const uint64_t number = AccountOf(context.account.id());
    std::string& name = context.account.info.name;
    for (uint64_t next = number; name.empty(); ++next) {
        const std::string free = Format("Player {0}", next);
        if (context.platform.store.FindByName(free) == 0) name = free;
    }
    GiveCaptain(context, CaptainFor(context.tables, kPositions[number % kPositions.size()]));
}

void AddNewcomerAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Answer(CreateStepInID, CreateStepInRespID, EndFirstMatch);
    platform.Answer(CreateTeamID, CreateTeamRespID, TakeName);
    platform.Answer(CreateCaptainID, CreateStepInRespID, TakeCaptain);
    platform.Answer(BeginGuideReqID, BeginGuideRespID, BeginGuide);
    platform.Answer(EndGuideReqID, EndGuideRespID, EndGuide);
    platform.Handle<msg::FirstFightGuideModuleReq>(
        FirstFightGuideModuleReqID, [&platform](PlayerId player, const msg::FirstFightGuideModuleReq& step) {
            platform.store.NoteGuideStep(player, step.sub_id);
        });
}

}  // namespace hc::standin
