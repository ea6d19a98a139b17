/*
 * Builds the addresses of the web services in two stages, and reads and formats the versions.
 * InitUrl() fixes the platform, the program's version and a time stamp, and leaves placeholders
 * for the getters to fill in. The resource version is one of these, so an address shows the value
 * that ResVersion has when the address is requested. showPat must be set before InitUrl(), since
 * the platform's number is not updated afterwards. The filming switches come from the settings
 * table instead.
 */
#include "client/common/GlobalConst.h"

#include "base/Clock.h"
#include "base/Debug.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/ClientStatus.h"
#include "client/common/CommonFunction.h"
#include "client/common/LanguageConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

// Reads the table at each call. Without the table the mode is 0, so nothing is hidden.
uint32_t FilmingMode() {
    const auto* common = ConfigManager::GetConfig<CommonConfig>();
    return common ? common->GetUInt("gIsRecordVedio") : 0;
}

// The order of the arguments must match the placeholders that InitUrl() leaves: channel, resource
// version, language.
std::string FinishServerUrl(const std::string& pattern, int32_t resVersion) {
    return Format(pattern, ClientStatus::Instance().channel_id, resVersion, LanguageConfig::getLanguage());
}

}  // namespace

void GlobalConst::InitUrl(std::string_view text) {
    const std::vector<std::string_view> lines = Split(text, '\n');
    // With too few lines, the addresses from an earlier call stay as they are.
    if (lines.size() < 3) {
        Debug::LogError("Not find serverConfig!!!");
        return;
    }
    // The time stamp makes each address unique, so that no cache returns the lists of an earlier start.
    const int64_t stamp = Clock::Ticks();
    _url_resourcelist = Format("{0}?plat={1}&ver={2}.{{0}}&random={3}", Trim(lines[0]), PlatId(), AppVersion(), stamp);
    const auto serverUrl = [&](std::string_view line) {
        return Format("{0}?plat={1}&channel={{0}}&ver={2}.{{1}}&country={{2}}&random={3}", Trim(line), PlatId(),
                      AppVersion(), stamp);
    };
    _url_serverlist = serverUrl(lines[1]);
    _url_serverinfo = serverUrl(lines[2]);
}

bool GlobalConst::hasUrls() const {
    return !_url_resourcelist.empty() && !_url_serverlist.empty() && !_url_serverinfo.empty();
}

std::string GlobalConst::Url_Resourcelist() const {
    return Format(_url_resourcelist, ResVersion);
}

std::string GlobalConst::Url_ServerList() const {
    return FinishServerUrl(_url_serverlist, ResVersion);
}

std::string GlobalConst::Url_ServerInfo() const {
    return FinishServerUrl(_url_serverinfo, ResVersion);
}

int32_t GlobalConst::PlatId() const {
    if (showPat == SDKDefine::ShowPat::GOOGLE) return 1;
    return showPat == SDKDefine::ShowPat::HUAWEI ? 3 : 20;
}

std::filesystem::path GlobalConst::PersistentDataPath() {
    return Device::Instance().folder();
}

std::filesystem::path GlobalConst::resVersionFile() const {
    return PersistentDataPath() / GamePlatPath / ResVersionFileName;
}

void GlobalConst::SetGameResVersion() {
    const std::optional<std::string> text = ReadFile(resVersionFile());
    // Without a file, ResVersion keeps its value, which is 0 at the start.
    if (!text) return;
    // If the file is damaged, only an error is logged. An exception would stop the login screen. The next version
    // check replaces the file.
    const std::optional<int32_t> version = ParseNumber<int32_t>(*text);
    if (!version) Debug::LogErrorFormat("{0} holds no version.", resVersionFile().string());
    ResVersion = version.value_or(ResVersion);
}

std::string GlobalConst::GetVersionStr() const {
    const bool isChinese = LanguageConfig::getLanguage() == "cn";
    return Format(isChinese ? "游戏版本：{0}\n资源版本：{1}" : "Game Version: {0}\nResource Version: {1}", AppVersion(),
                  ResVersion);
}

std::string GlobalConst::GetGameServiceValidateGameVersionCode() const {
    const std::string version = AppVersion();
    // Drops the last part of the version, so "1.0.0" becomes "1.0". A version without a dot is
    // returned whole, because rfind() then gives npos.
    return version.substr(0, version.rfind('.'));
}

std::string GlobalConst::GetsGameServiceValidateResVersionCode() const {
    return std::to_string(ResVersion);
}

bool GlobalConst::GIS_RECORD_VEDIO_HIDE_PART() {
    // Mode 1 hides a part of the HUD and mode 2 hides all of it, so mode 2 must satisfy both
    // getters.
    const uint32_t mode = FilmingMode();
    return mode == 1 || mode == 2;
}

bool GlobalConst::GIS_RECORD_VEDIO_HIDE_ALL() {
    return FilmingMode() == 2;
}

std::string AppConst::uLuaPath() {
    return CommonFunction::GetDataPath() + "/uLua/";
}

}  // namespace hc
