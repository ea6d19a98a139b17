// The texts of the version check. The check runs before the game's tables are read, so it loads its texts from a
// package of their own. After the check, GetInfoByName() takes the texts from LanguageConfig instead.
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
