// Texts for the version check, which runs before any table is read: it brings a language file of its own. Before and
// after that, every question goes on to LanguageConfig.
#pragma once

#include <optional>

#include "base/Singleton.h"
#include "client/common/LanguageConfig.h"

namespace hc {

class GameLanguageTextManager : public Singleton<GameLanguageTextManager> {
public:
    void load(std::string_view content) { constStringConfig = ReadLanguageTexts(content, TextColumn::Info); }
    void unload() { constStringConfig.reset(); }
    bool isHaveConfig() const { return !constStringConfig; }

    std::string GetInfoByName(std::string_view name) const;
    // The atlas of the pictures that carry words.
    static std::string GetLanguageAtlas() { return "Atlas/release_language/image_" + LanguageConfig::getLanguage(); }

private:
    std::optional<LanguageTexts> constStringConfig;
};

}  // namespace hc
