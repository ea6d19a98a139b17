/*
 * Converts dates between text, clock values and counts since 1970, computes digests, and hands
 * application requests to the singletons for scenes, device and settings. The functions keep no
 * state of their own. Both digest functions go through StringToMD5(), so the uppercase form is
 * decided in one place. A bad date is reported by an exception, an unreadable file by returning
 * false.
 */
#include "client/common/CommonFunction.h"

#include <csignal>

#include "base/DateTime.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "client/common/GlobalConst.h"
#include "stage/device/Device.h"
#include "stage/play/Scenes.h"

namespace hc {

using namespace std::chrono;

double CommonFunction::TickTime() {
    return static_cast<double>(Clock::Ticks()) / Clock::kTicksPerSecond;
}

Clock::Date CommonFunction::GetTime(std::string_view text) {
    const seconds sinceEpoch(ParseStrict<int64_t>(text));
    // The limit is rounded down to whole seconds so that it still fits Date's own duration. A
    // larger count would overflow in the conversion at the end.
    constexpr seconds kFarthest = floor<seconds>(Clock::Date::duration::max());
    if (sinceEpoch > kFarthest || sinceEpoch < -kFarthest) throw RangeError(Format("{0} is no date.", text));
    return Clock::Date(sinceEpoch);
}

int64_t CommonFunction::ConvertStrTimeInt(std::string_view text) {
    if (text.empty()) return 0;
    const std::optional<int64_t> local = ParseDateTime(text);
    if (!local) throw FormatError(Format("\"{0}\" is no date.", text));
    // The zone's offset depends on the moment in UTC, which isn't known yet. The inner call
    // estimates that moment from the local time, and the outer call looks up the offset there,
    // which matters near a clock change. At a constant offset of 3600, local 7200 gives 7200 -
    // 3600 = 3600.
    return *local - Clock::ZoneOffset(*local - Clock::ZoneOffset(*local));
}

int32_t CommonFunction::ConvertDateTimeInt(Clock::Date date) {
    // Drops the fraction towards zero: 1.9 s gives 1, and -1.9 s gives -1.
    return static_cast<int32_t>(duration_cast<seconds>(date.time_since_epoch()).count());
}

int64_t Extension::ToUnixTime(Clock::Date date) {
    const nanoseconds time = date.time_since_epoch();
    // duration_cast cuts towards zero, so adding half a millisecond with the time's own sign
    // rounds to the nearest one: 1.6 ms becomes 2.1 and then 2, and -1.6 ms becomes -2.1 and then
    // -2.
    const microseconds half(time.count() < 0 ? -500 : 500);
    return duration_cast<milliseconds>(time + half).count();
}

std::string CommonFunction::StringToMD5(std::string_view text) {
    return ToUpper(Md5Text(text));
}

bool CommonFunction::GetFileMD5(const std::string& path, std::string& digest) {
    // Cleared first, so that a failed read leaves no old digest behind.
    digest.clear();
    const std::optional<std::string> content = ReadFile(path);
    if (!content) return false;
    const std::string digits = StringToMD5(*content);
    // Takes two hex digits for each byte and puts the dash before every pair but the first: "0AFF"
    // would become "0A-FF".
    for (size_t i = 0; i < digits.size(); i += 2) digest += (i ? "-" : "") + digits.substr(i, 2);
    return true;
}

std::string CommonFunction::GetLoadLevelName() {
    return Scenes::Instance().active();
}

std::string CommonFunction::GetApplicationPaltform() {
    return Device::Instance().platform();
}

std::string CommonFunction::GetDataPath() {
    return (ProgramFolder() / "../data").lexically_normal().string();
}

void CommonFunction::SaveResVersion() {
    const GlobalConst& global = GlobalConst::Instance();
    ReplaceFile(global.resVersionFile(), std::to_string(global.ResVersion));
}

void CommonFunction::OpenURL(const std::string& url) {
    // Logs the address without its query, which may contain a token.
    Debug::LogFormat("VersionUpdateScript::OpenURL >{0}", url.substr(0, url.find('?')));
    if (!url.empty()) Device::Instance().OpenAddress(url);
}

void CommonFunction::DebugLog(std::string_view message, LogKind kind) {
    if (!GlobalConst::Instance().IS_OPENORRELEASE) return;
    // A number that is none of the three kinds, such as 1, passes all three tests and writes
    // nothing.
    if (kind == LogKind::Error) Debug::LogError(message);
    if (kind == LogKind::Warning) Debug::LogWarning(message);
    if (kind == LogKind::Log) Debug::Log(message);
}

bool CommonFunction::IsDebugMode() {
    return Debug::logger() && Debug::logEnabled;
}

void CommonFunction::Break() {
    // By default SIGTRAP ends the process, so it is ignored while it is raised. The previous
    // handler is put back afterwards.
    const auto before = std::signal(SIGTRAP, SIG_IGN);
    std::raise(SIGTRAP);
    std::signal(SIGTRAP, before);
}

}  // namespace hc
