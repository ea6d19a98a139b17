/*
 * Builds the descriptions of settings, helper functions, logging and two configuration classes.
 * DescribeCommon() is the entry point: it runs one helper for each of the first groups and
 * describes the configuration classes itself. Functions whose signature suits scripts are
 * registered directly. For others, a lambda or Separated() adapts the arguments, for instance by
 * turning an absent text into an empty one. The quoted names are the ones scripts use, so changing
 * one breaks the scripts that rely on it.
 */
#include "client/common/DescribeCommon.h"

#include "client/common/CommonFunction.h"
#include "client/common/DebugDrawing.h"
#include "client/common/DirtyWordFilter.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/Geometry.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/LanguageConfig.h"
#include "client/common/LogManager.h"
#include "client/common/MaskWordConfig.h"
#include "client/common/Texts.h"
#include "client/common/Util.h"
#include "schema/ids/ErrorID.h"
#include "stage/draw/Material.h"
#include "stage/objects/Describe.h"

namespace hc {

namespace {

using Text = std::string_view;

// Converts a script's separator, which arrives as text, to the char that the GameUtils functions
// take. The size is counted in bytes, so "," passes, while an empty text, ", " and a letter that
// needs several bytes in UTF-8 all throw.
char SeparatorOf(Text text) {
    if (text.size() != 1) throw ArgumentError("A separator is one letter.");
    return text.front();
}

// Wraps a function that takes a value and a char into one that takes a value and a text. The
// wrapped function is a template argument, so each use is a separate plain function whose address
// can be registered. `Value` must be named there, because nothing can deduce it from an address.
// For example, the wrapper of String2IntList, called with "1,2" and ",", calls
// String2IntList("1,2", ','). The result is returned by value.
template <auto function, class Value>
auto Separated(Value value, Text separator) {
    return function(value, SeparatorOf(separator));
}

void DescribeConstants() {
    // The fields and getters are listed by name, so a new one stays unknown to scripts until it is
    // added here. PersistentDataPath needs a lambda because its result must first be turned into
    // text with string().
    ClassInfo::Describe<GlobalConst>("GlobalConst")
        .HC_MEMBERS(GlobalConst, COUPONS_ID, HONOR2_ID, CONTRIBUTION, STREETMEDAL, GV_GOLD, GV_SRLVER, PASSCARD,
                    SWEEP_CARD_ID, YELLOW, MATCH_TIP_COLOR_RED, STANDARD_TIP_POS, STANDARD_TIP_POS_LARGE,
                    CONTROLLER_RAD, TIMEPATTERN, MAX_CONNECTING_TIME, SCENE_CHECKVERSION, SCENE_STARTUP, SCENE_HALL,
                    SCENE_MATCH, SCENE_GAME, SCENE_LOADING, SCENE_WELCOME, MUS_BGMLOGIN, MUS_BGMHALL, MUS_BGMGAME,
                    START_BGM, ANIMATION_DIR, ANIMATION_SPECIAL_DIR, ANIMATION_NON_BATTLE_DIR, ANIMATION_BODY_TYPE,
                    ANIMATION_NON_BATTLE_FILES, GamePlatPath, ResVersionFileName, APP_VERSION_KEY, ASSETSLISTNAME,
                    DIR_ASSETS, DIR_ASSETBUNDLE, DIR_ART, DIR_ANDROID, DIR_IPHONE, DIR_EDITOR, DIR_XML, DIR_EFFECT)
        .HC_MEMBERS(GlobalConst, ResVersion, photoHost, GLOBAL_OUTNETIP, GLOBAL_ASSETSIP, YAYAYUN_SDK_APPID,
                    YAYAYUN_SDK__VOICEMODE, isAssetBundle, showPat, IS_NETWORKING, IS_OPENORRELEASE, DES_ENABLE,
                    STREAM_ASSETS, IS_DEBUG, IS_GETFROMASSETBUNDLE, IS_USEBINFILE, SUPPORT_3DTOUCH, GOLD_ID, HONOR_ID,
                    HP_ID, TEAM_EXP_ID, ROLE_EXP_ID, PRESTIGE_ID, REPUTATION_ID, DIAMOND_ID, QUALITY_COLOR, IS_GUIDE,
                    IS_DEBUG_START_GUIDE, IS_FASHION_OPEN, IS_ENABLE_TALKING_DATA, CHALLENGE_OPEN, CHALLENGE_CLOSE,
                    QUALIFYING_TIMES, GShOOTSEQUENCE, GPRACRICECD, MAX_QUALITY_NUM, PVP_VALID_LATENCY,
                    SHOOTCARD_DIAMOND)
        .HC_GETTERS(GlobalConst, AppVersion, GIS_RECORD_VEDIO_HIDE_PART, GIS_RECORD_VEDIO_HIDE_ALL, Url_Resourcelist,
                    Url_ServerList, Url_ServerInfo, PlatId, GLOBAL_UPLOADPHOTOIP, GLOBAL_DOWNPHOTOIP)
        .Property("PersistentDataPath", [] { return GlobalConst::PersistentDataPath().string(); })
        .HC_FUNCTIONS(GlobalConst, GetVersionStr, SetGameResVersion, InitUrl, GetGameServiceValidateGameVersionCode,
                      GetsGameServiceValidateResVersionCode);
// HC_TABLE_FILES applies this macro to its entries, so the list of table files needn't be repeated
// here. An entry with the name `abc` becomes .Member<&GlobalConst::abc>("abc"); its file is
// ignored.
#define HC_FILE_NAME(name, file) .Member<&GlobalConst::name>(#name)
    // No dot stands before HC_TABLE_FILES, since each expanded entry brings its own.
    ClassInfo::Extend<GlobalConst>() HC_TABLE_FILES(HC_FILE_NAME);
#undef HC_FILE_NAME
    ClassInfo::Describe<AppConst>("AppConst")
        .HC_MEMBERS(AppConst, UsePbc, UseLpeg, UsePbLua, UseCJson, UseSproto, AutoWrapMode)
        .HC_GETTERS(AppConst, uLuaPath);
    ClassInfo::DescribeEnum<GameSystemSate>("GameSystemSate");
}

void DescribeCommonFunction() {
    ClassInfo::Describe<DirtyWordFilter>("DirtyWordFilter")
        .HC_FUNCTIONS(DirtyWordFilter, load, ContainDirtyWord, ContainDirtyWordEx, DirtyWordErases, DirtyWordErasesEx);
    // The property `dirtyWordFilter` returns a pointer, so scripts work with the shared filter and
    // not with a copy; its methods are those described just above. StringToMD5 accepts an absent
    // text and treats it as empty. GetFileMD5 has its parameters named because the second is an
    // output: the function returns whether the file could be read and delivers the digest through
    // `digest`.
    ClassInfo::DescribeNamespace("CommonFunction")
        .Property("dirtyWordFilter", [] { return &CommonFunction::dirtyWordFilter(); })
        .HC_FUNCTIONS(CommonFunction, GetConstString, GetLanguageTextString, GetLanguageAtlas, GetErrorMessage,
                      FilterDirtyWordFilter, GetQualityString, GetQualitySymbolString, SplitLines, GetDigits, isEmail)
        .HC_FUNCTIONS(CommonFunction, TickTime, GetTime, ConvertStrTimeInt, ConvertDateTimeInt)
        .Function("StringToMD5",
                  [](std::optional<Text> text) { return CommonFunction::StringToMD5(text.value_or("")); })
        .Function<&CommonFunction::GetFileMD5>("GetFileMD5", {"path", "out digest"})
        .HC_FUNCTIONS(CommonFunction, GetLoadLevelName, GetApplicationPaltform, GetDataPath, SaveResVersion, OpenURL,
                      Check3DtouchSupport, DebugLog, IsDebugMode, Break)
        .HC_FUNCTIONS(CommonFunction, FindChildDeep, ClearChild, SetShaderOrigin, SetShaderObjOrigin, PointToAngle);
}

void DescribeGameUtils() {
    // The functions with a separator are registered through Separated(), with Text as the value's
    // type where a text is parsed and Vector2 or Vector3 where a vector is written. A wrong
    // separator therefore throws before the GameUtils function runs. CheckStringInvalid treats an
    // absent text as empty, so scripts can pass one to the check.
    ClassInfo::DescribeNamespace("GameUtils")
        .HC_MEMBERS(GameUtils, red, yellow, green)
        .HC_FUNCTIONS(GameUtils, GetStringLength, String2Float)
        .Function("CheckStringInvalid",
                  [](std::optional<Text> text) { return GameUtils::CheckStringInvalid(text.value_or("")); })
        .Function<&Separated<&GameUtils::String2FloatList, Text>>("String2FloatList")
        .Function<&Separated<&GameUtils::String2IntList, Text>>("String2IntList")
        .Function<&Separated<&GameUtils::String2Vector2, Text>>("String2Vector2")
        .Function<&Separated<&GameUtils::String2Vector3, Text>>("String2Vector3")
        .Function<&Separated<&GameUtils::Vector22String, Vector2>>("Vector22String")
        .Function<&Separated<&GameUtils::Vector32String, Vector3>>("Vector32String")
        .HC_FUNCTIONS(GameUtils, FindChildRecursive, SetLayerRecursive, SetRenderQueue, SetWidgetColorRecursive,
                      RepalceToonShader, AdjustAnimationCullingType)
        .HC_FUNCTIONS(GameUtils, Vector2Cross, StripV3Y, DummyV2Y, HorizonalDistance, HorizonalNormalized, GetDirection,
                      CreateBounds, BinarySearchLess, DrawWireArc, DrawSectors);
    ClassInfo::Describe<GameUtils::Bounds>("Bounds").HC_MEMBERS(GameUtils::Bounds, center, size);
}

void DescribeLogs() {
    using IMLog::LogManager;
    // The registered name keeps the prefix of the namespace, although the using declaration lets
    // the C++ code drop it.
    ClassInfo::Describe<LogManager>("IMLog.LogManager")
        .HC_MEMBERS(LogManager, actionLogStackTrace, logLevel)
        .Function<&LogManager::Log>("Log", {"message", "stackTrace="})
        .Function<&LogManager::LogWarning>("LogWarning", {"message", "stackTrace="})
        .Function<&LogManager::LogError>("LogError", {"message", "stackTrace="});
    // `logLevel` has a getter and a setter because the value lives in the Settings singleton, so a
    // script that assigns it changes the level for the C++ code as well. LogWarning passes the
    // message as an argument of the format "{0}" and not as the format itself; otherwise braces in
    // a message would be read as placeholders.
    ClassInfo::DescribeNamespace("Util")
        .Property(
            "logLevel", [] { return Util::Settings::Instance().logLevel; },
            [](int level) { Util::Settings::Instance().logLevel = level; })
        .Function<&Util::LogError>("LogError", {"message", "stackTrace="})
        .Function("LogWarning", [](Text message) { Util::LogWarningFormat("{0}", message); })
        .HC_FUNCTIONS(Util, md5, HashToMD5Hex, md5file, LuaPath, AddWrap, SaveWrapList, CheckEnvironment,
                      CheckRuntimeFile)
        .HC_GETTERS(Util, isApplePlatform);
}

}  // namespace

void DescribeCommon() {
    DescribeConstants();
    DescribeCommonFunction();
    DescribeGameUtils();
    DescribeLogs();
    ClassInfo::Describe<LanguageConfig, ConfigBase>("LanguageConfig")
        .HC_MEMBERS(LanguageConfig, name, constStringConfig)
        .HC_FUNCTIONS(LanguageConfig, getLanguage, getCurrLanguage)
        .Function<&LanguageConfig::GetInfoByName>("GetInfoByName", {"name"})
        .Function<&LanguageConfig::ContainsString>("ContainsString", {"name"});
    ClassInfo::Describe<MaskWordConfig, ConfigBase>("MaskWordConfig").HC_MEMBERS(MaskWordConfig, name, allMaskWord);
}

}  // namespace hc
