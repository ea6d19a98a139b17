// The background music of each screen.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BGMData {
    uint32_t Id = 0;
    std::string Name;
    std::string Path;
    std::string PlayPosition;

    std::string ToString() const;
};

class BGMConfig : public ConfigBase {
public:
    BGMConfig();

    // Returns the tracks for a screen, by its "play_position" in the table. Returns nullptr, and logs an error, if it
    // has no music.
    const std::vector<BGMData>* GetBGMData(std::string_view playPosition) const;

    OrderedMap<std::string, std::vector<BGMData>> m_bgmDict;

private:
    void Read(std::string_view text);
};

}  // namespace hc
