// All texts that a player reads, by key, in his language. For a key without a text it returns the key, so that a
// missing text shows on the screen.
#pragma once

#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

using LanguageTexts = OrderedMap<std::string, std::string>;

// Which cell of a row has the text: the last one, or the one under the title "info".
enum class TextColumn { Last, Info };
LanguageTexts ReadLanguageTexts(std::string_view file, TextColumn column);
std::string TextOrKey(const LanguageTexts& texts, std::string_view key);

class LanguageConfig : public ConfigBase {
public:
    LanguageConfig();

    // Returns "cn" on a Chinese device, else "en".
    static std::string getLanguage();
    static std::string getCurrLanguage() { return getLanguage(); }

    std::string GetInfoByName(std::string_view key) const { return TextOrKey(constStringConfig, key); }
    bool ContainsString(std::string_view key) const { return constStringConfig.Contains(key); }

    void ParseFileTxt(std::string_view text);

    std::string name;  // name of the table's file
    LanguageTexts constStringConfig;
};

}  // namespace hc
