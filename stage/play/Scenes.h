// The scenes of a program: templates whose children become the objects at the top of the world, in place of all that
// don't stay across scenes. Loading goes on over several frames, so that a loading screen can move meanwhile.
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

enum class SceneMode { Single, Additive };  // in place of the others, or beside them
HC_ENUM_NAMES(SceneMode, Single, Additive)

// How far a load has got. Good for as long as its holder wants.
struct SceneLoad {
    std::string name;
    SceneMode mode = SceneMode::Single;
    float progress = 0;  // 1 when all is there
    bool isDone = false;
    bool hasFailed = false;  // the log says why; the old scene is still there
};

class Scenes : public Singleton<Scenes> {
public:
    // The scenes in order, for those who know them by number; each is the template of its name. One that isn't
    // listed can be loaded, too.
    std::vector<std::string> names;
    int IndexOf(std::string_view name) const;  // -1 for one that isn't listed

    const std::string& active() const { return m_active; }
    // Loads that are asked for meanwhile wait for their turn.
    std::shared_ptr<const SceneLoad> Load(std::string_view name, SceneMode mode = SceneMode::Single);

    // All is in its place by then; what was created last starts with the next frame.
    Event<const std::string&, SceneMode> loaded;

private:
    Routine Run(std::shared_ptr<SceneLoad> load);

    std::string m_active;
    std::vector<std::shared_ptr<SceneLoad>> m_queue;
};

}  // namespace hc
