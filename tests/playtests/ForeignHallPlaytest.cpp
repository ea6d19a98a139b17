// A server may send a hall that the client has never seen. This test uses such a hall, from the folder foreignhall/.
// The hall's scripts use none of ours, only what client/script/README.md promises to all scripts. They report each
// step.
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

#include "client/common/Texts.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Friends.h"
#include "schema/msg/Mail.h"
#include "schema/msg/Rankings.h"
#include "schema/msg/Rooms.h"
#include "schema/msg/Stores.h"
#include "schema/msg/Tasks.h"
#include "standin/accounts/Account.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/PackageCopy.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

namespace fs = std::filesystem;
using enum msg::MsgID;

// Templates of the foreign hall: the boxes that the client itself opens, and a cell for lists.
constexpr std::pair<const char*, const char*> kBoxes[] = {
    {"PopupMessage", R"(<object name="PopupMessage" template="Kit/Dialog">
        <LuaComponent scriptFile="Popup/PopupMessage"/><object name="Window/Close" active="false"/></object>)"},
    {"TipWithTween", R"(<object name="TipWithTween" layer="GUI"><Panel/><TipWithTween/>
        <LuaComponent scriptFile="Popup/PopupMessage"/></object>)"},
    {"UIPause", R"(<object name="UIPause" template="Kit/Popup"><LuaComponent scriptFile="Popup/UIPause"/></object>)"},
    {"ForeignCell", R"(<object name="ForeignCell" layer="GUI"><Sprite height="100"/>
        <object name="Words"><Label/><MultiLabel/></object></object>)"},
};

// Format puts the object's name in {0} and the component that loads the cells in {1}. With
// "Growing" and "ScrollViewIncLoad" it gives a list named Growing that carries that component. The
// clipped area is 600 high and a cell 100, so six cells fit.
constexpr const char* kList = R"(
    <object name="{0}"><Panel isClipping="true" clipRegion="0 0 600 600"/><ScrollView movement="Vertical"/><{1}/>
        <object name="Grid"><Grid arrangement="Vertical" cellWidth="600" cellHeight="100"/></object></object>)";

// Returns the objects that a screen's script expects in its layout.
std::string PartsOf(std::string_view screen) {
    // The names compared here are the file names of the scripts, without extension. A renamed
    // script would lose its parts unless its branch is renamed too.
    if (screen == "UIRoles") return R"(<object name="Preview"><ModelShowItem/></object>)";
    if (screen == "UIGuide") return R"(<object name="Tip" template="Prefab/GUI/GuideTip"><GuideTip/></object>)";
    if (screen == "UISquad") {
        return R"(<object name="Title"><Label/><MultiLabel/></object><object name="Radar"><MeshRenderer/><RadarItem/></object>
                  <object name="Icon"><Sprite/><UIDragDropItemEvent/></object>
                  <object name="Number"><Label/><TweenNumber/></object>
                  <object name="Flight"><AnimationResp/><BezierAnimator/></object>)";
    }
    if (screen == "UIWidgets") {
        // Both lists have the same structure and differ only in the component that fills them, so
        // the script can exercise the two ways of loading side by side.
        return Format(kList, "Growing", "ScrollViewIncLoad") + Format(kList, "Spread", "ScrollViewAsyncLoadItem") +
               R"(<object name="Outside"><UICloseOnClick/></object><object name="Video"><VideoPlayer/><MediaPlayer/><object name="PlayBtn"/></object>
                  <object name="Holder"><SceneObjectPlaceholder/><WidgetPlaceholder/></object>
                  <object name="Strip"><DBG_0/><DBG_1/></object>)";
    }
    if (screen == "UIParts") {
        return R"(<object name="Tip" template="Prefab/GUI/GuideTip"><GuideTip/></object><object name="Words"><Label/></object>
                  <object name="Later" active="false"><SceneObjectPlaceholder/></object>
                  <object name="Thing"><MeshRenderer mesh="Shape/Cube" material="Court/planks"/><ShowProp/></object>)";
    }
    // A script that needs nothing special gets a layout with just its panel and its Lua component.
    return {};
}

// A copy of the game's package with the foreign hall's scripts and layouts.
class ForeignPackage {
public:
    // The scripts must be copied before the loop, which makes one layout for each file it finds in
    // the foreign UI folder. An object of this class must exist before the client that is to read
    // the package.
    ForeignPackage() {
        const fs::path hall = fs::path(PROJECT_FOLDER) / "tests/playtests/foreignhall";
        // The game's own scripts must go first. Copying throws when a file already exists, and
        // scripts left over could hide that the foreign hall depends on them.
        m_package.Remove("lua/Custom");
        fs::copy(hall / "Custom", m_package.folder() / "lua/Custom", fs::copy_options::recursive);
        for (const auto& [name, layout] : kBoxes) AddLayout(name, layout);
        for (const fs::directory_entry& script : fs::directory_iterator(hall / "Custom/UI")) {
            // One name serves for everything: a script with the stem UIRoles gets the layout
            // Prefab/GUI/UIRoles, whose object is called UIRoles, runs UI/UIRoles and contains the
            // part Preview.
            const std::string name = script.path().stem();
            AddLayout(
                name,
                Format(R"(<object name="{0}" layer="GUI"><Panel/><LuaComponent scriptFile="UI/{0}"/>{1}</object>)",
                       name, PartsOf(name)));
        }
        // Packs only after all scripts and layouts are written, so that the pack includes them.
        m_package.Pack();
        // The variable holds for the whole process and replaces a value set before.
        setenv("HC_DATA", m_package.folder().c_str(), 1);
    }
    // Later tests in the same process must not look for their data in a folder that is about to
    // vanish.
    ~ForeignPackage() { unsetenv("HC_DATA"); }

private:
    void AddLayout(std::string_view name, const std::string& layout) const {
        m_package.Write(Format("art/Prefab/GUI/{0}.xml", name), layout);
    }

    // Must be declared before the package, which is built inside it. Members are destroyed in
    // reverse order, so the folder also outlives the package.
    TemporaryFolder m_folder;
    PackageCopy m_package{m_folder / "data"};
};

// Gives the account a little of what a hall shows and the stand-ins don't have, such as tasks, activities and
// equipment.
void Furnish(standin::Account& his) {
    using enum msg::StoreType;
    // A reference into the account, so the assignments below change the account itself. Lists that
    // are assigned lose what they held before.
    msg::ExtraInfo& extra = his.extra();
    extra.tasks->task_list = {{.id = 1, .type = uint32_t(msg::TaskType::MAIN), .state = 1}};
    extra.bull_fight = msg::BullFight{.complete = {0, 0, 0}};
    // The store types count from 1 and the list from 0, hence the subtraction here and in the next
    // line.
    extra.store_info[size_t(ST_EXP) - 1].goods_list = {{.id = 4022}};
    extra.store_info[size_t(ST_OUTLETS) - 1].goods_list = {{.id = 4021}};
    // The result is used without a check, so the account must already own its main role.
    msg::RoleInfo& main = *his.FindRole(his.info.main_role_id);
    main.qualifying.emplace().show_race_times = 3;
    his.Teach(main, 9101);
    extra.first_box_win = msg::FirstBoxWinInfo{.win_count = 2, .award_win_count = {1, 2}, .awards = {{2, 100}}};
    // The squad consists of the main role alone, and the equipment below belongs to the same
    // position, FS_MAIN.
    extra.squad = {{main.id, msg::FightStatus::FS_MAIN}};
    extra.equipments = {{msg::FightStatus::FS_MAIN, {{msg::EquipmentSlotID(1), "tape"}}}};
    // These two are created with default content, so that the hall finds them present, though
    // empty.
    his.info.race_info.emplace();
    his.info.qualifying_new.emplace();
    // Activity 7 is the one whose configuration the test pushes later; the two numbers must agree.
    his.info.op_activity->info = {{.activity_id = 7, .progress = {{.condition_id = 29}}}};
    his.info.recharge_ret_info.emplace().ret_goods = {{.id = 7, .award_times = 2}};
}

// Makes the platform answer a request. Most answers repeat the content of the request, so that the hall can check
// whether the platform has understood it.
template <class Request>
void StubReply(TestServers& servers, msg::MsgID request, msg::MsgID answer, auto reply) {
    // The handler copies the answer's ID and the reply function, because it runs long after this
    // call has returned. The request's type can't be deduced from the arguments, so callers must
    // name it; it decides how the pack is read.
    servers.Replace(
        request, [=](standin::Line& line, const Pack& pack) { line.Send(answer, reply(pack.Deserialize<Request>())); },
        100);
}

// A reply that repeats a field, such as the book's ID and new name after a renaming, shows that
// the hall's script filled in the request properly. Where the request is ignored, fixed content
// such as book 92 is sent.
void StubHallReplies(TestServers& servers) {
    using namespace msg;
    // The answer to this request is a general update of the badges, not a response of its own.
    StubReply<BadgeAddBookReq>(servers, BadgeAddBookReqID, BadgeSlotInfoUpdateID,
                               [](const auto&) { return BadgeSlotInfoUpdate{.books = {{.id = 92, .name = "New"}}}; });
    StubReply<BadgeBookRadomReq>(servers, BadgeBookRandomReqID, BadgeBookRandomRespID, [](const auto&) {
        return BadgeBookRadomResp{.badgeBook = BadgeBook{.id = 92, .name = "Lucky"}};
    });
    StubReply<BadgeBookChangeNameReq>(
        servers, BadgeBookChangeNameReqID, BadgeBookChangeNameRespID, [](const auto& asked) {
            return BadgeBookChangeNameResp{.book_id = asked.book_id, .change_name = asked.change_name};
        });
    StubReply<FriendOperationReq>(servers, FriendOperationReqID, FriendOperationRespID, [](const auto& asked) {
        return FriendOperationResp{.type = asked.type, .friend_ = {{.acc_id = "10001"}}};
    });
    StubReply<TaskInfoReq>(servers, TaskInfoReqID, TaskInfoRespID, [](const auto& asked) {
        return TaskInfoResp{.type = asked.type, .task_daily_list = {{.id = 5}}};
    });
    StubReply<GetTaskAward>(servers, GetTaskAwardReqID, GetTaskAwardRespID,
                            [](const auto& asked) { return GetTaskAwardResp{.id = asked.id}; });
    StubReply<SignReq>(servers, SignReqID, SignRespID, [](const auto& asked) { return SignResp{.type = asked.type}; });
    StubReply<GetSignAwardReq>(servers, GetSignAwardReqID, GetSignAwardRespID,
                               [](const auto& asked) { return GetSignAwardResp{.times = asked.times}; });
    StubReply<GetPassCardAwardReq>(servers, GetPassCardAwardReqID, GetPassCardAwardRespID,
                                   [](const auto& asked) { return GetPassCardAwardResp{.level = asked.level}; });
    StubReply<RankListReq>(servers, RankListReqID, RankListRespID,
                           [](const auto& asked) { return RankListResp{.type = asked.type}; });
    StubReply<OpenStore>(servers, OpenStoreID, OpenStoreRespID, [](const auto& asked) {
        return OpenStoreResp{.store_id = asked.store_id, .goods_list = {{.id = 4021}}};
    });
    // Opening the mail is likewise answered with a notification, the same one that the test also
    // pushes unasked.
    StubReply<OpenMailSys>(servers, OpenMailSysID, MailInfoNotifyID,
                           [](const auto&) { return MailInfoNotify{.mail_list = {{.id = 1}}}; });
    StubReply<ReadMail>(servers, ReadMailID, ReadMailRespID,
                        [](const auto& asked) { return ReadMailResp{.mail_id = asked.mail_id}; });
    StubReply<GetAttachment>(servers, GetAttachmentID, GetAttachmentRespID,
                             [](const auto& asked) { return GetAttachmentResp{.mail_id = asked.mail_id}; });
    StubReply<DelMail>(servers, DelMailID, DelMailRespID,
                       [](const auto& asked) { return DelMailResp{.mail_uuids = asked.mail_uuids}; });
}

// Used both in the activity's configuration and in the count of web requests, so that the two
// always match.
constexpr const char* kPicture = "http://127.0.0.1:8099/summer.png";

TEST(scripts, HallFromServerRunsOnDocumentedScriptInterface) {
    // Declared before the client, so that the client starts with this package and is gone before
    // the package is removed.
    const ForeignPackage package;
    TestClient client;
    client.log().AllowError("");  // the hall asks for much that doesn't exist
    // The first login provides an account to furnish. The client then restarts and logs in again,
    // so that the hall is built from the changed account.
    LogIn(client);
    client.servers().Change(Furnish);
    client.Restart();
    // The replies are in place before the second login, so that even the hall's first requests
    // find them.
    StubHallReplies(client.servers());
    LogIn(client);
    client.RunUntilShown("UIHall(Clone)");
    // These messages come without a request, as a server may send them at any time. The hall's
    // handlers must cope with them before RunAll has started anything.
    client.servers().Push(MailInfoNotifyID, msg::MailInfoNotify());
    client.servers().Push(ChatBroadcastID,
                          msg::ChatBroadcast{.type = uint32_t(msg::ChatChannelType::CCT_WORLD),
                                             .info = msg::ChatContent{.content = "Buy!", .acc_id = "10001"}});
    client.servers().Push(NotifyOperatingActivityConfigID,
                          msg::NotifyOperatingActivityConfig{.activity = {{.id = 7, .name = "Summer", .script = 1}},
                                                             .script = {{.script = 1, .image = kPicture}}});
    client.servers().Push(JoinRecruitRespID, msg::JoinRoomResp{.match_id = 7});
    client.Run(0.2);
    // The script counts its calls by name. Exactly one is expected, so a handler that is
    // registered twice fails as well.
    EXPECT_EQ(RunScript("return Calls['GameProcessUtil.JoinRecuit']"), "1");
    // The picture must be fetched, but not more than once.
    EXPECT_EQ(std::ranges::count(client.servers().network().webRequests(), kPicture), 1);
    RunScript("RunAll()");
    // The steps need time for replies and for whatever they wait for. Only then is it fair to ask
    // whether a request is still open.
    client.Run(5);
    client.Picture("foreign");
    // In Lua, next gives nil for an empty table; otherwise the key of a waiting request would
    // appear here.
    EXPECT_EQ(RunScript("return next(Wire.waiting)"), "nil");  // all requests were answered

    client.servers().network().Cut(standin::kPlatformPort);
    // Leaves time for the client to connect again, so that the checks below see what the hall has
    // kept across the break.
    client.Run(5);
    RunScript("CheckKept(); CheckClubhouse()");

    RunScript("StartPractice(10001)");
    RunUntilBegun(client);
    client.Run(5);

    const std::vector<std::pair<LuaValue, LuaValue>> steps = ScriptTable("Results")["list"].table().entries();
    // Scripts that stop early report fewer steps, and the loop below would pass on those alone.
    // The lower bound catches that.
    EXPECT_GT(steps.size(), 900u);
    for (const auto& [number, step] : steps) {
        // Errors in the log are allowed in this test, so a failed step has to be found here. The
        // message names the step and gives its text.
        EXPECT_TRUE(step["ok"].isTrue()) << step["step"].ToString() << ": " << step["text"].ToString();
    }

    // A hall may end the session, too: here because somebody else has logged in to the account.
    RunScript("GameSystem.Instance.mNetworkManager:PlayerGoOutEvent()");
    client.RunUntilShown("accreditPrompt");
    // The newest popup is the last in the script's list, so this reads the box that has just
    // opened.
    EXPECT_EQ(RunScript("return Popups[#Popups].message"), CommonFunction::GetConstString("LOGIN_ANOTHER_DEVICE"));
    // Presses the button through the foreign script, which shows that its handler is what ends the
    // session.
    RunScript("Popups[#Popups]:Press('onOKClick')");
    client.RunUntilScene("Startup");
}

}  // namespace
}  // namespace hc
