#include "client/common/Util.h"

#include "base/Errors.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "client/common/CommonFunction.h"
#include "client/common/PhoneServices.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

bool IsPlatform(std::string_view name) {
    return Device::Instance().platform() == name;
}

template <class T>
T DisplayMetric(const char* field) {
    return ParseOr<T>(PhoneText(CallPhoneService("android.util.DisplayMetrics", field)));
}

}  // namespace

std::string Util::md5(std::string_view text) {
    return Md5Text(text);
}

std::string Util::md5file(const std::string& path) {
    const std::optional<std::string> content = ReadFile(path);
    if (!content) throw Error("md5file() fail, error:Can't read the file " + path);
    return Md5Text(*content);
}

std::string Util::LuaPath(std::string_view name) {
    const bool isPhone = IsPlatform("Android") || IsPlatform("iOS");
    return Format("{0}ulua/Lua/{1}{2}", isPhone ? "" : CommonFunction::GetDataPath() + "/", name,
                  ToLower(name).ends_with(".lua") ? "" : ".lua");
}

void Util::LogError(std::string_view message, std::string_view stackTrace) {
    Settings& settings = Settings::Instance();
    if (settings.logLevel < 1) return;
    Debug::LogError(stackTrace.empty() ? std::string(message) : Format("{0}\n{1}", message, stackTrace));
    settings.onStackTrace(stackTrace);
}

bool Util::isApplePlatform() {
    return IsPlatform("iOS") || IsPlatform("Mac OS X");
}

Utilities::DisplayMetricsAndroid::DisplayMetricsAndroid() {
    if (!IsPlatform("Android")) return;
    Density = DisplayMetric<float>("density");
    DensityDPI = DisplayMetric<int>("densityDpi");
    HeightPixels = DisplayMetric<int>("heightPixels");
    WidthPixels = DisplayMetric<int>("widthPixels");
    ScaledDensity = DisplayMetric<float>("scaledDensity");
    XDPI = DisplayMetric<float>("xdpi");
    YDPI = DisplayMetric<float>("ydpi");
}

}  // namespace hc
