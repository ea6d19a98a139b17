/*
 * Reads pairs of key and value from the table Common into a map of texts. Each typed getter goes
 * through GetString() and converts the text on every call, so a missing key is logged in one
 * place.
 */
#include "matchcore/config/CommonConfig.h"

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

struct Setting {
    std::string key, value;
};

}  // namespace

CommonConfig::CommonConfig() {
    RegisterFile("Common", [this](std::string_view text) { ReadConfigTxt(text); });
}

void CommonConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<Setting> kColumns = {
        {"description", &Setting::key},
        {"value", &Setting::value},
    };
    // InsertIfAbsent() below keeps the first row of a repeated key. Without this step, a second
    // reading would keep the old values.
    configs.Clear();
    kColumns.Read(text, [this](Setting& row) {
        // A row with an empty value is dropped, so its key later counts as missing.
        if (!row.key.empty() && !row.value.empty()) configs.InsertIfAbsent(row.key, row.value);
    });
}

std::string CommonConfig::GetString(std::string_view key) const {
    if (const std::string* value = configs.Find(key)) return *value;
    Debug::LogErrorFormat("【配置问题】没有key ：{0}对应数据,配置文件[Common]", key);
    return {};
}

uint32_t CommonConfig::GetUInt(std::string_view key) const {
    return ParseOr<uint32_t>(GetString(key));
}

float CommonConfig::GetFloat(std::string_view key) const {
    return ParseOr<float>(GetString(key));
}

bool CommonConfig::GetFloat(std::string_view key, float& value) const {
    // A missing setting arrives here as an empty text, which isn't a number either.
    const auto number = ParseNumber<float>(GetString(key));
    value = number.value_or(0.0f);
    return number.has_value();
}

IM::Number CommonConfig::GetNumber(std::string_view key) const {
    IM::Number value;
    ReadLenient(GetString(key), value);
    return value;
}

IM::PrecNumber CommonConfig::GetPrecNumber(std::string_view key) const {
    IM::PrecNumber value;
    ReadLenient(GetString(key), value);
    return value;
}

}  // namespace hc
