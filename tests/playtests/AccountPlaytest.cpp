// Tests the account in a running client, with the game's own tables and with records like those of the platform.
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "base/DateTime.h"
#include "base/ParseNumber.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/BaseDataBuyConfig.h"
#include "client/account/Chapter.h"
#include "client/account/FashionShopConfig.h"
#include "client/account/FriendData.h"
#include "client/account/Goods.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/account/MainPlayer.h"
#include "client/account/NewRoleManager.h"
#include "client/account/Role.h"
#include "client/account/ServerManager.h"
#include "client/common/ServerTime.h"
#include "client/halltables/CareerConfig.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Mail.h"
#include "schema/msg/Newcomer.h"
#include "standin/accounts/Account.h"
#include "tests/account/SampleAccount.h"
#include "tests/rig/Login.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace sample;
using enum msg::GoodsCategory;
using enum msg::MsgID;
using Numbers = std::vector<uint32_t>;

// The tests hand records straight to MainPlayer, without a login, unless they call GoOnline. The
// client's singletons hold the state, so a test that restarts the client has to bring back what it
// needs.
class account : public testing::Test {
protected:
    account() { ReadTables(); }

    // Also called after client.Restart() if a test then enters an account again. The Match group
    // isn't read here: a test that needs it parses it itself.
    void ReadTables() {
        client.Run(1);
        ConfigManager& tables = ConfigManager::Instance();
        for (const auto group : {EnumConfigGroup::Common, EnumConfigGroup::Hall}) {
            if (!tables.IsGroupParsed(group)) tables.ParseGroupSync(group);
        }
    }
    static MainPlayer& me() { return MainPlayer::Instance(); }
    // Takes the two steps in which the account receives its record, in this order. Entering the
    // same account again keeps what the client has noted for it, such as mails; only OnLogout
    // makes room for another one.
    static void Enter(const msg::PlayerInfo& info) {
        me().SetPreBaseInfo(info);
        me().SetBaseInfo(info);
    }
    // Makes a new Goods object for each call, so two calls with the same uuid act like two
    // deliveries of one item.
    static void Receive(const msg::GoodsProto& item) { me().AddGoods(std::make_shared<Goods>(item)); }

    // Restarts the client and logs in, for tests of what the account sends to the platform.
    void GoOnline() {
        // The setup counts when the client starts, so it has to change before the restart.
        client.setup.firstScene = TestSetup().firstScene;
        client.Restart();
        LogIn(client);
    }

    // Writes down the names of the changes in the order in which they arrive, with a space between
    // them.
    void Listen() {
        me().AddDataChangedDelegate([this](auto what) { m_heard += Format(m_heard.empty() ? "{0}" : " {0}", what); },
                                    "hall");
    }
    // Empties the record as it returns it, so each check sees only the changes since the last one.
    std::string Heard() { return std::exchange(m_heard, {}); }

    // Declared before `client`, so it is destroyed after it: the delegate from Listen writes to
    // this string, which therefore has to exist until the client has shut down.
    std::string m_heard;
    TestClient client{{.firstScene = "Startup"}};  // without the version check, nobody is logged in automatically
};

TEST_F(account, NotifiesListenersOfEachChange) {
    Listen();
    Listen();  // a second delegate of the same name replaces the first
    Enter(Account("ada"));
    EXPECT_EQ(Heard(), "PASSCARD PASSEXP PASSLV SUPERPASS");
    EXPECT_EQ(me().Name(), "Club of ada");
    EXPECT_EQ(me().GetGoodsCount(2), 500u);
    EXPECT_EQ(me().GetRoleIDList(), (Numbers{kJuniper, kNeedle, kBeacon}));  // the master role first, then by level
    EXPECT_EQ(me().Captain()->m_name(), "Juniper");

    ServerManager& servers = ServerManager::Instance();
    // The level is filed under the chosen area and the open_id, so both are set before the level
    // changes.
    servers.CurrentChooseArea = std::make_shared<AreaInfo>();
    servers.CurrentChooseArea->AreaID = 3;
    servers.open_id = "ada";
    uint32_t listed = 0;
    // Reads the server list inside the notice. That it finds 8 below shows that the new level
    // reaches the list before this listener is told.
    me().AddDataChangedDelegate([&](auto) { listed = servers.GetRoleState(3); }, "server list");

    // Gold is 500 already, and its setter still gives a notice. The VIP record and the unchanged
    // login privilege give none, so five calls lead to three names.
    me().set_Gold(500);
    me().set_Level(8);
    EXPECT_EQ(listed, 8u);
    me().set_VipInfo(nullptr);
    me().set_LoginPrivilege(me().LoginPrivilege());
    me().SwitchCaptain(kNeedle);
    EXPECT_EQ(Heard(), "GOLD LEVEL CAPTAIN");
    EXPECT_EQ(me().prev_level, 7u);
}

TEST_F(account, ReadsStoresPassAndDiamondsFromPlayerInfo) {
    // These are places in store_info, so a store exists for the client only if the list is long
    // enough. With 8 entries, place 6 is there and place 15 isn't, hence SaleInfo without
    // TrainSaleInfo.
    constexpr size_t kVipStore = 6, kTrainingStore = 15;
    constexpr uint32_t kChest = 4022;
    msg::PlayerInfo info = Account("ada");
    info.coupons = 10;
    info.extra_info->store_info.resize(8);
    info.extra_info->store_info[kVipStore].goods_list = {{.id = kChest, .sell_out = 2}, {.id = kCrate, .sell_out = 1}};
    info.pass_info.emplace().pass_award = {{.award_type = {1, 2}}, {.award_type = {2}}, {.award_type = {1}}};
    info.extra_info->adinfo.emplace_back().category = 1;
    info.extra_info->adinfo[0].ainfo = {{.sub_category = 1, .count = 2}};
    Enter(info);

    EXPECT_EQ(me().DiamondBuy(), 10u);
    EXPECT_TRUE(me().SaleInfo && !me().TrainSaleInfo);
    EXPECT_EQ(me().VipExpGoodsBuyInfo.size(), 1u);  // only chests, because this store doesn't offer crates
    EXPECT_EQ(*me().VipExpGoodsBuyInfo.Find(kChest), 2u);
    std::vector<Numbers> taken;
    for (const auto& level : me().passCheck_Info->pass_award) taken.push_back(level.award_type);
    // The record lists the types of the awards taken, and the client turns them into flags by
    // place: type n sets place n - 1. So {1, 2} becomes {1, 1}, {2} becomes {0, 1}, and {1}
    // becomes {1}, as the flags end at the highest type.
    EXPECT_EQ(taken, (std::vector<Numbers>{{1, 1}, {0, 1}, {1}}));
    // The record's count of 2 makes ad 2 the next one. Without a record, further below, it is ad
    // 1.
    EXPECT_EQ((Numbers{me().GetNextAd(1), me().GetCanRewardCount(1), me().GetTotalRewardCount(1)}), (Numbers{2, 1, 2}));

    info.extra_info->store_info.resize(kTrainingStore + 1);
    info.extra_info->store_info[kTrainingStore].goods_list = {{.id = 4601, .daily_limit = 1}};
    info.extra_info->adinfo.clear();
    // The script's 777 replaces the 10 coupons of the record for one entry. The second pass of the
    // loop gets 10 again, so the first has used up the flag.
    RunScript("MainPlayer.Instance.LoginSetCoupons, MainPlayer.Instance.LoginCoupons = true, 777");
    for (const uint32_t diamonds : {777, 10}) {
        Enter(info);
        EXPECT_EQ(me().DiamondBuy(), diamonds);
    }
    EXPECT_EQ(me().GetNextAd(1), 1u);
    // Item 4601 has a daily limit of 1, so the dot shows as long as no purchase is recorded. One
    // recorded purchase reaches the limit and ends it.
    EXPECT_TRUE(me().badgeSystemInfo->RefreshTrainRedDot());
    me().train_buy_limit = Hold(msg::OutletsStoreLimit{.daily_info = {{.id = 4601, .value = 1}}});
    EXPECT_FALSE(me().badgeSystemInfo->RefreshTrainRedDot());
}

TEST_F(account, GoodsAreAddedStackedAndRemoved) {
    Enter(Account("ada"));
    Listen();
    // The second delivery has the uuid of the first, so it adds to the stack: 60 + 60 = 120, cut
    // off at 99. The new item gives a notice, the growth of its stack doesn't.
    Receive(Item("a", kCrate, GC_CONSUME, 60));
    Receive(Item("a", kCrate, GC_CONSUME, 60));
    EXPECT_EQ(Heard(), "GOODS");
    EXPECT_EQ(me().GetGoodsCount(kCrate), 99u);  // a full stack
    EXPECT_EQ(me().GetConsumeByID(kCrate)->GetName(), "Dock crate");

    Receive(Item("b", kNotes, GC_CONSUME, 3));
    Receive(Item("c", kShirt, GC_FASHION));
    // Clothes don't stack: a second shirt with the same uuid leaves the count at 1 and gives no
    // notice.
    Receive(Item("c", kShirt, GC_FASHION));
    EXPECT_EQ(Heard(), "GOODS GOODS");
    EXPECT_EQ(me().GetGoodsCount(kShirt), 1u);
    // New items are marked by uuid, the crate among the gifts and the notes among the goods. The
    // size of 1 shows that the shirt isn't marked among the goods.
    EXPECT_TRUE(me().NewGiftTabData().Contains("a"));
    EXPECT_TRUE(me().NewGoodsTabData().Contains("b"));
    EXPECT_EQ(me().NewGoodsTabData().size(), 1u);

    // GC_TOTAL finds the item without its category being named. Of these three calls only the
    // first finds something, yet two notices come, so the number of notices isn't the number of
    // changes.
    me().DelGoods(GC_TOTAL, me().GetConsumeByID(kCrate)->GetUUID());
    me().DelGoods(GC_CONSUME, "never held");
    me().DelGoods(GC_TOTAL, "never held");
    EXPECT_EQ(Heard(), "GOODS GOODS");
    EXPECT_EQ(me().GetGoodsCount(kCrate), 0u);
    // The mark as new has to go together with the item, or the count would include a gift that is
    // no longer there.
    EXPECT_EQ(me().NewGiftCount(), 0u);
}

TEST_F(account, SortsGoodsByQualityLevelAndId) {
    MainPlayer::NumberedGoods bag;
    // Each row is id, quality and level. The crate goes in before the notes with the same quality
    // and level, so the order of insertion can't explain why the notes come first below.
    for (const Numbers& each : {Numbers{kCrate, 3, 1}, {kNotes, 3, 1}, {4001, 3, 2}, {4000, 4, 1}}) {
        msg::GoodsProto item = Item("a", each[0], GC_CONSUME);
        item.quality = msg::GoodsQuality(each[1]);
        item.level = each[2];
        bag.InsertOrAssign(bag.size(), std::make_shared<Goods>(item));
    }
    const auto idsOf = [](const MainPlayer::NumberedGoods& sorted) {
        Numbers ids;
        for (const auto& [key, item] : sorted) ids.push_back(item->GetID());
        return ids;
    };
    EXPECT_EQ(idsOf(MainPlayer::SortGoodsDesc(bag)), (Numbers{4000, 4001, kNotes, kCrate}));
    // The notes come first here, ahead of items of higher quality or level. The rest keeps the
    // descending order.
    EXPECT_EQ(idsOf(MainPlayer::SortGoodsDescExpPriority(bag)), (Numbers{kNotes, 4000, 4001, kCrate}));
    // Quality and level turn round, but the tie between notes and crate is resolved as in the
    // descending order. So this result isn't simply the reverse of the other.
    EXPECT_EQ(idsOf(MainPlayer::SortGoodsAsc(bag)), (Numbers{kNotes, kCrate, 4001, 4000}));
}

TEST_F(account, ARoleGrowsAndWearsBadges) {
    constexpr uint32_t kThrees = 3;
    Enter(Account("ada"));
    // Taken before SetRoleInfo and read after it: the update has to change the existing Role
    // instead of putting a new one in its place.
    const Role& juniper = *me().GetRole(kJuniper);
    Receive(Item("hawk", kHawkBadge, GC_BADGE, 3));

    msg::RoleInfo grown = RoleOf(kJuniper, 10);
    grown.ext_attrs = {{.id = kThrees, .value = 352}};
    grown.remain_attrs_points = 2;
    msg::BadgeBook& book = grown.badge_info.emplace().badge_book.emplace_back();
    book.id = 1;
    // One slot is open and empty, the other is locked. The red dot depends on the open one: once
    // it is filled, the dot ends, though two of the three badges are still left.
    book.slot_list = {{.id = 1, .status = msg::BadgeSlotStatus::UNLOCK},
                      {.id = 4, .status = msg::BadgeSlotStatus::LOCKED}};
    me().SetRoleInfo(grown);
    // GetAttrAddNum gives the gain, here 12, and not the 352 that the record holds.
    EXPECT_EQ(juniper.GetAttrAddNum(kThrees), 12u);
    EXPECT_EQ(juniper.m_RestAttributePoint, 2u);
    // The role's link to its account has to outlast the new record.
    EXPECT_EQ(me().GetRoleInfo(kJuniper)->acc_id, "ada");

    BadgeSystemInfo& badges = *me().badgeSystemInfo;
    EXPECT_TRUE(badges.RefreshBadgeRedDot());
    badges.SetBadgeBookSlot(1, 1, kHawkBadge, 2, msg::BadgeSlotStatus::UNLOCK);
    EXPECT_FALSE(badges.RefreshBadgeRedDot());
    EXPECT_EQ(badges.GetSpecificAttrNum(kThrees), 8u);
    EXPECT_EQ(badges.GetBadgeLeftNumExceptAllUsed(kHawkBadge), 2);
    // The role's own book has changed, not a copy.
    EXPECT_EQ(me().GetRoleInfo(kJuniper)->badge_info->badge_book[0].slot_list[0].badge_id, kHawkBadge);
}

TEST_F(account, AskingForBadgesTooEarlyChangesNoRoleAndHidesNoBook) {
    msg::PlayerInfo info = Account("ada");
    Enter(info);
    // The captain has no badge record yet. The question gets an empty list and must not create a
    // record on the way, which the next line checks.
    EXPECT_TRUE(me().badgeSystemInfo->GetAllBadgeBooks().empty());
    EXPECT_FALSE(me().GetRoleInfo(kJuniper)->badge_info);

    // A new account has no role at first.
    info.extra_info->roles.clear();
    Enter(info);
    // Asked while there is no role at all. This answer must not be remembered, or the two books of
    // the first role would stay hidden.
    EXPECT_FALSE(me().badgeSystemInfo->RefreshBadgeRedDot());
    msg::RoleInfo first = RoleOf(kJuniper, 1);
    first.badge_info.emplace().badge_book.resize(2);
    me().AddInviteRoleInList(first);
    EXPECT_EQ(me().badgeSystemInfo->GetAllBadgeBooks().size(), 2u);
}

TEST_F(account, SkillsAndClothesAddToARoleUntilHeIsCaptainNoMore) {
    constexpr uint32_t kLungs = 9101, kFastLegs = 9102, kStamina = 20, kShootingGear = 201;
    msg::PlayerInfo info = Account("ada");
    std::vector<msg::GoodsProto>& goods = info.extra_info->goods[0].item;
    goods = {Item("lungs", kLungs, GC_SKILL), Item("legs", kFastLegs, GC_SKILL), Item("band", 5001, GC_FASHION)};
    for (msg::GoodsProto& item : goods) {
        item.is_equip = 1;
        item.level = 2;
    }
    goods[2].fashion_attr_id = {1, 2, 1};
    // Juniper, the captain, stands at place 1 of the record's roles, not at place 0.
    msg::RoleInfo& record = info.extra_info->roles[1];
    // The slots stand in falling order here. The client sorts them by id, so slot 1999 comes first
    // after Enter.
    record.skill_slot_info = {{.id = 2000, .skill_uuid = "legs", .skill_id = kFastLegs, .skill_level = 2},
                              {.id = 1999, .skill_uuid = "lungs", .skill_id = kLungs, .skill_level = 2}};
    // No item has the uuid "0", so slot 2 has nothing to add to the role.
    record.fashion_slot_info = {{.id = 1, .fashion_uuid = "band", .goods_id = 5001}, {.id = 2, .fashion_uuid = "0"}};
    record.ext_attrs = {{.id = 1, .value = 300}, {.id = kShootingGear, .value = 5}};
    Enter(info);

    const Role& juniper = *me().Captain();
    EXPECT_EQ(juniper.m_roleInfo->skill_slot_info[0].id, 1999u);
    EXPECT_EQ(juniper.GetPassiveAddNum(kStamina), 24u);
    EXPECT_EQ(juniper.GetFashionAddNum(kShootingGear), 2u);
    // An offline match gets the clothes as part of the role's attributes: 5 from the record and 2
    // from the band make 7, while attribute 1 stays 300.
    const msg::RoleInfoCore offline = OfflineMatchData::CreateMyRole(kJuniper)->roles.at(0);
    EXPECT_EQ((Numbers{offline.ext_attrs.at(0).value, offline.ext_attrs.at(1).value}), (Numbers{300, 7}));
    // The fixture has read only the Common and Hall groups. With the Match group, the role's
    // attributes can be put together: the stamina of the table plus the 24 from the skills.
    ConfigManager::Instance().ParseGroupSync(EnumConfigGroup::Match);
    EXPECT_EQ(*me().GetRoleAttrData(kJuniper)->attrs.Find(kStamina),
              ConfigManager::GetConfig<BaseDataConfig>()->GetAttrValue(kJuniper, kStamina) + 24);
    std::vector<bool> state;
    // The callback takes any number of flags and keeps them all, so a change in their number fails
    // the comparison, too.
    me().CheckGoodsStateInRole(GC_SKILL, kJuniper, kLungs, [&](auto... flags) { state = {flags...}; });
    EXPECT_EQ(state, (std::vector{false, true, true, true}));

    // Without the captain's place, Juniper loses the skill in slot 2000 and the band, but keeps
    // the skill in slot 1999. For the skills, the role's slot and the item's own flag have to
    // agree, so both are checked.
    me().SwitchCaptain(kNeedle);
    EXPECT_TRUE(me().CheckSkillInRole(kJuniper, "lungs") && me().GetGoods(GC_SKILL, "lungs")->IsEquip());
    EXPECT_FALSE(me().CheckSkillInRole(kJuniper, "legs") || me().GetGoods(GC_SKILL, "legs")->IsEquip());
    EXPECT_FALSE(me().GetFashionByID(5001)->IsEquip());
    // The item's flag and the role's slot are separate data. This call clears the slot, after
    // which the bonus, 2 while he was captain, is 0.
    me().RemoveSlotInfo(kJuniper, "band");
    EXPECT_EQ(juniper.GetFashionAddNum(kShootingGear), 0u);
}

TEST_F(account, RolesJoinAndTakeTheirPlacesInTheSquad) {
    using enum msg::FightStatus;
    constexpr uint32_t kFlint = 1004, kTape = 4201;
    constexpr auto kBracer = msg::EquipmentSlotID(3), kShoe = msg::EquipmentSlotID(5);
    msg::PlayerInfo info = Account("ada");
    info.extra_info->squad = {{kJuniper, FS_MAIN}, {kNeedle, FS_ASSIST1}};
    // Only the tape is among the goods. The shoe's uuid belongs to nothing that the player holds,
    // so its equipment_id is 0 below instead of causing an error.
    info.extra_info->goods[0].item = {Item("tape", kTape, GC_EQUIPMENT)};
    info.extra_info->equipments = {{FS_MAIN, {{kBracer, "tape"}, {kShoe, "sold"}}}};
    Enter(info);

    const RoleBaseData& flint = *ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(kFlint);
    EXPECT_TRUE(me().IsCanCreateRole(flint));
    me().AddInviteRoleInList(RoleOf(kFlint, 1));
    // The player has this role already. So only its identity and its time limit are updated, and its level stays 1.
    me().AddInviteRoleInList(RoleOf(kFlint, 5));
    EXPECT_FALSE(me().IsCanCreateRole(flint));
    // Places count from 0: the three roles of the record and the new one fill 0 to 3, and place 4
    // gives null.
    EXPECT_EQ(me().GetRoleByIndex(3)->m_roleInfo->level, 1u);
    EXPECT_EQ(me().GetRoleByIndex(4), nullptr);
    EXPECT_EQ(me().GetRolePositionList().size(), 4u);

    // The main place isn't named and keeps Juniper. The second assistant's place isn't in the
    // squad of the record, so it stays 0 although Beacon is sent for it.
    me().SetFightRole({{kFlint, FS_ASSIST1}, {kBeacon, FS_ASSIST2}});
    EXPECT_EQ((Numbers{me().GetFightRole(FS_MAIN), me().GetFightRole(FS_ASSIST1), me().GetFightRole(FS_ASSIST2)}),
              (Numbers{kJuniper, kFlint, 0}));
    EXPECT_EQ(me().GetEquipInfoByPos(FS_MAIN)->at(0).equipment_id, kTape);
    EXPECT_EQ(me().GetEquipInfoByPos(FS_MAIN)->at(1).equipment_id, 0u);
    me().SetEquipInfoByPos(FS_MAIN, {{kShoe, "new"}});
    EXPECT_EQ(me().GetEquipInfoBySlotID(FS_MAIN, kShoe), "new");
    // A place without equipment gives no value, which differs from an empty uuid.
    EXPECT_EQ(me().GetEquipInfoBySlotID(FS_ASSIST1, kShoe), std::nullopt);
}

TEST_F(account, NewChapterOpensIncompleteAndUpdatesKeepClientFlags) {
    Enter(Account("ada"));
    const msg::ChapterProto won = {
        .id = 1, .is_complete = 1, .sections = {{.id = 101, .is_complete = 1}, {.id = 102, .is_complete = 1}}};
    // The chapter is new to the client, so this message opens it with section 101 and doesn't take
    // over the completion. The same message again, further below, counts as an update and
    // completes it.
    me().ChangeChaptersData({won});
    EXPECT_TRUE(me().CheckSection(1, 101));
    EXPECT_FALSE(me().CheckSection(1, 102) || me().CheckChapterComplete(1) || me().CheckAllSectionComplete(1));

    // The message doesn't set these two flags, so the update has to merge into the section that is
    // there. A plain replacement would lose them.
    me().SetGetRole(1, 101);
    me().SetSectionActivate(1, 101);
    me().ChangeChaptersData({won});
    EXPECT_TRUE(me().CheckChapterComplete(1) && me().CheckAllSectionComplete(1));
    EXPECT_EQ((Numbers{me().GetCurCompleteSec(), me().CheckGetRole(1, 101), me().CheckSectionActivate(1, 101)}),
              (Numbers{102, 1, 1}));
}

TEST_F(account, MailsAreReadAndAttachmentsTaken) {
    using enum msg::MailState;
    const msg::Attchment gold = {{{.id = 2, .value = 100}}};
    me().ReadMail("letter");  // before the mail list exists
    // The mails differ in how they end: the letter has an empty attachment and ends as
    // READ_WITHOUT, the coupon is deleted once its gold is taken, because of get_delete, and the
    // parcel added below stays as READ_GET.
    me().InitMailInfo({{.id = 1, .attachment = msg::Attchment(), .uuid_str = "letter"},
                       {.id = 2, .attachment = gold, .get_delete = 1, .uuid_str = "coupon"}});
    me().AddNewMail({.id = 3, .attachment = gold, .uuid_str = "parcel"});
    for (const uint32_t id : {1, 2, 3}) {
        const std::string uuid = me().GetMailUUIDByID(id).value();
        me().ReadMail(uuid);
        // Also called for the letter, which has nothing to take: its state must not become
        // READ_GET.
        me().GetMailAttachment(uuid);
    }
    EXPECT_EQ(me().GetMailByID(1)->state, uint32_t(READ_WITHOUT));
    EXPECT_EQ(me().GetMailByID(2), nullptr);
    EXPECT_EQ(me().GetMailByID(3)->state, uint32_t(READ_GET));
}

TEST_F(account, NewDayResetsDailyTasksAndLimits) {
    msg::PlayerInfo info = Account("ada");
    msg::TaskInfo& tasks = *info.extra_info->tasks;
    // Each task has its type as its id, so the checks below can look it up by type. State 3 counts
    // as completed, as the main task shows.
    for (const auto type : {msg::TaskType::DAILY, msg::TaskType::MAIN}) {
        msg::TaskData& task = tasks.task_list.emplace_back();
        task.id = task.type = uint32_t(type);
        task.state = 3;
    }
    tasks.sign_info.emplace().sign_list = {1, 1};
    // Two activities with the same progress but different conditions: the new day sets condition
    // 29 back to 0 and leaves 31 at 4.
    for (const uint32_t condition : {29, 31}) {
        msg::OperatingActivityInfo& activity = info.op_activity->info.emplace_back();
        activity.activity_id = condition;
        activity.progress = {{.condition_id = condition, .condition_cur = 4}};
    }
    Enter(info);
    // Opens the chapter, so that section 101 exists for the next line.
    me().AddChapter(1);
    me().GetSection(1, 101)->challenge_times = 3;
    me().SetPractiseCompleted(5, true);
    me().signInfo->signed_ = 1;

    me().OnNewDayCome();
    EXPECT_FALSE(me().IsTaskCompleted(uint32_t(msg::TaskType::DAILY)));
    EXPECT_TRUE(me().IsTaskCompleted(uint32_t(msg::TaskType::MAIN)));
    EXPECT_EQ(me().GetSection(1, 101)->challenge_times, 0u);
    EXPECT_FALSE(me().IsPractiseCompleted(5));
    EXPECT_EQ(me().GetConditionInfoById(29)->progress[0].condition_cur, 0u);
    EXPECT_EQ(me().GetConditionInfoById(31)->progress[0].condition_cur, 4u);

    // `localNoon` is a time of the local clock, counted as if it were UTC. Subtracting the zone's
    // offset gives the moment at which the local clock shows it: with an offset of 3600, that is
    // 3600 seconds earlier. So the result doesn't depend on the zone in which the test runs.
    const auto midnightOn = [&](int64_t localNoon) {
        ServerTime::Instance().set_mTime(localNoon - Clock::ZoneOffset(localNoon));
        me().OnNewDayComeMidNight({});
    };
    constexpr int64_t kFirstOfMarch = 1709294400;
    // On the last day of February the day's sign-in is reset, but the list with its two entries
    // stays. One day later a new month begins, and the list is emptied.
    midnightOn(kFirstOfMarch - kDay);
    EXPECT_EQ(me().signInfo->signed_, 0u);
    EXPECT_EQ(me().signInfo->sign_list.size(), 2u);
    midnightOn(kFirstOfMarch);
    EXPECT_TRUE(me().taskInfo->sign_info->sign_list.empty());
}

TEST_F(account, MidnightReplacesSignInCalendarAndClosesItsScreen) {
    msg::PlayerInfo info = Account("ada");
    info.new_comer_info = {.sign_list = {1}, .open_flag = 1, .sign_flag = 5};
    info.outlets_info = {.daily_info = {{.id = kCrate, .value = 3}}, .forever_info = {{.id = kCrate, .value = 3}}};
    Enter(info);
    // A small screen that sets the global `closed` in OnClose, so that the test can see whether it
    // was closed.
    AddScreen("UINewSign", "local screen = Screen() function screen:OnClose() closed = true end return screen");
    UIManager::Current()->ShowUI("UINewSign");
    client.RunUntilShown("UINewSign(Clone)");

    // This calendar has no sign-in list, so it replaces nothing: the flag stays 1 and the screen
    // stays open. The daily limit still starts again from 0, while the lasting one stays 3.
    me().OnNewDayComeMidNight({.info = msg::NewComerInfo()});
    EXPECT_EQ(me().NewComerSign->open_flag, 1u);
    // rawget reads the global without the metatable of _G, as `closed` isn't set yet.
    EXPECT_EQ(RunScript("return rawget(_G, 'closed')"), "nil");
    EXPECT_EQ((Numbers{me().SaleLimit->daily_info[0].value, me().SaleLimit->forever_info[0].value}), (Numbers{0, 3}));

    // A list with entries replaces the calendar and closes the screen. open_flag falls to the
    // message's 0, but sign_flag keeps the 5 from before.
    me().OnNewDayComeMidNight({.info = msg::NewComerInfo{.sign_list = {1, 0}}});
    EXPECT_EQ(me().NewComerSign->sign_list, (Numbers{1, 0}));
    EXPECT_EQ((Numbers{me().NewComerSign->open_flag, me().NewComerSign->sign_flag}), (Numbers{0, 5}));
    EXPECT_EQ(RunScript("return closed"), "true");
}

TEST_F(account, ShopsAndHintsKnowHisLevelAndWhatHeHasSeen) {
    constexpr int32_t kHeads = 1, kShirts = 2;
    Enter(Account("ada"));
    ServerTime::Instance().set_mTime(1'700'000'000);
    const auto& maker = *ConfigManager::GetConfig<FashionShopConfig>();
    // The mark holds for one category under one value of the flag. Another category, or the same
    // one under the other value, still has its red dot.
    maker.SetReadTagByCategory(kHeads);
    EXPECT_FALSE(maker.HasMakeFashionRedot(false, kHeads));
    EXPECT_TRUE(maker.HasMakeFashionRedot(false, kShirts) && maker.HasMakeFashionRedot(true, kHeads));

    // A hint is due after the third defeat in a row, below level 12. Results of career matches don't count.
    using enum core::LeagueType;
    NewRoleManager& hints = NewRoleManager::Instance();
    std::vector<bool> due;
    // One defeat, then a win that starts the count again, then defeats 1 and 2. The career win
    // leaves the count at 2, so the regular defeat after it is the third, and the hint is due.
    for (const bool win : {false, true, false, false}) due.push_back(hints.CountResult(LT_QUALIFYING, win));
    due.push_back(hints.CountResult(LT_CAREER, true));
    due.push_back(hints.CountResult(LT_REGULAR, false));
    EXPECT_EQ(due, (std::vector{false, false, false, false, false, true}));

    const auto& gold = *ConfigManager::GetConfig<BaseDataBuyConfig>();
    // The same purchase brings more at a higher level: 750 at Ada's level 7 and 1200 at level 12.
    // The table has to look up the level at each call, as nothing reloads it in between.
    EXPECT_EQ(gold.GetBuyGoldDataByTimes(2)->value, 750u);
    me().set_Level(12);
    EXPECT_EQ(gold.GetBuyGoldDataByTimes(2)->value, 1200u);
    EXPECT_FALSE(hints.CountResult(LT_REGULAR, false));
}

TEST_F(account, ClothesRunOutWhileInUse) {
    // Fetched before the account enters and used up to the end of the test: the offer's answers
    // follow the goods that the player has at the time of the call.
    const auto offer = ConfigManager::GetConfig<FashionShopConfig>()->GetConfig(kShirt);
    uint32_t currency = 0;
    EXPECT_EQ(offer->getActuallyCost(0, currency), 400u);

    msg::PlayerInfo info = Account("ada");
    const auto give = [&](const char* uuid, uint32_t id, uint32_t seconds, bool isUsed) {
        msg::GoodsProto& piece = info.extra_info->goods[0].item.emplace_back(Item(uuid, id, GC_FASHION));
        piece.time_left = seconds;
        piece.is_used = isUsed;
    };
    // Three kinds of time: 3 seconds that run, 90000 seconds that rest because the piece isn't in
    // use, and no limit at all.
    give("worn", kShirt, 3, true);
    give("boxed", 5022, 90000, false);
    give("kept", 5023, Goods::kForever, true);
    Enter(info);
    EXPECT_EQ(offer->getActuallyCost(0, currency), 320u);  // the price of a renewal

    // 3 - 2 = 1 second is left. The three seconds after that go past the end: the shirt still
    // belongs to the player but is out of date, and it costs the full 400 again, not the 320 of a
    // renewal.
    client.Run(2);
    EXPECT_EQ(offer->getGood()->getTimeLeft(), 1u);
    client.Run(3);
    EXPECT_TRUE(offer->isMine());
    EXPECT_FALSE(offer->isInDate());
    EXPECT_EQ(offer->getActuallyCost(0, currency), 400u);
    // 90000 = 86400 + 3600 seconds, a day and an hour. Five seconds have passed by now, and the
    // full hour is still there, because clothes that aren't in use don't age.
    EXPECT_EQ(ConfigManager::GetConfig<FashionShopConfig>()->GetConfig(5022)->getTimeLeftStr(), "1 d 1 h left");
    EXPECT_EQ(me().GetGoods(GC_TOTAL, "kept")->getTimeLeft(), Goods::kForever);

    // The offer has no price at place 3. The call logs this and gives 0 instead of reading past
    // the prices.
    client.log().ExpectError("no price at place 3");
    EXPECT_EQ(offer->getActuallyCost(3, currency), 0u);
}

TEST_F(account, LogoutClearsDataForNextAccount) {
    msg::PlayerInfo ada = Account("ada");
    // 16 entries reach up to place 15, so both the sale and the training store exist, and the
    // logout has something to clear.
    ada.extra_info->store_info.resize(16);
    ada.extra_info->level_award_state = {{.id = 5, .value = 1}};
    ada.extra_info->goods[0].item = {Item("a", kCrate, GC_CONSUME)};
    ada.extra_info->roles[1].badge_info.emplace().badge_book.resize(1);
    Enter(ada);
    me().AddChapter(1);
    me().SetFirstPractiseCompleted(3, true);
    me().SetPractisePveCompleted(4, true);
    me().AddNewMail({});
    me().LeagueChatMessage = me().CorpsChatMessage = Hold(msg::ChatBroadcast());
    me().set_GrabZoneHard(3);
    me().LinkEnable = true;
    NewRoleManager::Instance().AddNewRoleData(kBeacon);

    Enter(ada);  // as after a lost connection
    EXPECT_TRUE(me().IsFirstPractiseCompleted(3) && me().IsPractisePveCompleted(4));
    EXPECT_EQ(me().MailList->size(), 1u);

    Listen();
    // Logout drops the listeners, too: the fall of the level is the last change heard. Bob's entry
    // would otherwise report his pass, as Ada's does in the first test.
    me().OnLogout();
    EXPECT_EQ(Heard(), "LEVEL");
    Enter(Account("bob"));
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(me().IsFirstPractiseCompleted(3) || me().IsPractisePveCompleted(4));
    EXPECT_FALSE(me().MailList || me().LeagueChatMessage || me().CorpsChatMessage || me().SaleInfo ||
                 me().TrainSaleInfo);
    EXPECT_TRUE(me().playerLevelAwardInfo.empty() && me().ChapterList.empty() && me().NewGiftTabData().empty());
    EXPECT_TRUE(me().badgeSystemInfo->GetAllBadgeBooks().empty());
    EXPECT_FALSE(me().LinkEnable);
    // Bob has made no choice yet and gets 1. Ada's 3 must not pass over to him.
    EXPECT_EQ(me().GrabZoneHard(), 1);
    EXPECT_FALSE(NewRoleManager::Instance().CheckRoleData(kBeacon));

    // The preferences that the device stores for each account are kept when the program restarts.
    me().set_GrabZoneHard(2);
    client.Restart();
    // The restarted client has to have its tables again before a record is entered.
    ReadTables();
    Enter(ada);
    EXPECT_EQ(me().GrabZoneHard(), 3);
    EXPECT_TRUE(NewRoleManager::Instance().CheckRoleData(kBeacon));
    me().OnLogout();
    Enter(Account("bob"));
    EXPECT_EQ(me().GrabZoneHard(), 2);
}

TEST_F(account, ALogoutLeavesTheClubsLevelInTheServerList) {
    ServerManager& servers = ServerManager::Instance();
    servers.open_id = "ada";
    servers.CurrentChooseArea = std::make_shared<AreaInfo>();
    servers.CurrentChooseArea->AreaID = 3;
    Enter(Account("ada"));
    // Logout sets the level back to 1, and a change of level normally goes into the server list.
    // This one must not: the list keeps the club's 7, and so does the stored state that
    // LoadRoleStates reads after the restart.
    me().OnLogout();
    EXPECT_EQ(me().Level(), 1u);
    EXPECT_EQ(servers.GetRoleState(3), 7u);
    client.Restart();
    ServerManager::Instance().LoadRoleStates("ada");
    EXPECT_EQ(ServerManager::Instance().GetRoleState(3), 7u);
}

TEST_F(account, TakesARecordThatLacksAnyOfItsPieces) {
    using Info = msg::PlayerInfo;
    // Each case pairs the words expected in the log with a function that spoils a good record.
    // Keep the case of role 888 last: the checks after the loop look at the roles that it leaves
    // behind.
    const std::pair<const char*, void (*)(Info&)> cases[] = {
        {"lacks its extra_info", [](Info& info) { info.extra_info.reset(); }},
        {"lacks its tasks", [](Info& info) { info.extra_info->tasks.reset(); }},
        {"has only 6 stores", [](Info& info) { info.extra_info->store_info.resize(6); }},
        {"lacks its week_award", [](Info& info) { info.week_award.reset(); }},
        {"lacks its new_comer_trial_info", [](Info& info) { info.new_comer_trial_info.reset(); }},
        {"lacks its op_activity", [](Info& info) { info.op_activity.reset(); }},
        {"lacks its corps_info", [](Info& info) { info.corps_info.reset(); }},
        {"lacks its qualifying_newer", [](Info& info) { info.qualifying_newer.reset(); }},
        {"lacks its vip", [](Info& info) { info.vip.reset(); }},
        {"lacks its exchange_store_record", [](Info& info) { info.exchange_store_record.reset(); }},
        {"good_id : 777", [](Info& info) { info.extra_info->goods[0].item = {Item("a", 777, GC_FASHION)}; }},
        {"item a twice", [](Info& info) { info.extra_info->goods[0].item.assign(2, Item("a", kCrate, GC_CONSUME)); }},
        {"the role 888", [](Info& info) { info.extra_info->roles[1].id = 888; }},
    };
    for (const auto& [words, spoil] : cases) {
        // Without this, Count could also find lines of earlier cases.
        client.log().Clear();
        Info info = Account("ada");
        spoil(info);
        Enter(info);
        // Exactly one line: the gap has to be reported, but not again by other code that meets it.
        EXPECT_EQ(client.log().Count(words), 1u) << words;
        EXPECT_EQ(me().Gold(), 500u);
        // The usual calls on an incomplete record, up to the logout. They have to cope with the
        // absent piece, and the gold above shows that the rest of the record was taken.
        me().OnNewDayCome();
        me().OnNewDayComeMidNight({});
        me().SwitchCaptain(kNeedle);
        EXPECT_EQ(me().badgeSystemInfo->GetSpecificAttrNum(3), 0u);
        client.Run(1);
        me().OnLogout();
    }

    // The roles can still be read after the logout. The last case turned Juniper's id into 888,
    // for which GetRole gives a role with an empty name, while GetRoleIDList leaves it out.
    EXPECT_EQ(me().GetRole(888)->m_name(), "");
    EXPECT_EQ(me().GetRoleIDList(), (Numbers{kNeedle, kBeacon}));
    // The tables don't know this item, but it is held all the same. The second delivery doesn't
    // add to a stack, as it does with crates, and the count stays 1.
    Receive(Item("b", 777, GC_CONSUME));
    Receive(Item("b", 777, GC_CONSUME));
    EXPECT_EQ(me().GetGoodsCount(777), 1u);
    client.log().ExpectError("Error goods category");
    Receive(Item("c", kCrate, msg::GoodsCategory(13)));
}

TEST_F(account, RecordWithoutTheAccountsIdLeavesItUnchanged) {
    msg::PlayerInfo info = Account("ada");
    Enter(info);
    // Entering a record with an empty id must not replace Ada by an account without a name.
    info.acc_id_str.clear();
    Enter(info);
    EXPECT_EQ(me().AccountID(), "ada");
}

TEST_F(account, FriendListNotifiesInNextFrameAndDropsOldRequests) {
    using enum msg::FriendOperationType;
    FriendData& friends = FriendData::Instance();
    friends.Init();
    // With room for two, the requests a, b, a, c leave a and c: the second a moves behind b
    // instead of being added, so b is the oldest when c arrives, and is dropped.
    friends.maxFriendsApply = 2;
    RunScript("told = '' function Tell(list) told = told .. list .. ' ' end");
    const Subscription screen =
        friends.RegisterOnListChanged(FriendData::FriendListChangedDelegate(LuaValue::Global("Tell").function()));
    for (const char* id : {"a", "b", "a", "c"}) {
        msg::FriendOperationResp application;
        application.type = FOT_APPLY;
        application.op_friend.emplace().acc_id = id;
        friends.OnFriendOperationResp(application);
    }
    // The notices wait for the next frame. Then each of the four requests has given one, even the
    // repeated one, with 11 as the number of the list.
    EXPECT_EQ(RunScript("return told"), "");
    client.Run(0.1);
    EXPECT_EQ(RunScript("return told"), "11 11 11 11 ");
    ASSERT_EQ(friends.apply_list.size(), 2u);
    EXPECT_EQ(friends.apply_list[0].acc_id + friends.apply_list[1].acc_id, "ac");
}

TEST_F(account, EachAnswerAboutFriendsChangesItsLists) {
    using enum msg::FriendOperationType;
    FriendData& friends = FriendData::Instance();
    friends.Init();
    // Joins the ids in the order of the list's entries, so the comparisons below check the order,
    // too.
    const auto namesIn = [&](FriendData::Type list) {
        std::string names;
        for (const auto& [place, each] : friends.GetList(list).entries()) names += each["acc_id"].ToString();
        return names;
    };
    // Each letter is a player. `lists` is the expected result: the applicants, the blocked players, and the senders of
    // gifts.
    const struct {
        // The answers build on each other, so a new one belongs where its starting lists fit.
        // Blocking b also removes his request. A further gift from g becomes a second entry, and
        // collecting from g and h removes one entry for each, which leaves one g of ghg.
        FriendData::Type type;
        std::string players, lists;
    } answers[] = {
        {FOT_QUERY_APPLY, "abc", "abc//"}, {FOT_QUERY_BLACK, "x", "abc/x/"}, {FOT_QUERY_GIFT, "gh", "abc/x/gh"},
        {FOT_BLACK, "b", "ac/xb/gh"},      {FOT_DEL_BLACK, "x", "ac/b/gh"},  {FOT_AGREE_APPLY, "a", "c/b/gh"},
        {FOT_IGNORE_APPLY, "c", "/b/gh"},  {FOT_PRESEND, "g", "/b/ghg"},     {FOT_GETAWARDS, "gh", "/b/g"},
    };
    for (const auto& [type, players, lists] : answers) {
        msg::FriendOperationResp answer{.type = type};
        for (const char id : players) answer.friend_.push_back({.acc_id = {id}});
        // Some answers are about the whole list in friend_, others about op_friend. Both are
        // filled, so one loop serves all types.
        answer.op_friend = answer.friend_[0];
        friends.OnFriendOperationResp(answer);
        EXPECT_EQ(Format("{0}/{1}/{2}", namesIn(FOT_QUERY_APPLY), namesIn(FOT_QUERY_BLACK), namesIn(FOT_QUERY_GIFT)),
                  lists);
    }

    // `online` counts first, with 0 ahead of 5, so a is last in spite of the highest `shinwakan`.
    // Among the others, the higher `shinwakan` puts d first, and b comes before c although c
    // stands first in this list.
    friends.friend_list = {{.acc_id = "a", .online = 5, .shinwakan = 9},
                           {.acc_id = "c"},
                           {.acc_id = "b"},
                           {.acc_id = "d", .shinwakan = 1}};
    EXPECT_EQ(namesIn(FOT_QUERY), "dbca");
    EXPECT_EQ(friends.GetListCount(FOT_QUERY), 4);
    EXPECT_TRUE(friends.IsFriend("a") && !friends.IsFriend("x"));
}

TEST_F(account, MessageAboutABlockedPlayerMasksHisName) {
    for (const auto type : {msg::FriendOperationType::FOT_BLACK, msg::FriendOperationType::FOT_DEL_BLACK}) {
        msg::FriendOperationResp answer{.type = type};
        // Five letters of the name are replaced with five stars and the sixth stays, so the mask
        // is as long as what it covers.
        answer.op_friend = msg::FriendInfo{.acc_id = "7", .name = "Bitchy Ann"};
        client.Tell();
        FriendData::Instance().OnFriendOperationResp(answer);
        // Gives the message a frame to appear before the test looks for it.
        client.Frame();
        EXPECT_NE(client.Tell().find("*****y Ann"), std::string::npos) << EnumText(type);
    }
}

TEST_F(account, ReportsSeenRedDotsAndRequestsLastSeasonOnce) {
    GoOnline();
    TestServers& servers = client.servers();
    me().AddRedDot(0b001);
    me().DisRedDot(0b010);
    me().DisRedDot(0b101);
    client.RunUntilDelivered();
    std::vector<msg::RedHotPos> seen;
    // The comparison covers order and number: the three calls lead to two messages, each of which
    // names one position.
    for (const auto& body : servers.Heard(RedHotDisappearID)) seen.push_back(Decode<msg::RedHotDisappear>(body).pos);
    EXPECT_EQ(seen, (std::vector{msg::RedHotPos::RHP_BADGE, msg::RedHotPos::RHP_FASHION_CLOTHES}));
    EXPECT_FALSE(me().GetRedDot(0b101));

    // No statistics are requested as long as the record doesn't ask for last season. The changed
    // record reaches the client with the next login, hence the restart.
    EXPECT_TRUE(servers.Heard(QualifyingNewerSeasonStatsReqID).empty());
    servers.Change([](standin::Account& his) {
        his.info.qualifying_newer->show_last_season = 1;
        his.info.qualifying_newer->show_win_times = 17;
    });
    client.Restart();
    LogIn(client);
    client.log().ExpectError("handler = null with MessageID: QualifyingNewerSeasonStatsRespID");
    // The client has already had the answer to its one request, so nothing handles this further,
    // empty one. It must not overwrite the 17 wins.
    servers.Push(QualifyingNewerSeasonStatsRespID, msg::QualifyingNewerSeasonStatsResp());
    client.RunUntilDelivered();
    EXPECT_EQ(servers.Heard(QualifyingNewerSeasonStatsReqID).size(), 1u);
    ASSERT_TRUE(me().NewSeasonStatsInfo);
    EXPECT_EQ(me().NewSeasonStatsInfo->win_times, 17u);

    me().QualifyingNewerInfo->season = 0;  // other platforms may count seasons from 0
    // This call has to lead to a second request. If season 0 were taken for a missing season, the
    // number would stay at 1.
    me().InitPassQualifyingNewerSeason();
    client.RunUntilDelivered();
    EXPECT_EQ(servers.Heard(QualifyingNewerSeasonStatsReqID).size(), 2u);
}

TEST_F(account, DownloadsOnlyPicturesOfPopupsToShow) {
    constexpr uint16_t kPictures = 8099;
    GoOnline();
    TestServers& servers = client.servers();
    // Serves the same body for each path, so the pictures differ by name only.
    servers.network().Serve(kPictures, [](const auto&) { return WebPage{.body = "a picture"}; });
    const auto offer = [&](uint32_t first, uint32_t second) {
        msg::LoginPushPopConfigResp answer;
        for (const uint32_t id : {first, second}) {
            answer.config.push_back({.id = id, .picture = Format("http://127.0.0.1:{0}/{1}.png", kPictures, id)});
        }
        servers.Push(LoginPushPopConfigRespID, answer);
        client.RunUntilDelivered();
    };
    EXPECT_EQ(servers.Heard(LoginPushPopConfigReqID).size(), 1u);
    // Names the popup to show before the list with the pictures arrives. The client has to
    // remember the 2 and then load that one of the two pictures offered.
    servers.Push(NotifyLoginPushPopID, msg::NotifyLoginPushPop{.ui_id = {2}});
    offer(1, 2);
    // The client sent only one request, so nothing handles the second response.
    client.log().ExpectError("handler = null with MessageID: LoginPushPopConfigRespID");
    offer(3, 4);

    const auto& popUps = *ConfigManager::GetConfig<LoginPushPopConfig>();
    const auto isKept = [&](uint32_t id) {
        return std::filesystem::exists(CDNPushPopFileManager::Instance().CDNFile(popUps.GetDataById(id)->picture));
    };
    EXPECT_TRUE(isKept(2) && !isKept(1));
    // The new choice needs no second list: the client loads picture 1 from the list that it has,
    // and drops the file of picture 2.
    servers.Push(NotifyLoginPushPopID, msg::NotifyLoginPushPop{.ui_id = {1}});
    client.RunUntilDelivered();
    EXPECT_TRUE(isKept(1) && !isKept(2));
    client.log().ExpectError("Had No Config : 3");
    bool gotNone = false;
    // Popup 3 was in the answer that nothing handled, so it is unknown. The callback still runs,
    // before LoadTexture returns, and gets no texture, so a caller doesn't wait in vain.
    popUps.LoadTexture(3, [&](const auto& texture) { gotNone = !texture; });
    EXPECT_TRUE(gotNone);
}

TEST_F(account, ScriptsCanReadAccountAndListenToChanges) {
    msg::PlayerInfo info = Account("ada");
    info.extra_info->goods[0].item = {Item("a", kCrate, GC_CONSUME, 2)};
    // 4 matches with 10 points in all give the average of 2.5 that the script checks.
    info.week_match_info.emplace().race_times = 4;
    info.week_match_info->add_up_score = 10;
    Enter(info);
    me().AddChapter(1);

    LuaScriptMgr& scripts = QXChunkDefine::scripts();
    // Later chunks use `me` and `section`, so these are globals: a local ends with its chunk. The
    // counter reaches 2, with one call for the gold and one for the first midnight; the second
    // midnight comes after the removal.
    scripts.DoString(R"(
        me, heard = MainPlayer.Instance, 0
        local function count() heard = heard + 1 end
        assert(me.Gold == 500 and me.MailList == nil and me.LWeekmatchInfo.avg_score == 2.5)
        assert(me._shareActivityStatus == me.ShareActivityStatus)
        assert(me.Captain.m_name == "Juniper" and me.RoleList[2].m_roleInfo.level == 2)
        section = me:GetSection(1, 101)
        assert(section.is_complete == false and #me.badgeSystemInfo:GetAllBadgeBooks() == 0)
        local crate = me:GetConsumeByID(4021)
        assert(crate:GetNum() == 2 and me.NewGiftTabData.a:GetName() == "Dock crate")

        me:AddDataChangedDelegate(count, "hall")
        me.Gold = 600
        me:AddOnMidNightCome(count)
        me:OnNewDayComeMidNight({})
        me:RemoveOnMidNightCome(count)
        me:OnNewDayComeMidNight({})
        assert(heard == 2)

        local ask = LuaConfigMgr.GetConfigDataLuaTable
        assert(ask("GoodsConfig", "GetgoodsAttrConfig", {good_id = 2}).name == "Gold")
        assert(ask("CareerConfig", "GetSectionData", {sectionID = 101}).game_mode_id == 101)
        assert(ask("AwardPackDataConfig", "GetAwardPackDatasByID", {award_id = 1})[1].award_value == 100)
        assert(ask("QualifyingNewerConfig", "GetGrade", {score = 45}).sub_section == 2)
    )");
    EXPECT_EQ(me().Gold(), 600u);

    // After the logout, a script can still read what it holds of the account, but doesn't change the next one.
    scripts.DoString(R"(
        me:InitMailInfo({{id = 7, title = "For Ada"}})
        captain, record, crate, mail = me.Captain, me:GetRoleInfo(me.CaptainID), me:GetConsumeByID(4021), me:GetMailByID(7)
        record.level, mail.state = 8, 1
        assert(captain.m_roleInfo.level == 8 and me.MailList[1].state == 1)
    )");
    me().OnLogout();
    Enter(Account("bob"));
    // What the script holds stays usable but belongs to Ada's data: level 33 reaches her captain
    // and not Bob's, and the mail with the same id 7 in Bob's list keeps state 0.
    scripts.DoString(R"(
        me:InitMailInfo({{id = 7, title = "For Bob"}})
        record.level, mail.state = 33, 2
        assert(section.id == 101 and captain.m_name == "Juniper" and crate:GetName() == "Dock crate")
        assert(captain.m_roleInfo.level == 33 and mail.title == "For Ada" and mail.state == 2)
        assert(me.Captain.m_roleInfo.level ~= 33 and me.MailList[1].state == 0)
    )");
}

TEST_F(account, HasACareerThroughAllSevenModesThatGrowsHarder) {
    const auto& career = *ConfigManager::GetConfig<CareerConfig>();
    std::set<core::MatchType> modes;
    MatchLevel hardest{};
    size_t walked = 0;
    for (uint32_t chapter = 1; chapter != 0; chapter = career.GetChapterData(chapter)->next_chapter_id) {
        for (uint32_t id = career.GetChapterData(chapter)->first_section_id; id != 0;) {
            // Also ends the walk if the sections form a ring, as a walk without repetition can't
            // be longer than the table. The comparison of both numbers at the end shows whether a
            // section can't be reached.
            ASSERT_LT(walked++, career.sectionConfig.size());
            const cfg::SectionConfig& section = *career.GetSectionData(id);
            const GameMode& mode = *ConfigManager::GetConfig<GameModeConfig>()->GetGameMode(section.game_mode_id);
            modes.insert(mode.matchType);
            // exchange returns the level of the section before and stores the present one, so each
            // section is compared with its predecessor, even across chapters.
            EXPECT_GE(mode.level, std::exchange(hardest, mode.level)) << id;
            // The table holds this id as text. A result of 0 ends the chapter.
            id = ParseOr<uint32_t>(section.next_section_id);
        }
    }
    EXPECT_EQ(walked, career.sectionConfig.size());
    EXPECT_EQ(modes.size(), 7u);
}

}  // namespace
}  // namespace hc
