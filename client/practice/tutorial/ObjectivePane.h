// The list of a tutorial's objectives: those that are done, the current one, and those to come.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "base/Ref.h"

namespace hc {

class SceneObject;

class ObjectivePane {
public:
    // Sets the pane's object, and hides it until Show().
    void Attach(SceneObject& pane);
    void Add(int32_t id, const std::string& textKey);
    void Show() const;

    // Marks an objective as the current one. Ignores an id that isn't on the list.
    void Start(int32_t id) const;
    // Ticks off an objective, and returns the duration of the animation in seconds. Returns 0 for an id that isn't on
    // the list.
    float End(int32_t id) const;
    bool IsLast(int32_t id) const { return !objectives.empty() && objectives.At(objectives.size() - 1).first == id; }
    void Close() const;

private:
    Ref<SceneObject> paneObjective;
    OrderedMap<int32_t, Ref<SceneObject>> objectives;
};

}  // namespace hc
