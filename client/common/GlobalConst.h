// Values that the whole client shares: addresses of web services, versions, settings, and the names of scenes, folders
// and files. Scripts can read almost all of them.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/EnumNames.h"
#include "base/Singleton.h"
#include "client/common/SDKDefine.h"
#include "client/common/TableFiles.h"
#include "stage/maths/Colour.h"

namespace hc {

class GlobalConst : public Singleton<GlobalConst> {
public:
    using Text = std::string_view;

    // --- web services
    // Sets the addresses from a text with three lines: the resource list, the server list and the server state.
    void InitUrl(std::string_view text);
    // The text for InitUrl(). If this is empty, the version check uses the text in the game's package.
    std::string serverConfig;
    bool hasUrls() const;
    std::string Url_Resourcelist() const;
    std::string Url_ServerList() const;
    std::string Url_ServerInfo() const;
    int32_t PlatId() const;

    // --- versions
    // The program's version. If it changes, the game deletes all downloaded updates.
    static std::string AppVersion() { return "1.0.0"; }
    int32_t ResVersion = 0;
    // Reads ResVersion from the file that the last version check has written.
    void SetGameResVersion();
    std::filesystem::path resVersionFile() const;
    std::string GetVersionStr() const;
    std::string GetGameServiceValidateGameVersionCode() const;
    std::string GetsGameServiceValidateResVersionCode() const;

    // Returns the folder in which the client keeps its files.
    static std::filesystem::path PersistentDataPath();

    // --- addresses and keys of web services. They are empty unless the installation's scripts set them.
    std::string photoHost;
    std::string GLOBAL_OUTNETIP;
    std::string GLOBAL_ASSETSIP;
    std::string YAYAYUN_SDK_APPID;
    int32_t YAYAYUN_SDK__VOICEMODE = 0;
    std::string GLOBAL_UPLOADPHOTOIP() const { return photoHost + "/uploadFile/ReceiveFile.php"; }
    std::string GLOBAL_DOWNPHOTOIP() const { return photoHost + "/uploadFile/upload/{0}/{1}.png"; }

    // --- set by the first scene
    bool isAssetBundle = false;
    SDKDefine::ShowPat showPat = SDKDefine::ShowPat::NORMAL;

    // --- build settings
    bool IS_NETWORKING = true;      // whether the client may connect to a login server
    bool IS_OPENORRELEASE = false;  // whether CommonFunction::DebugLog writes to the log
    bool DES_ENABLE = false;
    bool STREAM_ASSETS = false;
    bool IS_DEBUG = false;
    bool IS_GETFROMASSETBUNDLE = false;
    bool IS_USEBINFILE = false;
    bool SUPPORT_3DTOUCH = false;

    // --- copied from the settings table once all tables are read. Until then these defaults apply.
    uint32_t GOLD_ID = 2;
    uint32_t HONOR_ID = 3;
    uint32_t HP_ID = 4;
    uint32_t TEAM_EXP_ID = 5;
    uint32_t ROLE_EXP_ID = 6;
    uint32_t PRESTIGE_ID = 7;
    uint32_t REPUTATION_ID = 10;
    uint32_t DIAMOND_ID = 11;
    std::array<Colour, 5> QUALITY_COLOR = {{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}}};
    bool IS_GUIDE = false;
    bool IS_DEBUG_START_GUIDE = false;
    uint32_t IS_FASHION_OPEN = 0;
    bool IS_ENABLE_TALKING_DATA = false;
    uint32_t CHALLENGE_OPEN = 0;
    uint32_t CHALLENGE_CLOSE = 0;
    uint32_t QUALIFYING_TIMES = 0;
    std::string GShOOTSEQUENCE;
    uint32_t GPRACRICECD = 0;
    uint32_t MAX_QUALITY_NUM = 0;
    uint32_t PVP_VALID_LATENCY = 100;
    std::string SHOOTCARD_DIAMOND;
    // These return whether at least a part of the HUD is hidden, or all of it, so that a match can be filmed.
    static bool GIS_RECORD_VEDIO_HIDE_PART();
    static bool GIS_RECORD_VEDIO_HIDE_ALL();

    // --- ids of further goods that are currencies
    static constexpr uint32_t COUPONS_ID = 1;  // bought diamonds; DIAMOND_ID are free ones
    static constexpr uint32_t HONOR2_ID = 8;
    static constexpr uint32_t CONTRIBUTION = 12;
    static constexpr uint32_t STREETMEDAL = 14;
    static constexpr uint32_t GV_GOLD = 15;
    static constexpr uint32_t GV_SRLVER = 16;
    static constexpr uint32_t PASSCARD = 20;
    static constexpr uint32_t SWEEP_CARD_ID = 4000;

    // --- the HUD
    static constexpr Colour YELLOW = {1, 0.9882353f, 0.039215688f, 1};
    static constexpr Colour MATCH_TIP_COLOR_RED = {1, 0.29411766f, 0.047058824f, 1};
    static constexpr Vector3 STANDARD_TIP_POS = {0, 0, 0};
    static constexpr Vector3 STANDARD_TIP_POS_LARGE = {0, -268, 0};
    static constexpr float CONTROLLER_RAD = 0.9f;
    static constexpr Text TIMEPATTERN = "{0}:{1:D2}:{2:D2}";

    static constexpr int32_t MAX_CONNECTING_TIME = 2;

    // --- scenes and music
    static constexpr Text SCENE_CHECKVERSION = "CheckVersion";
    static constexpr Text SCENE_STARTUP = "Startup";
    static constexpr Text SCENE_HALL = "Hall";
    static constexpr Text SCENE_MATCH = "Match";
    static constexpr Text SCENE_GAME = "Game";
    static constexpr Text SCENE_LOADING = "Loading";
    static constexpr Text SCENE_WELCOME = "Welcome";
    // These four are only for scripts. The game's music is in the table UIBgm.
    static constexpr Text MUS_BGMLOGIN = "UI/Login";
    static constexpr Text MUS_BGMHALL = "UI/Hall";
    static constexpr Text MUS_BGMGAME = "UI/Game";
    static constexpr Text START_BGM = "UIBgm/Hall";

    // --- folders of the players' animations: "tongyong-nv" for the body type BT_NORMAL, "tongyong-nan" for BT_FAT
    static constexpr std::array<Text, 2> ANIMATION_DIR = {"Object/Player/tongyong-nv/animation",
                                                          "Object/Player/tongyong-nan/animation"};
    static constexpr std::array<Text, 2> ANIMATION_SPECIAL_DIR = {"Object/Player/tongyong-nv/SpecialAction",
                                                                  "Object/Player/tongyong-nan/SpecialAction"};
    static constexpr std::array<Text, 2> ANIMATION_NON_BATTLE_DIR = {"Object/Player/tongyong-nv/non_battle_ani",
                                                                     "Object/Player/tongyong-nan/non_battle_ani"};
    static constexpr std::array<Text, 4> ANIMATION_BODY_TYPE = {
        "no Animation set", "Object/Player/tongyong-nv", "Object/Player/tongyong-nan", "dont't have, in fearture"};
    static constexpr std::array<Text, 11> ANIMATION_NON_BATTLE_FILES = {
        "posG1", "posG2", "posG3", "posG4", "posG5", "posG6", "posM1", "posM2", "posM3", "posM4", "posM5"};

    // --- folders and files
    static constexpr Text GamePlatPath = "Android";
    static constexpr Text ResVersionFileName = "version.txt";
    static constexpr Text APP_VERSION_KEY = "APP_VERSION_KEY";
    static constexpr Text ASSETSLISTNAME = "AssetsList.xml";
    static constexpr Text DIR_ASSETS = "Assets/";
    static constexpr Text DIR_ASSETBUNDLE = "Assetbundle/";
    static constexpr Text DIR_ART = "Art_cd/";
    static constexpr Text DIR_ANDROID = "Android/";
    static constexpr Text DIR_IPHONE = "Iphone/";
    static constexpr Text DIR_EDITOR = "Editor/";
    static constexpr Text DIR_XML = "Config/";
    static constexpr Text DIR_EFFECT = "Prefabs_Effects/";
#define HC_CONSTANT(name, file) static constexpr Text name = file;
    HC_TABLE_FILES(HC_CONSTANT)
#undef HC_CONSTANT

    // Format strings for the addresses. Url_Resourcelist() and the other getters fill in the placeholders.
    std::string _url_resourcelist;
    std::string _url_serverlist;
    std::string _url_serverinfo;
};

// Constants from which scripts learn which libraries they can use.
struct AppConst {
    static constexpr bool UsePbc = true;
    static constexpr bool UseLpeg = true;
    static constexpr bool UsePbLua = true;
    static constexpr bool UseCJson = true;
    static constexpr bool UseSproto = true;
    static constexpr bool AutoWrapMode = true;
    static std::string uLuaPath();
};

}  // namespace hc
