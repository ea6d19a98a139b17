// The list of what a tutorial teaches: what is done, what is being learnt, and what is still to come.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "base/Ref.h"

namespace hc {

class SceneObject;

class ObjectivePane {
public:
    // It is hidden until Show.
    void Attach(SceneObject& pane);
    void Add(int32_t id, const std::string& textKey);
    void Show() const;

    // Both pass over one that is not on the list.
    void Start(int32_t id) const;
    // Returns how many seconds the ticking off takes.
    float End(int32_t id) const;
    bool IsLast(int32_t id) const { return !objectives.empty() && objectives.At(objectives.size() - 1).first == id; }
    void Close() const;

private:
    Ref<SceneObject> paneObjective;
    OrderedMap<int32_t, Ref<SceneObject>> objectives;
};

}  // namespace hc
