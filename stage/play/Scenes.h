// Loads scenes. A scene is an XML template whose children become the world's top objects. They replace all objects that
// don't set `staysAcrossScenes`. Loading takes several frames, so that a loading screen can move meanwhile.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Ref.h"
#include "base/Singleton.h"

namespace hc {

class Routine;
class SceneObject;

enum class SceneMode { Single, Additive };  // replaces the current objects, or adds to them
HC_ENUM_NAMES(SceneMode, Single, Additive)

// The progress of a load. It stays valid for as long as you hold it.
struct SceneLoad {
    std::string name;
    SceneMode mode = SceneMode::Single;
    float progress = 0;  // 1 when all objects are there
    bool isDone = false;
    bool hasFailed = false;  // the log says why; the old scene is still there, if there was one
};

class Scenes : public Singleton<Scenes> {
public:
    // The names of the scenes' templates. Some code refers to a scene by its index in this list. Templates that aren't
    // listed can be loaded, too.
    std::vector<std::string> names;
    int IndexOf(std::string_view name) const;  // -1 if it isn't listed

    const std::string& active() const { return m_active; }
    // Loads the scene from the template `name`. If another load is running, this one waits for it.
    std::shared_ptr<const SceneLoad> Load(std::string_view name, SceneMode mode = SceneMode::Single);

    // Raised when all objects are in the scene. For those that were added last, OnStarted is called only afterwards, in
    // the same frame.
    Event<const std::string&, SceneMode> loaded;

private:
    Routine Run(std::shared_ptr<SceneLoad> load);

    std::string m_active;
    std::vector<std::shared_ptr<SceneLoad>> m_queue;
};

}  // namespace hc
