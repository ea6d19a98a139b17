// The courts: the resource to load, background sounds, spectators, and opening shows. Each match begins with one of
// these shows, picked at random.
#pragma once

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/core/Scene.h"

namespace pugi {
class xml_node;
}

namespace hc {

class SceneConfig : public ConfigBase {
public:
    SceneConfig();

    // Returns nullptr for an unknown id.
    const core::Scene* GetConfig(uint32_t sceneId) const;

    OrderedMap<uint32_t, core::Scene> configs;

private:
    void Read(std::string_view text);
    void ReadScene(const pugi::xml_node& element);
};

}  // namespace hc
