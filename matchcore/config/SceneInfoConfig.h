// The direction of each court's shadows. The court's name and icon are only for scripts.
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
    std::array<float, 4> shadowDir{};  // direction towards the light, with y = 1; then the floor's height
};

class SceneInfoConfig : public ConfigBase {
public:
    SceneInfoConfig();

    // Returns the first scene with that id, or nullptr.
    const SceneData* GetSceneByID(uint32_t id) const;

    std::vector<SceneData> SceneInfos;

private:
    void Read(std::string_view text);
};

}  // namespace hc
