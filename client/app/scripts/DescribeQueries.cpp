/*
 * Registers the LuaHelper functions with which scripts read configuration tables and the player's
 * account, and a few that evaluate a value passed by the script. Native rows and records are
 * mostly turned into Lua tables by LuaTool, so that scripts work with plain fields. A table that
 * isn't loaded is treated in two ways: queries built on RowOf return an empty LuaTable, while
 * those built on Need throw a MissingError.
 */
#include "base/ClassInfo.h"
#include "client/account/ConvertRoleInfo.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/account/MainPlayer.h"
#include "client/app/scripts/DescribeForScripts.h"
#include "client/common/Texts.h"
#include "client/halltables/ExperienceRoleConfig.h"
#include "client/halltables/FirstBoxWinConfig.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/LotteryConfig.h"
#include "client/halltables/RoleGradeConfig.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/RoleTaskConfig.h"
#include "client/script/LuaTool.h"
#include "matchcore/config/AttrHelper.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "schema/Converter.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Items.h"
#include "schema/msg/Roles.h"
#include "stage/draw/Texture.h"

namespace hc {

namespace {

using LuaTool::ObjectToLuaTable;
using Amounts = OrderedMap<uint32_t, uint32_t>;

// --- queries on the tables

template <class Table>
Table& Need() {
    // Returns a reference, so the callers can use the table without a check of their own.
    Table* const table = ConfigManager::GetConfig<Table>();
    if (!table) throw MissingError("That table isn't there.");
    return *table;
}

// `find` is the method that looks up the row, by default the table's GetConfig. Tables whose
// look-up has another name pass it, as GetHeadIconGoods does below.
template <class Table, auto find = &Table::GetConfig>
LuaTable RowOf(uint32_t id) {
    const Table* const table = ConfigManager::GetConfig<Table>();
    return table ? ObjectToLuaTable((table->*find)(id)) : LuaTable();
}

// Takes a pointer because a look-up may find no rows at all. The script then gets an empty list,
// over which it can loop without a check.
template <class Rows>
std::vector<LuaTable> TablesOf(const Rows* rows) {
    return rows ? LuaTool::ObjectsToLuaTables(*rows) : std::vector<LuaTable>();
}

// A missing row is logged as a configuration error, but still returned, so the script has to test
// the result.
LuaTable GetHeadIconGoods(uint32_t goodsId) {
    const LuaTable goods = RowOf<GoodsConfig, &GoodsConfig::GetHeadIconGoods>(goodsId);
    if (!goods) Debug::LogError("【配置问题】配置文件[GoodsAttr]错误或读取错误");
    return goods;
}

OrderedMap<uint32_t, LuaTable> GetShowLuaDatas() {
    OrderedMap<uint32_t, LuaTable> shows;
    for (const auto& [id, show] : Need<GoalShowConfig>().goalShowDatas)
        shows.InsertOrAssign(id, ObjectToLuaTable(show));
    return shows;
}

std::vector<LuaTable> GetFirstBoxWin(uint32_t winCount) {
    const std::vector<FirstWinBoxData> boxes = Need<FirstBoxWinConfig>().GetFirstBoxWinDataConfig(winCount);
    return TablesOf(&boxes);
}

LuaTable GetFirstWinEffect(uint32_t goodsId, uint32_t number) {
    return ObjectToLuaTable(Need<FirstBoxWinConfig>().GetFirstWinEffectConfig(goodsId, number));
}

OrderedMap<uint32_t, Amounts> GetSkillSlotConfig() {
    OrderedMap<uint32_t, Amounts> prices;
    for (const auto& [id, slot] : Need<SkillConfig>().slots) {
        // The entry is added before the loop over its consumables, so a slot that costs nothing
        // still appears, with an empty price.
        Amounts& price = prices.GetOrAdd(id);
        // Quantities aren't added up: if a slot lists the same consumable twice, the later
        // quantity replaces the earlier one.
        for (const SkillConsumable& one : slot.consumables)
            price.InsertOrAssign(one.consumable_id, one.consumable_quantity);
    }
    return prices;
}

// --- queries on the player's account

LuaTable GetRoleDataByLeagueType(uint32_t roleId, msg::LeagueType league) {
    using enum msg::LeagueType;
    // Regular and qualifying matches have their own statistics. Every other league from LT_ROOM to
    // LT_MONTHMATCH gets the sum of three parts, and an unknown role or league gets an empty
    // table.
    const msg::RoleInfo* const role = MainPlayer::Instance().GetRole2(roleId);
    if (!role) return {};
    if (league == LT_REGULAR) return ObjectToLuaTable(role->regular);
    if (league == LT_QUALIFYING) return ObjectToLuaTable(role->qualifying);
    // This test relies on the numeric order of the enum, so a league inserted between the two
    // limits is accepted as well.
    if (league < LT_ROOM || league > LT_MONTHMATCH) return {};
    msg::GameData sum;
    // Parts that the role lacks are skipped. With 10 races and 6 wins in qualifying, 5 and 2 in
    // regular and no clone_fight, the sum is 15 races and 8 wins. Only these two fields are
    // summed.
    for (const auto* part : {&role->qualifying, &role->clone_fight, &role->regular}) {
        if (!*part) continue;
        sum.race_times += (*part)->race_times;
        sum.win_times += (*part)->win_times;
    }
    return ObjectToLuaTable(sum);
}

// "silentStart" is the value that scripts set with LuaHelper.ResetSilent.
LuaTable GetSilentInfo() {
    const LuaTable info = LuaTool::CreateLuaTable();
    info.Set("duration", MainPlayer::Instance().SilentTime);
    info.Set("silentStart", MainPlayer::Instance().SilentStart);
    info.Set("reason", CommonFunction::GetConstString("ACCOUNT_SILENT"));
    return info;
}

// --- functions that evaluate a record or a text from the script

uint32_t GetPrivilegeValue(const msg::OperatingActivityConfig* activity, int32_t i, int32_t j) {
    // Both indices count from 0, unlike Lua's own lists. They are signed, so that a negative one
    // is answered with 0 here instead of turning into a huge index. For a first row of {5, 8}, (0,
    // 1) gives 8 and (0, 2) gives 0.
    if (!activity || i < 0 || j < 0 || i >= std::ssize(activity->privilege_value)) return 0;
    const std::vector<uint32_t>& values = activity->privilege_value[static_cast<size_t>(i)].value;
    return j < std::ssize(values) ? values[static_cast<size_t>(j)] : 0;
}

// Parses "1:20&3:5": ids of attributes, each with its value.
Amounts ParseAttrTable(std::string_view text) {
    // "1:20&3:5" gives 1 → 20 and 3 → 5. A pair without a colon, such as "7", is rejected as a
    // whole, and parts after the second are ignored.
    Amounts attrs;
    for (const std::string_view pair : Split(text, '&')) {
        const std::vector<std::string_view> parts = Split(pair, ':');
        if (parts.size() < 2) ThrowNotANumber(pair);
        attrs.InsertUnique(ParseStrict<uint32_t>(parts[0]), ParseStrict<uint32_t>(parts[1]));
    }
    return attrs;
}

// Adapts a function of AttrHelper to the script's message types by converting both arguments
// first. Without a book, `compute` gets a null pointer. Otherwise the pointer refers to a local
// copy, so `compute` must not keep it.
template <auto compute>
auto OfRole(const msg::RoleInfo& role, const msg::BadgeBook* book) {
    const std::optional<core::BadgeBook> badges =
        book ? std::optional(core::conv::Converter::ToCore(*book)) : std::nullopt;
    return compute(GameUtils::ConvertRoleInfo(role), badges ? &*badges : nullptr);
}

}  // namespace

void DescribeQueries() {
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function<&RowOf<LoginPushPopConfig, &LoginPushPopConfig::GetDataById>>("GetLoginPushPopConfig")
        .Function("LoadLoginPushPopTexture",
                  [](uint32_t id, CDNFileManager::OnTexture callback) {
                      // Uses Need, so a missing table raises an error in the script, which would
                      // otherwise wait for a callback that never comes.
                      Need<LoginPushPopConfig>().LoadTexture(id, std::move(callback));
                  })
        .Function<&RowOf<RoleTaskConfig>>("GetRoleTaskConfig")
        .Function<&RowOf<RoleGradeConfig>>("GetRoleGradeConfig")
        .Function<&RowOf<ExperienceRoleConfig>>("GetExperienceCardData")
        .Function<&RowOf<RoleShopConfig>>("GetRoleShopData")
        .Function<&GetHeadIconGoods>("GetHeadIconGoods")
        .Function<&GetShowLuaDatas>("GetShowLuaDatas")
        .Function<&GetFirstBoxWin>("GetFirstBoxWin")
        .Function<&GetFirstWinEffect>("GetFirstWinEffect")
        .Function("GetSnatchTreasureByType",
                  [](uint32_t type) { return TablesOf(Need<LotteryConfig>().GetSnatchTreasureByType(type)); })
        .Function<&GetSkillSlotConfig>("GetSkillSlotConfig")
        .Function<&GetRoleDataByLeagueType>("GetRoleDataByLeagueType")
        .Function<&GetSilentInfo>("GetSilentInfo")
        .Function("GetNewSeasonStatsInfo",
                  [] {
                      // The statistics may be absent, in which case the script gets an empty
                      // table.
                      const auto& stats = MainPlayer::Instance().NewSeasonStatsInfo;
                      return stats ? ObjectToLuaTable(*stats) : LuaTable();
                  })
        .Function<&GetPrivilegeValue>("GetPrivilegeValue")
        .Function<&ParseAttrTable>("ParseAttrTable")
        .Function<&OfRole<&AttrHelper::GetRoleAttrs>>("GetRoleAttrs")
        .Function<&OfRole<&AttrHelper::GetHedgingsLevel>>("GetHedgingsLevel")
        .Function("GetOrginMatchType", [](core::MatchType type) { return core::conv::Converter::ToOrigin(type); });
}

}  // namespace hc
