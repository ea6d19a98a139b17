// The texts of the version check. The check runs before any table is read, so it loads the table of texts from a
// package of its own. While that isn't loaded, LanguageConfig supplies the texts.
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
    // Returns the path of the atlas with images that contain text in the player's language.
    static std::string GetLanguageAtlas() { return "Atlas/release_language/image_" + LanguageConfig::getLanguage(); }

private:
    std::optional<LanguageTexts> constStringConfig;
};

}  // namespace hc
