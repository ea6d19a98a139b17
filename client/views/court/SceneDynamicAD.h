// The advertising boards of a court. A table lists which boards of each scene are shown, and with which image, so that
// an update of the tables is enough to change them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

class SceneObject;

struct SingleAD {
    std::string node;     // the board's path below "adRoot"
    std::string texture;  // path below "ad/"
    bool flag = false;    // whether the board is shown
};

struct SceneDynamicADData {
    std::string name;  // name of the scene
    std::vector<SingleAD> ADs;
};

class SceneDynamicADConfig : public ConfigBase {
public:
    SceneDynamicADConfig();

    void ReadConfigTxt(std::string_view text);
    // Returns `nullptr` and logs a warning if the scene has no boards.
    const SceneDynamicADData* GetSceneDynamicADDataByScene(const std::string& scene) const;

    OrderedMap<std::string, SceneDynamicADData> configs;
};

class SceneDynamicADLoadManager : public Singleton<SceneDynamicADLoadManager> {
public:
    static constexpr std::string_view adRootName = "adRoot";

    // Sets up the scene's boards. Call this once the scene is loaded.
    void LoadAD(const std::string& scene);
    SceneObject* GetADRoot() const;
    SceneObject* GetADObject(const SceneObject* root, const std::string& ad) const;
};

}  // namespace hc
