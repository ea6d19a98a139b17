// Checks names that the client and its scripts expect of each other. Otherwise a missing class would show only when
// a script uses it, and a missing script function never, because the client skips it silently.
#include <algorithm>

#include "base/ClassInfo.h"
#include "client/script/LuaTool.h"
#include "client/script/bind/Marshalling.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

using Text = std::string_view;

// clang-format off
constexpr Text kClasses[] = {
    // the match's tables
    "BadgeAttrConfig", "BadgeAttrBaseConfig", "AttrNameConfig", "BaseDataConfig", "CommonConfig", "FashionItem",
    "FashionMatch", "FashionConfig", "GameModeConfig", "NPCDataConfig", "QualifyingConfig", "RoleShapeConfig",
    "TalentConfig", "SceneInfoConfig", "GoalShowConfig", "BodyInfo", "BodyInfoListConfig", "AttrData", "AttrNameData",
    "Utils", "DataById", "FashionAttr", "FashionData", "GameMode", "CoreConst", "QualifyingAwardsData", "RoleBaseData",
    "RoleShape", "TalentItem", "ItemBase", "SceneData", "ConfigBase", "IM.Number",
    // the match
    "GameScene", "SkillSlot", "SkillConfig", "SkillAttr", "SkillConsumable", "SkillLevel", "SkillGroupInfo",
    "Blockable", "AIConfig",
    // the account
    "BadgeSlotBaseConfig", "BadgeSlotConfig", "BadgeRecommendBaseConfig", "BadgeRecommendConfig", "HeadIconConfig",
    "QualityAttrCorConfig", "RoleGiftConfig", "RoleLevelItem", "RoleLevelConfig", "RoleAddAttri", "levelInterval",
    "RoleAddAttriConfig", "RoleShopData", "RoleShopConfig", "SkillUpConfig", "StarAttrConfig", "TeamLevelConfig",
    "CorpsIconInfoConfig", "CorpsGradeConfig", "NameConfig", "BadgeSystemInfo", "Chapter", "Goods", "MainPlayer",
    "NewRoleManager", "Role", "Section", "StarAttr", "TeamLevelData", "CorpsIconInfo", "PlayerIconConfig",
    // the network
    "NetworkConn", "NetworkManager", "NetworkProfiler", "PlatNetwork",
    // the framework
    "Client", "CommonFunction", "GameSystem", "AudioManager", "AudioChannel", "Scheduler", "GameUtils", "GlobalConst",
    "Util", "GameManager", "SceneManager", "IMLog.LogManager",
    // resources
    "AsyncItem", "ResourceLoadManager", "CDNActiveFileManager", "Loader.CCommonPath",
    // screens and scripts
    "UICloseOnClick", "AnnouncementConfig", "LanguageConfig", "AnnouncementItem", "SceneObjectPlaceholder",
    "WidgetPlaceholder", "QXComponentBehaviour", "QXBehaviour", "QXChunk", "QXScriptInterface", "QXContainer",
    "QXSystemBase", "QXChunkDefine", "LuaComponent", "LuaHelper", "LuaConfigMgr", "LuaUIManager", "InterfaceForLua",
    // views
    "AnimationResp", "Bezier", "BezierAnimator", "PlayerModel",
    // the hall's tables
    "ActivityConfig", "AwardPackDataConfig", "BaseDataBuyConfig", "CareerConfig", "EntertainmentCConfig",
    "FashionShopConfig", "FashionMakerConfig", "GoodsConfig", "GoodsComposeBaseNewConfig", "GoodsComposeNewConfig",
    "LadderConfig", "LadderLevel", "LadderSeason", "LadderReward", "LotteryConfig", "MapConfig", "NewComerSignConfig",
    "QualifyingNewConfig", "QualifyingNewerConfig", "RankConfig", "ActiveConfig", "SignConfig", "StoreGoodsConfig",
    "TaskDataConfig", "TrialConfig", "VipPrivilegeConfig", "BuffOutFightConfig", "FreeLimitTimeData",
    "FreeLimitTimeConfig", "PassConfig", "GoodsAttrConfig", "ActivityData", "BuyData", "DaySignData", "MapGroupData",
    "MonthSignData", "NewComerSignData", "NewComerTotalData", "Recharge", "StoreGoodsData", "SuitAddnAttrData",
    "TrialData", "VipData", "VipState", "PassAwardData", "WeekAwardLevel", "WeekAwardConfig",
    // the hall's widgets
    "UIDragDropItemEvent", "TweenNumber", "FashionShopConfigItem", "ModelShowItem", "ModelsShow", "MultiLabel",
    "ScrollViewIncLoad", "ScrollViewAsyncLoadItem", "ParabolaAnimation", "RadarItem",
    // practice
    "FunctionConditionConfig", "PractiseConfig", "PracticePveConfig", "ConditionValidator", "FuncCondition",
    "GuideModule", "GuideSystem", "GuideTip", "PractiseData", "PracticePveData", "GuideStep",
    // services
    "PlatformLinkData", "PlatformPrivilegeData", "PlatformPrivilegeConfig", "AdConfig", "AdManager", "LoginIDManager",
    "SDKStaticManager", "PlatformPrivilegeManager", "MediaPlayer", "ShareRes", "AdData", "SDKManager.UmengSdk",
    // debugging
    "DBG_0", "DBG_1",
    // enumerations
    "ResourceTag", "ConditionType", "AttributeType", "SkillType", "SkillExType", "ModelShowItem.CameraAlignmentType",
    "PractiseData.Type", "UIForm.ShowHideDirection",
};

// Classes whose Instance scripts read. They are all in kClasses too, so a class that is missing
// altogether is reported twice, once for itself and once for its Instance.
constexpr Text kWithInstance[] = {
    "ConditionValidator", "GuideSystem", "MainPlayer", "NewRoleManager", "PlatNetwork", "ResourceLoadManager",
    "AudioManager", "SceneManager", "NetworkProfiler", "CDNActiveFileManager", "SDKManager.UmengSdk",
};

// Names in "zarn.proto.msg".
constexpr Text kOfMessages[] = {
    "ActivityInfo", "BadgeBook", "BadgeSlot", "BullFight", "ChatBroadcast", "ChatContent", "EnhanceLevelResp",
    "EnhanceExerciseResp", "EquipInfo", "EquipmentSlot", "ExerciseInfo", "FashionSlotProto", "FightRole", "GoodsProto",
    "InviteRoleResp", "ImproveQualityResp", "KeyValueData", "MultiAwardList", "LotteryInfo", "PvpLadderInfo",
    "PvpRegularInfo", "MailInfo", "NewComerInfo", "NpcInfo", "RoomMemberInfo", "NewComerTrialInfo", "PlayerData",
    "PvpPlusInfo", "QualifyingInfo", "QualifyingNewInfo", "QualifyingNewerInfo", "QualifyingStatsInfo", "ResetRoleResp",
    "RoleInfo", "RoleInfoCore", "ShootInfo", "SignInfo", "SkillSlotProto", "GoalShowSlotProto", "TaskData", "TaskInfo",
    "StoreInfo", "StoreGoodsInfo", "OperatingActivityInfo", "OperatingActivityInfo.ConditionInfo",
    "OperatingActivityScriptInfo", "RechargeRetGoods", "OutletsStoreLimit", "OperatingActivity",
    "OperatingActivityConfig", "OperatingActivityScriptConfig", "PlayerVipOperationResp", "UserInfo",
    "PlatformPrivilege", "BadgeInfo", "VipInfo", "QualifyingNewerSeasonStatsInfo", "PassInfo", "PassRewardInfo",
    "BadgeSlotStatus", "BadgeCG", "ChatChannelType", "EquipmentType", "EquipmentOperationType", "EquipmentSlotID",
    "ErrorID", "FashionOperationType", "FightStatus", "GenderType", "GoodsCategory", "GoodsQuality", "PositionType",
    "RankType", "RankSubType", "StoreType", "TaskType", "TattooType", "TeamType", "vipOperType", "MatchType",
    "LeagueType", "PASSCARD_TYPE", "DataInfo.DataType",
};

// Names in "zarn.proto.config".
constexpr Text kOfConfig[] = {
    "AwardConfig", "AwardPackConfig", "ChapterConfig", "DataConstruction", "GenerateNewGoodsArgConfig",
    "GoodsAttrConfig", "GoodsCompositeConfig", "GoodsUseConfig", "LotteryConfig", "QualifyingNewConfig",
    "QualifyingNewSeasonConfig", "QualifyingNewerConfig", "QualifyingNewerSeasonConfig",
    "QualifyingNewerLeagueAwardsConfig", "RankConfig", "OperatingActivityConfig", "OperatingActivityScriptConfig",
    "OperatingActivityInfo", "SectionConfig", "StoreRefreshConsumeConfig", "TaskConfig", "core.NPCConfig",
};

// Members of the table LuaHelper, to which several modules add functions.
constexpr Text kOfLuaHelper[] = {
    "RegisterPlatMsgHandler", "RegisterGameMsgHandler", "UnRegisterPlatMsgHandler", "UnRegisterGameMsgHandler",
    "RegisterMsgHandler", "UnRegisterMsgHandler", "GetMsgHandlers", "SendPlatMsgFromLua", "SendGameMsgFromLua",
    "GetProtoText", "GetProtoResource", "RemoveSyntaxIdentifier", "ReleaseBundle", "Action", "Callback", "dwCallback",
    "BoolDelegate", "VoidDelegate", "VectorDelegate", "BetterListCB", "OnJsonCallFunc", "OnCallLuaFunc", "GetType",
    "GetComponent", "GetComponentInChildren", "GetComponentsInChildren", "GetAllChild", "GameState",
    "RegistOnGameSystemSateChange", "UnRegistOnGameSystemSateChange", "IsSanBoxPay", "TriggerObjectTranslatorClear",
    "ServerCloseTips", "AppointMatchOverTips", "Add3DTouchAction", "SetClickOKCallback", "TryTriggerAppCmt",
    "SaveAppCmtState", "ResetSilent", "SetMicEnable", "SetSpeakerEnable", "JoinVoiceRoom", "QuitVoiceRoom",
    "isJoinedVoice", "GetVoiceRoomId", "GetVoiceUserId", "Init", "RegistOnSyncCloudVoiceStateData",
    "GetCloudVoiceStates", "ClearAllDelegationProxy",
};

// Types of callbacks. A script may wrap a function in one.
constexpr Text kCallbackTypes[] = {
    "Loader.CAsyncLoadRequest.HandleOnAsyncResLoad", "AnimationResp.RespDel", "MainPlayer.DataChangedDelegate",
    "MainPlayer.OnNewDayComeNotify", "NetworkManager.OnServerConnected", "NetworkManager.OnServerConnectFailed",
    "NetworkManager.OnServerConnectTimeOutFailed", "NetworkManager.OnServerDisconnect",
    "PlatNetwork.OnEnterPlatHandlerInUiLogin", "PlatNetwork.OnLoginPlatSrvSuccess",
    "SDKManager.PaymentManager.PayCallBack", "UICloseOnClick.OnClosed",
};

// The scripts' functions that the client calls.
constexpr Text kCalledByName[] = {
    "LuaEnterGame", "Logout", "OnLevelWasLoaded", "TopPanelManager.ShowPanel", "jumpToUI", "jumpToFristMatch",
    "GameProcessUtil.OnNotifyGameStart", "GameProcessUtil.ReturnFromMatchOrUISelectRole",
    "GameProcessUtil.HandleMatchInfo", "GameProcessUtil.SelectFightRoleHandle", "GameProcessUtil.OnMatchOver",
    "GameProcessUtil.HandleNotifyEntryPrepareResp", "GameProcessUtil.JoinRecuit", "GameProcessUtil.JoinGameProcess",
    "GameProcessUtil.OnJoinLost",
    "RoomByTypeCtrl.DestroyRoomHander", "RoomByTypeCtrl.CloseRoom", "RoomByTypeCtrl.CheckShowSpeaker",
    "RoomByTypeCtrl.CheckShowNomalSpeaker", "UpdateRedDotHandler.MessageHandler", "UpdateRedDotHandler.OperateSkillTip",
    "UpdateRedDotHandler.OperateFashionTip", "FirstBoxAwardManager.MessageHandler", "OpsqManager.AccountFrozen",
    "AntiAddiction.CloseMsg", "SGInfoCtrl.InitActivatedInfo", "showScreamRule", "MyCorpsCtrl.UpdateMyContribution",
    "Time.SetFixedDelta", "GMMsg", "mem_report",
};
// clang-format on

class SurfaceTest : public ScriptTest {
protected:
    // Returns the Lua type of a name; "nil" even if looking it up is an error.
    static std::string KindOf(Text name) {
        // The name is pasted into the script as source, so a dotted name is looked up step by
        // step. If only the last part is missing, type gives "nil" itself. If an earlier part is
        // missing, indexing it raises an error, which Outcome turns into a text that starts with
        // "error". No Lua type has such a name, so the two can't be confused.
        const std::string kind = Outcome(Format("return type({0})", name));
        return kind.starts_with("error") ? "nil" : kind;
    }
    // A failed EXPECT_TRUE doesn't end the test, so one run lists all missing names and not just
    // the first.
    static void Expect(bool isThere, Text name) { EXPECT_TRUE(isThere) << name << " is missing."; }
};

// Goes through the lists above and asks Lua for the kind of each name. The expected kind differs:
// classes, messages and config records are tables, instances are userdata, and what the client
// calls must be a function. A new name needs only an entry in the right list.
TEST_F(SurfaceTest, AllNamesSharedByClientAndScriptsExist) {
    // A class must be known on both sides: registered in the client and visible to scripts as a
    // table. A name with a dot, such as IM.Number, has to work both as the registered name and as
    // a path through Lua tables.
    for (const Text name : kClasses) Expect(ClassInfo::Find(name) && KindOf(name) == "table", name);
    // Reading Instance also runs its getter. A class that is there but gives nil for its Instance
    // fails here, because the type is then "nil" and not "userdata".
    for (const Text name : kWithInstance) Expect(KindOf(Format("{0}.Instance", name)) == "userdata", name);
    // An entry may have a dot of its own: OperatingActivityInfo.ConditionInfo is looked up as a
    // table within the table OperatingActivityInfo, so it fails as well if the outer one is
    // missing.
    for (const Text name : kOfMessages) Expect(KindOf(Format("zarn.proto.msg.{0}", name)) == "table", name);
    for (const Text name : kOfConfig) Expect(KindOf(Format("zarn.proto.config.{0}", name)) == "table", name);
    // Only existence is checked, because the members of LuaHelper are of different kinds.
    // GameState, for one, is read as a value and not called.
    for (const Text name : kOfLuaHelper) Expect(KindOf(Format("LuaHelper.{0}", name)) != "nil", name);
    // The type must be exactly "function". A table that can be called through its metatable would
    // not pass, as type gives "table" for it.
    for (const Text name : kCalledByName) Expect(KindOf(name) == "function", name);
    for (const Text name : kCallbackTypes) {
        // Wrapping must give back the very same function, so that a wrapped callback still equals
        // the bare one, and nil must stay nil. If the type is missing, the call raises an error,
        // and the failure shows its text in place of "true".
        EXPECT_EQ(Outcome(Format("local f = function() end return {0}(f) == f and {0}(nil) == nil", name)), "true")
            << name;
    }
}

// Checks the path by which scripts query a table with nothing but names: first that the type name
// of each table leads to its class, then that a query by names gives the same result as a direct
// call.
TEST_F(SurfaceTest, EveryConfigTableCanBeQueriedByName) {
    // Count serves as the end of the enumeration, so the loop reaches each group with a value from
    // 0 to Count - 1. It runs before ReadAllTables because it needs the type names of the tables
    // and not their rows.
    for (int32_t group = 0; group < static_cast<int32_t>(EnumConfigGroup::Count); ++group) {
        for (const ConfigBase* table : ConfigManager::Instance().group(static_cast<EnumConfigGroup>(group)).configs) {
            const ClassInfo* const info = ClassInfo::Find(table->typeName());
            // Find gives null for an unknown name, so info is tested before Is is called on it. A
            // class that is registered but isn't derived from ConfigBase is reported as missing,
            // too.
            Expect(info && info->Is(*ClassInfoOf<ConfigBase>()), table->typeName());
        }
    }
    // From here on rows are needed, as the query below looks for one by its name.
    ReadAllTables();
    // The first script passes the class, the method and the parameter as text, and the key name in
    // the last argument has to match the parameter's name in the client. The second calls the same
    // method on the table itself. Comparing the two keeps the test independent of the ID that the
    // table holds.
    EXPECT_EQ(RunScript("return LuaHelper.GetConfigDataUInt32('AttrNameConfig', 'GetIdByName', {name = 'shoot_far'})"),
              RunScript("return GameSystem.Instance.AttrNameConfigData:GetIdByName('shoot_far')"));
}

// Returns the type itself or, for a pointer or container, the type of what it points to or contains.
const TypeInfo& Innermost(const TypeInfo& type) {
    // For a list of pointers to a class, this goes from the list to the pointer and on to the
    // class, where element is null and the recursion ends. The result refers to an existing
    // TypeInfo and is no copy.
    return type.element ? Innermost(*type.element) : type;
}

// Applies one of two rules to the functions of each registered class. In a config table the
// parameters must have names; in other classes the results must be of types that a script can hold
// on to.
TEST_F(SurfaceTest, ScriptsCanKeepResultsAndTableParametersAreNamed) {
    for (const ClassInfo* info : ClassInfo::All()) {
        if (info->name() == "Lamp") continue;  // a class of the binder's tests, faulty on purpose
        // This decides which rule applies. The functions of a config table are checked for
        // parameter names only, whatever they return.
        const bool isTable = info->Is(*ClassInfoOf<ConfigBase>());
        for (const FunctionInfo& function : info->functions()) {
            const std::string name = Format("{0}.{1}", info->name(), function.name);
            if (isTable) {
                // Scripts can query a table with arguments given by name, as in {name =
                // 'shoot_far'} above. A parameter without a name couldn't be given that way.
                for (const FunctionInfo::Parameter& one : function.parameters) EXPECT_FALSE(one.name.empty()) << name;
            } else if (function.result && !function.result->owner && TravelsAsHandle(Innermost(*function.result))) {
                // Functions without a result, results with an owner and types that don't travel as
                // handles don't get here. For what is left no owner is stated, so the type must be
                // one that needs no lender. For a container, the type of its contents counts.
                EXPECT_TRUE(NeedsNoLender(Innermost(*function.result))) << name;
            }
        }
    }
}

// Converts each table, the first row of each list in it, and the account to Lua tables. This reads all their members,
// and fails if one throws.
TEST_F(SurfaceTest, AllOfTheTablesAndTheAccountCanBeRead) {
    // The lists would have no rows to convert if the groups weren't loaded and parsed first.
    ReadAllTables();
    // Reading the members may log an error with this text, which the test accepts.
    client.log().AllowError("No config module");
    // The getters come from the class information, so a table added to GameSystem is covered
    // without a change here. This needs GameSystem to be registered, which its entry in kClasses
    // checks.
    for (const MemberInfo& getter : ClassInfo::Find("GameSystem")->members()) {
        SCOPED_TRACE(getter.name);
        // The table is fetched by a script and not by calling the getter from C++, so the value
        // converted below is the one that scripts get.
        const LuaValue table = FirstOf(host().DoString(Format("return GameSystem.Instance.{0}", getter.name)));
        // Each entry is a member of the table with its converted value. That value is itself read
        // as a Lua table, whose entries are the rows.
        for (const auto& [name, rows] : LuaTool::ObjectToLuaTable(table).entries()) {
            const auto entries = rows.table().entries();
            // The result is dropped, because the conversion itself is the check. One row is enough
            // to read the members of the row's type, so a list of 300 rows costs one conversion.
            // An empty list has no first row and is skipped.
            if (!entries.empty()) LuaTool::ObjectToLuaTable(entries.front().second);
        }
    }
    // Nobody has logged in, so the values of the account aren't compared. It is enough that the
    // conversion succeeds and yields at least one member.
    EXPECT_FALSE(LuaTool::ObjectToLuaTable(FirstOf(host().DoString("return MainPlayer.Instance"))).entries().empty());
}

}  // namespace
}  // namespace hc
