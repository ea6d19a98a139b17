// The pool of all copies of one XML template, in order of creation. If other code destroys a copy, the pool removes it
// from the list later: a free copy in the next Get(), a copy in use in the next Release().
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "stage/objects/Ref.h"

namespace hc {

class ObjectPoolManager;
class SceneObject;

class ObjectPool {
public:
    ObjectPool(ObjectPoolManager& manager, std::string_view path) : m_manager(manager), m_path(path) {}

    // Fill() adds free copies. Get() returns a free copy or creates one, and marks it as in use. With `isCreate`, Get()
    // leaves the copy free, and both functions attach new copies to the manager's GUITransform() or UITransform().
    void Fill(int count, bool isCreate);
    SceneObject* Get(bool isCreate);

    // Returns false if the object isn't from this pool.
    bool Release(SceneObject& obj);
    void ReleaseAll();
    size_t takenCount() const;
    // Destroys all copies.
    void Dispose();

private:
    struct Cell {
        Ref<SceneObject> pooledObject;
        bool inUse = false;
    };

    SceneObject* LoadTemplate() const;
    SceneObject* New(bool isCreate);
    SceneObject& AddCopy(const SceneObject& original, bool isPutAway, bool inUse);

    ObjectPoolManager& m_manager;
    std::string m_path;
    std::vector<Cell> m_cells;
};

}  // namespace hc
