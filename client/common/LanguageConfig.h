// Everything that a player reads, by key, in his language. A key without a text stands for itself, so that what is
// missing shows on the screen.
#pragma once

#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

using LanguageTexts = OrderedMap<std::string, std::string>;

// Which cell of a row is its text.
enum class TextColumn { Last, Info };
LanguageTexts ReadLanguageTexts(std::string_view file, TextColumn column);
std::string TextOrKey(const LanguageTexts& texts, std::string_view key);

class LanguageConfig : public ConfigBase {
public:
    LanguageConfig();

    // "cn" on a Chinese device, else "en".
    static std::string getLanguage();
    static std::string getCurrLanguage() { return getLanguage(); }

    std::string GetInfoByName(std::string_view key) const { return TextOrKey(constStringConfig, key); }
    bool ContainsString(std::string_view key) const { return constStringConfig.Contains(key); }

    void ParseFileTxt(std::string_view text);

    std::string name;  // of its file
    LanguageTexts constStringConfig;
};

}  // namespace hc
