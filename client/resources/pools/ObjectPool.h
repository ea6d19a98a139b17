// The copies of one template, in the order in which they were made. Anybody may destroy one from outside: the pool
// drops it when it next comes across it.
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

    // With `isCreate` a copy stays free, and a new one goes to its holder at once.
    void Fill(int count, bool isCreate);
    SceneObject* Get(bool isCreate);

    // False when the object is none of this pool's.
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
