// The account in a running client, with the game's own tables, fed with the platform's records.
#include <gtest/gtest.h>

#include <set>

#include "base/ParseNumber.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/Chapter.h"
#include "client/account/FashionShopConfig.h"
#include "client/account/FriendData.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/NewRoleManager.h"
#include "client/account/Role.h"
#include "client/common/ServerTime.h"
#include "client/halltables/CareerConfig.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Mail.h"
#include "schema/msg/Newcomer.h"
#include "tests/account/SampleAccount.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace sample;
using enum msg::GoodsCategory;
using Numbers = std::vector<uint32_t>;

class account : public testing::Test {
protected:
    account() { ReadTables(); }

    void ReadTables() {
        client.Run(1);
        ConfigManager& tables = ConfigManager::Instance();
        for (const auto group : {EnumConfigGroup::Common, EnumConfigGroup::Hall}) {
            if (!tables.IsGroupParsed(group)) tables.ParseGroupSync(group);
        }
    }
    static MainPlayer& me() { return MainPlayer::Instance(); }
    static void Enter(const msg::PlayerInfo& info) {
        me().SetPreBaseInfo(info);
        me().SetBaseInfo(info);
    }
    static void Receive(const msg::GoodsProto& item) { me().AddGoods(std::make_shared<Goods>(item)); }

    void Listen() {
        me().AddDataChangedDelegate([this](auto what) { m_heard += Format(m_heard.empty() ? "{0}" : " {0}", what); },
                                    "hall");
    }
    std::string Heard() { return std::exchange(m_heard, {}); }

    std::string m_heard;
    TestClient client{{.firstScene = "Startup"}};  // where nobody logs in
};

TEST_F(account, IsFilledAndThenTellsOfEachChange) {
    Listen();
    Listen();  // replaces the first
    Enter(Account("ada"));
    EXPECT_EQ(Heard(), "PASSCARD PASSEXP PASSLV SUPERPASS");
    EXPECT_EQ(me().Name(), "Club of ada");
    EXPECT_EQ(me().GetGoodsCount(2), 500u);
    EXPECT_EQ(me().GetRoleIDList(), (Numbers{kJuniper, kNeedle, kBeacon}));  // the master, then by level
    EXPECT_EQ(me().Captain()->m_name(), "Juniper");

    me().set_Gold(500);
    me().set_Level(8);
    me().set_VipInfo(nullptr);
    me().set_LoginPrivilege(me().LoginPrivilege());
    me().SwitchCaptain(kNeedle);
    EXPECT_EQ(Heard(), "GOLD LEVEL CAPTAIN");
    EXPECT_EQ(me().prev_level, 7u);
}

TEST_F(account, GoodsComeStackAndGo) {
    Enter(Account("ada"));
    Listen();
    Receive(Item("a", kCrate, GC_CONSUME, 60));
    Receive(Item("a", kCrate, GC_CONSUME, 60));
    EXPECT_EQ(Heard(), "GOODS");
    EXPECT_EQ(me().GetGoodsCount(kCrate), 99u);  // a full stack
    EXPECT_EQ(me().GetConsumeByID(kCrate)->GetName(), "Dock crate");

    Receive(Item("b", kNotes, GC_CONSUME, 3));
    Receive(Item("c", kShirt, GC_FASHION));
    Receive(Item("c", kShirt, GC_FASHION));
    EXPECT_EQ(Heard(), "GOODS GOODS");
    EXPECT_EQ(me().GetGoodsCount(kShirt), 1u);
    EXPECT_TRUE(me().NewGiftTabData().Contains("a"));
    EXPECT_TRUE(me().NewGoodsTabData().Contains("b"));
    EXPECT_EQ(me().NewGoodsTabData().size(), 1u);

    me().DelGoods(GC_TOTAL, me().GetConsumeByID(kCrate)->GetUUID());
    me().DelGoods(GC_CONSUME, "never held");
    me().DelGoods(GC_TOTAL, "never held");
    EXPECT_EQ(Heard(), "GOODS GOODS");
    EXPECT_EQ(me().GetGoodsCount(kCrate), 0u);
    EXPECT_EQ(me().NewGiftCount(), 0u);
}

TEST_F(account, ARoleGrowsAndWearsBadges) {
    constexpr uint32_t kThrees = 3;
    Enter(Account("ada"));
    const Role& juniper = *me().GetRole(kJuniper);
    Receive(Item("hawk", kHawkBadge, GC_BADGE, 3));

    msg::RoleInfo grown = RoleOf(kJuniper, 10);
    grown.ext_attrs = {{.id = kThrees, .value = 352}};
    grown.remain_attrs_points = 2;
    msg::BadgeBook& book = grown.badge_info.emplace().badge_book.emplace_back();
    book.id = 1;
    book.slot_list = {{.id = 1, .status = msg::BadgeSlotStatus::UNLOCK},
                      {.id = 4, .status = msg::BadgeSlotStatus::LOCKED}};
    me().SetRoleInfo(grown);
    EXPECT_EQ(juniper.GetAttrAddNum(kThrees), 12u);
    EXPECT_EQ(juniper.m_RestAttributePoint, 2u);
    EXPECT_EQ(me().GetRoleInfo(kJuniper)->acc_id, "ada");

    BadgeSystemInfo& badges = *me().badgeSystemInfo;
    EXPECT_TRUE(badges.RefreshBadgeRedDot());
    badges.SetBadgeBookSlot(1, 1, kHawkBadge, 2, msg::BadgeSlotStatus::UNLOCK);
    EXPECT_FALSE(badges.RefreshBadgeRedDot());
    EXPECT_EQ(badges.GetSpecificAttrNum(kThrees), 8u);
    EXPECT_EQ(badges.GetBadgeLeftNumExceptAllUsed(kHawkBadge), 2);
    // The book is the role's own, not a copy.
    EXPECT_EQ(me().GetRoleInfo(kJuniper)->badge_info->badge_book[0].slot_list[0].badge_id, kHawkBadge);
}

TEST_F(account, ANewDayOpensWhatIsDaily) {
    msg::PlayerInfo info = Account("ada");
    msg::TaskInfo& tasks = *info.extra_info->tasks;
    for (const auto type : {msg::TaskType::DAILY, msg::TaskType::MAIN}) {
        msg::TaskData& task = tasks.task_list.emplace_back();
        task.id = task.type = uint32_t(type);
        task.state = 3;
    }
    tasks.sign_info.emplace().sign_list = {1, 1};
    Enter(info);
    me().AddChapter(1);
    me().GetSection(1, 101)->challenge_times = 3;
    me().SetPractiseCompleted(5, true);
    me().signInfo->signed_ = 1;

    me().OnNewDayCome();
    EXPECT_FALSE(me().IsTaskCompleted(uint32_t(msg::TaskType::DAILY)));
    EXPECT_TRUE(me().IsTaskCompleted(uint32_t(msg::TaskType::MAIN)));
    EXPECT_EQ(me().GetSection(1, 101)->challenge_times, 0u);
    EXPECT_FALSE(me().IsPractiseCompleted(5));

    const auto midnightOn = [&](int64_t localNoon) {
        ServerTime::Instance().set_mTime(localNoon - Clock::ZoneOffset(localNoon));
        me().OnNewDayComeMidNight({});
    };
    constexpr int64_t kFirstOfMarch = 1709294400, kDay = 86400;
    midnightOn(kFirstOfMarch - kDay);
    EXPECT_EQ(me().signInfo->signed_, 0u);
    EXPECT_EQ(me().signInfo->sign_list.size(), 2u);
    midnightOn(kFirstOfMarch);
    EXPECT_TRUE(me().taskInfo->sign_info->sign_list.empty());
}

TEST_F(account, ClothesRunOutWhileInUse) {
    const auto offer = ConfigManager::GetConfig<FashionShopConfig>()->GetConfig(kShirt);
    uint32_t currency = 0;
    EXPECT_EQ(offer->getActuallyCost(0, currency), 400u);

    msg::PlayerInfo info = Account("ada");
    const auto give = [&](const char* uuid, uint32_t id, uint32_t seconds, bool isUsed) {
        msg::GoodsProto& piece = info.extra_info->goods[0].item.emplace_back(Item(uuid, id, GC_FASHION));
        piece.time_left = seconds;
        piece.is_used = isUsed;
    };
    give("worn", kShirt, 3, true);
    give("boxed", 5022, 90000, false);
    give("kept", 5023, Goods::kForever, true);
    Enter(info);
    EXPECT_EQ(offer->getActuallyCost(0, currency), 320u);  // a renewal

    client.Run(2);
    EXPECT_EQ(offer->getGood()->getTimeLeft(), 1u);
    client.Run(3);
    EXPECT_TRUE(offer->isMine());
    EXPECT_FALSE(offer->isInDate());
    EXPECT_EQ(offer->getActuallyCost(0, currency), 400u);
    EXPECT_EQ(ConfigManager::GetConfig<FashionShopConfig>()->GetConfig(5022)->getTimeLeftStr(), "1 d 1 h left");
    EXPECT_EQ(me().GetGoods(GC_TOTAL, "kept")->getTimeLeft(), Goods::kForever);

    client.log().ExpectError("no price at place 3");
    EXPECT_EQ(offer->getActuallyCost(3, currency), 0u);
}

TEST_F(account, LeavesNothingToTheNextOne) {
    msg::PlayerInfo ada = Account("ada");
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
    NewRoleManager::Instance().AddNewRoleData(kBeacon);

    Enter(ada);  // as after a lost line
    EXPECT_TRUE(me().IsFirstPractiseCompleted(3) && me().IsPractisePveCompleted(4));
    EXPECT_EQ(me().MailList->size(), 1u);

    Listen();
    me().OnLogout();
    EXPECT_EQ(Heard(), "LEVEL");
    Enter(Account("bob"));
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(me().IsFirstPractiseCompleted(3) || me().IsPractisePveCompleted(4));
    EXPECT_FALSE(me().MailList || me().LeagueChatMessage || me().CorpsChatMessage || me().SaleInfo ||
                 me().TrainSaleInfo);
    EXPECT_TRUE(me().playerLevelAwardInfo.empty() && me().ChapterList.empty() && me().NewGiftTabData().empty());
    EXPECT_TRUE(me().badgeSystemInfo->GetAllBadgeBooks().empty());
    EXPECT_EQ(me().GrabZoneHard(), 1);
    EXPECT_FALSE(NewRoleManager::Instance().CheckRoleData(kBeacon));

    // What the device remembers for each of them outlives the game.
    me().set_GrabZoneHard(2);
    client.Restart();
    ReadTables();
    Enter(ada);
    EXPECT_EQ(me().GrabZoneHard(), 3);
    EXPECT_TRUE(NewRoleManager::Instance().CheckRoleData(kBeacon));
    me().OnLogout();
    Enter(Account("bob"));
    EXPECT_EQ(me().GrabZoneHard(), 2);
}

TEST_F(account, TakesARecordThatLacksAnyOfItsPieces) {
    using Info = msg::PlayerInfo;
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
        client.log().Clear();
        Info info = Account("ada");
        spoil(info);
        Enter(info);
        EXPECT_EQ(client.log().Count(words), 1u) << words;
        EXPECT_EQ(me().Gold(), 500u);
        me().OnNewDayCome();
        me().OnNewDayComeMidNight({});
        me().SwitchCaptain(kNeedle);
        EXPECT_EQ(me().badgeSystemInfo->GetSpecificAttrNum(3), 0u);
        client.Run(1);
        me().OnLogout();
    }

    EXPECT_EQ(me().GetRole(888)->m_name(), "");
    EXPECT_EQ(me().GetRoleIDList(), (Numbers{kNeedle, kBeacon}));
    Receive(Item("b", 777, GC_CONSUME));
    Receive(Item("b", 777, GC_CONSUME));
    EXPECT_EQ(me().GetGoodsCount(777), 1u);
    client.log().ExpectError("Error goods category");
    Receive(Item("c", kCrate, msg::GoodsCategory(13)));
}

TEST_F(account, FriendsAreToldOfAFrameLaterAndOldApplicationsMakeRoom) {
    using enum msg::FriendOperationType;
    FriendData& friends = FriendData::Instance();
    friends.Init();
    friends.maxFriendsApply = 2;
    std::vector<FriendData::Type> told;
    const Subscription screen = friends.RegisterOnListChanged([&](auto list) { told.push_back(list); });
    for (const char* id : {"a", "b", "a", "c"}) {
        msg::FriendOperationResp application;
        application.type = FOT_APPLY;
        application.op_friend.emplace().acc_id = id;
        friends.OnFriendOperationResp(application);
    }
    EXPECT_TRUE(told.empty());
    client.Run(0.1);
    EXPECT_EQ(told, std::vector(4, FOT_QUERY_APPLY));
    ASSERT_EQ(friends.apply_list.size(), 2u);
    EXPECT_EQ(friends.apply_list[0].acc_id + friends.apply_list[1].acc_id, "ac");
}

TEST_F(account, IsReadAndHeardByScripts) {
    msg::PlayerInfo info = Account("ada");
    info.extra_info->goods[0].item = {Item("a", kCrate, GC_CONSUME, 2)};
    info.week_match_info.emplace().race_times = 4;
    info.week_match_info->add_up_score = 10;
    Enter(info);
    me().AddChapter(1);

    LuaScriptMgr& scripts = QXChunkDefine::scripts();
    scripts.DoString(R"(
        me, heard = MainPlayer.Instance, 0
        local function count() heard = heard + 1 end
        assert(me.Gold == 500 and me.MailList == nil and me.LWeekmatchInfo.avg_score == 2.5)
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

    // What a script holds of the account goes with it.
    me().OnLogout();
    Enter(Account("bob"));
    EXPECT_THROW(scripts.DoString("return section.id"), ScriptError);
}

TEST_F(account, HasACareerThroughAllSevenModesThatGrowsHarder) {
    const auto& career = *ConfigManager::GetConfig<CareerConfig>();
    std::set<core::MatchType> modes;
    MatchLevel hardest{};
    size_t walked = 0;
    for (uint32_t chapter = 1; chapter != 0; chapter = career.GetChapterData(chapter)->next_chapter_id) {
        for (uint32_t id = career.GetChapterData(chapter)->first_section_id; id != 0;) {
            ASSERT_LT(walked++, career.sectionConfig.size());
            const cfg::SectionConfig& section = *career.GetSectionData(id);
            const GameMode& mode = *ConfigManager::GetConfig<GameModeConfig>()->GetGameMode(section.game_mode_id);
            modes.insert(mode.matchType);
            EXPECT_GE(mode.level, std::exchange(hardest, mode.level)) << id;
            id = ParseOr<uint32_t>(section.next_section_id);
        }
    }
    EXPECT_EQ(walked, career.sectionConfig.size());
    EXPECT_EQ(modes.size(), 7u);
}

}  // namespace
}  // namespace hc
