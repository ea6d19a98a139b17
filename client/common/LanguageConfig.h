// The table of all texts in the player's language. If a key has no text, the key itself is returned, so that missing
// texts are noticed on the screen. Only the keys in FallbackTexts.sed have an English text in the program: tables made
// for other clients lack them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

using LanguageTexts = OrderedMap<std::string, std::string>;

// Which cell of a row contains the text. Last: the last cell, Info: the cell in the column "info".
enum class TextColumn { Last, Info };
LanguageTexts ReadLanguageTexts(std::string_view file, TextColumn column);
std::string TextOrKey(const LanguageTexts& texts, std::string_view key);
// Returns the English text that is shown if a table lacks the key, or nullopt if there is none.
std::optional<std::string_view> FallbackText(std::string_view key);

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
