/*
 * Reads the texts of one language into a map and looks them up by key. The constructor picks the
 * file by the device's language and registers ParseFileTxt() as its reader, which fills the map.
 * ReadLanguageTexts() doesn't depend on the class, so other packages of texts can be parsed with
 * it, too. A lookup tries the map first, then the built-in English texts, and finally returns the
 * key.
 */
#include "client/common/LanguageConfig.h"

#include <optional>
#include <utility>

#include "base/Debug.h"
#include "base/Text.h"
#include "matchcore/config/TableCursor.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

constexpr std::pair<std::string_view, std::string_view> kFallbacks[] = {
#include "client/common/FallbackTexts.inc"
};

}  // namespace

// Parses a language file. The common reader of tables doesn't fit, because a row may have fewer cells than the header,
// and with TextColumn::Last the column of the texts may have any title.
LanguageTexts ReadLanguageTexts(std::string_view file, TextColumn column) {
    const std::vector<std::string_view> lines = Split(file, "\r\n");
    std::vector<std::string_view> titles = Split(lines[0], '\t');
    // Empty titles may only stand at the end of the header. Removing one in the middle would shift
    // the later titles against their cells.
    std::erase(titles, "");

    LanguageTexts texts;
    for (size_t row = 1; row < lines.size(); ++row) {
        if (lines[row].empty()) continue;
        const std::vector<std::string_view> cells = Split(lines[row], '\t');
        std::optional<std::string_view> key;
        std::string_view text;
        bool isSwitchedOff = false;
        // A row can be shorter than the header, and cells beyond the last title are ignored.
        for (size_t i = 0; i < std::min(cells.size(), titles.size()); ++i) {
            isSwitchedOff |= titles[i] == "switch" && cells[i] == "#";
            if (titles[i] == "name") {
                key = cells[i];
            } else if (column == TextColumn::Last || titles[i] == "info") {
                // With TextColumn::Last each further cell overwrites the text, so the last one
                // remains. For the titles name, switch, cn and the cells OK, an empty cell, Yes,
                // the text is first empty and then Yes.
                text = cells[i];
            }
        }
        // A "#" in the column "switch" disables a row. A row without a key can't be looked up.
        if (!key || isSwitchedOff) continue;
        // If a key occurs twice, the first row wins.
        texts.InsertIfAbsent(std::string(*key), std::string(text));
        TableCursor::CountRow();
    }
    return texts;
}

std::string TextOrKey(const LanguageTexts& texts, std::string_view key) {
    const std::string* const text = texts.Find(key);
    // A key whose text is empty counts as found, so neither the fallback nor the key replaces it.
    return text ? *text : std::string(FallbackText(key).value_or(key));
}

std::optional<std::string_view> FallbackText(std::string_view key) {
    for (const auto& [name, text] : kFallbacks) {
        if (name == key) return text;
    }
    return std::nullopt;
}

// The language is read once for the file's name, so a later change on the device doesn't select
// another file.
LanguageConfig::LanguageConfig() : name("conststring_" + getLanguage()) {
    RegisterFile(name, [this](std::string_view text) { ParseFileTxt(text); });
}

std::string LanguageConfig::getLanguage() {
    const std::string language = Device::Instance().language();
    // The hyphen belongs to the prefix, so "zh-TW" gives "cn" but a longer code that merely begins
    // with "zh" gives "en".
    return language == "zh" || language.starts_with("zh-") ? "cn" : "en";
}

void LanguageConfig::ParseFileTxt(std::string_view text) {
    // Replaces all earlier texts instead of adding to them.
    constStringConfig = ReadLanguageTexts(text, TextColumn::Last);
    Debug::Log("ParseFileTxt2");
    Debug::LogFormat("{0}", constStringConfig.size());
}

}  // namespace hc
