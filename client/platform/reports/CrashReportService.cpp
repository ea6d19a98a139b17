#include "client/platform/reports/CrashReportService.h"

#include <utility>

#include "base/ParseNumber.h"
#include "base/digest/Md5.h"
#include "client/common/PhoneServices.h"
#include "client/common/TagDef.h"
#include "client/platform/JsonText.h"
#include "client/platform/ServiceSettings.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/WallTime.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

constexpr std::string_view kCrashReports = "CrashReports";
constexpr std::string_view kStoredReports = "KeptCrashes";

// The device's id is enough to log in to a guest's account, so the service gets only a part of its digest. 40 bits are
// enough to count users, and so few that too many ids have the same ones for anybody to find the right id.
std::string UserId() {
    constexpr size_t kDigits = 10;
    return Md5Text(ThirdPartManager::GetDeviceUUID()).substr(0, kDigits);
}

void Forward(const nlohmann::json& report) {
    const auto time = ParseStrict<int64_t>(JsonText(report, "time"));
    const Device& device = Device::Instance();
    const Error crash(Format("Ios CrashReport reson:{0},time:{1},systeminfo:{2},{3}", JsonText(report, "text"),
                             WallTime::Text(WallTime::Of(time), "%m/%d/%Y"), device.name(), device.model()));
    CrashReportService::Instance().ReportScriptException("Exception", crash.what());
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

void CrashReportService::ReportScriptException(std::string name, std::string message) {
    const std::lock_guard guard(m_lock);
    m_reports.push_back({std::move(name), std::move(message)});
}

void CrashReportService::ReportException(std::string message) {
    ReportScriptException({}, std::move(message));
}

void CrashReportService::OnUpdate(const StageTime& time) {
    std::unique_lock guard(m_lock);
    const std::vector<Report> reports = std::exchange(m_reports, {});
    guard.unlock();
    for (const Report& report : reports) {
        if (report.name.empty()) {
            CallPhoneService(kCrashReports, "reportException", {report.message});
        } else {
            CallPhoneService(kCrashReports, "reportScriptException", {report.name, report.message, std::string("C++")});
        }
    }
}

void CrashReportManager::OnCreated() {
    if (CallPhoneService(kStoredReports, "areKept") != PhoneValue(true)) return object().Destroy();
    object().staysAcrossScenes = true;
    object().tag = Tag(TagDef::CrossScene);
}

// Forwards the reports that the phone has kept: a JSON list of objects with "text" and "time", in seconds since 1970.
void CrashReportManager::OnUpdate(const StageTime& time) {
    if (!object().staysAcrossScenes) return;
    const std::string text = PhoneText(CallPhoneService(kStoredReports, "read"));
    if (text.empty() || text == "[]") return;
    for (const nlohmann::json& report : nlohmann::json::parse(text, nullptr, false)) {
        try {
            Forward(report);
        } catch (const FormatError& error) {
            Debug::LogWarningFormat("A crash report can't be read: {0}", error.what());
        }
    }
    CallPhoneService(kStoredReports, "removeAll");
}

}  // namespace hc
