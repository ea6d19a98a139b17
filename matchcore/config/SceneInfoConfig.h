// How the screens show a scene: its name, its icon, and from where its shadows fall.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct SceneData {
    uint32_t id = 0;
    std::string name;
    std::string icon;
    std::array<float, 4> shadowDir{};  // x, y, z, w
};

class SceneInfoConfig : public ConfigBase {
public:
    SceneInfoConfig();

    // The first of that id, or none.
    const SceneData* GetSceneByID(uint32_t id) const;

    std::vector<SceneData> SceneInfos;

private:
    void Read(std::string_view text);
};

}  // namespace hc
