#include "client/platform/reports/CrashReportService.h"

#include "base/ParseNumber.h"
#include "base/digest/Md5.h"
#include "client/common/PhoneServices.h"
#include "client/common/TagDef.h"
#include "client/platform/JsonText.h"
#include "client/platform/ServiceSettings.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/WallTime.h"
#include "client/platform/reports/ErrorReports.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

constexpr std::string_view kCrashReports = "CrashReports";
constexpr std::string_view kStoredReports = "KeptCrashes";

// The device's id is enough to log in to a guest's account, so the service gets only a part of its digest. 40 bits are
// enough to count users. But many ids share them, so nobody can find the right id by trying all.
std::string UserId() {
    constexpr size_t kDigits = 10;
    return Md5Text(ThirdPartManager::GetDeviceUUID()).substr(0, kDigits);
}

void Forward(const nlohmann::json& report) {
    const auto time = ParseStrict<int64_t>(JsonText(report, "time"));
    const Device& device = Device::Instance();
    const Error crash(Format("Ios CrashReport reson:{0},time:{1},systeminfo:{2},{3}", JsonText(report, "text"),
                             WallTime::Text(WallTime::Of(time), "%m/%d/%Y"), device.name(), device.model()));
    ErrorReports::Instance().Add("Exception", crash.what());
    Debug::LogException(crash);
}

}  // namespace

void CrashReportService::Init() {
    object().staysAcrossScenes = true;
    CallPhoneService(kCrashReports, "init", {ServiceSettings::Instance().crashAppKey});
    CallPhoneService(kCrashReports, "setFlushOnlyOverWiFi", {false});
    CallPhoneService(kCrashReports, "setBeta", {false});
    CallPhoneService(kCrashReports, "setUserId", {UserId()});
    CallPhoneService(kCrashReports, "registerLogCallback");
    SceneObject::Create("CrashReportManager").AddComponent<CrashReportManager>();
}

void CrashReportService::SetChannel(SDKDefine::ShowPat store) const {
    if (Device::Instance().platform() != "Android") return;
    const std::string channel = store == SDKDefine::ShowPat::GOOGLE ? "1"
                                : store == SDKDefine::ShowPat::HUAWEI
                                    ? "3"
                                    : ServiceSettings::Instance().crashChannelWithoutStore;
    CallPhoneService(kCrashReports, "setChannel", {channel});
}

void CrashReportService::OnUpdate(const StageTime& time) {
    for (const ErrorReports::Report& report : ErrorReports::Instance().Take())
        CallPhoneService(kCrashReports, "reportScriptException", {report.name, report.text, std::string("C++")});
}

void CrashReportManager::OnCreated() {
    if (CallPhoneService(kStoredReports, "areKept") != PhoneValue(true)) return object().Destroy();
    object().staysAcrossScenes = true;
    object().tag = Tag(TagDef::CrossScene);
}

// Forwards the reports that the phone has kept: a JSON list of objects with "text" and "time", in seconds since 1970.
// Forwards each of them only once, because the phone may be unable to delete it.
void CrashReportManager::OnUpdate(const StageTime& time) {
    if (!object().staysAcrossScenes) return;
    const std::string text = PhoneText(CallPhoneService(kStoredReports, "read"));
    if (text.empty() || text == "[]" || text == m_lastRead) return;
    m_lastRead = text;
    for (const nlohmann::json& report : nlohmann::json::parse(text, nullptr, false)) {
        if (!m_knownReports.insert(JsonDump(report)).second) continue;
        try {
            Forward(report);
        } catch (const FormatError& error) {
            Debug::LogWarningFormat("A crash report can't be read: {0}", error.what());
        }
    }
    CallPhoneService(kStoredReports, "removeAll");
}

}  // namespace hc
