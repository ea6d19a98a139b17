/*
 * Keeps a list of cells, each with a reference to a copy and a flag that tells whether the copy is
 * in use. Get() takes the first free cell and turns to New() only if there is none; Release() and
 * ReleaseAll() clear the flag and hand the copy to the manager, which switches it off. The
 * references don't keep copies alive, so the code tests them before it uses a copy.
 */
#include "client/resources/pools/ObjectPool.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "stage/objects/Instantiate.h"

namespace hc {

SceneObject* ObjectPool::LoadTemplate() const {
    return ResourceLoadManager::Instance().LoadPrefab(m_path, true, ResourceTag::etPoolCache);
}

void ObjectPool::Fill(int count, bool isCreate) {
    constexpr int kMany = 10;
    if (count > kMany) Debug::LogWarningFormat("Cache Of Same Object Count Bigger than 10({0})!", count);
    const SceneObject* const original = LoadTemplate();
    if (!original) Debug::LogFormat("target {0} can not be loaded successfully!", m_path);
    for (int i = 0; original && i < count; ++i) AddCopy(*original, isCreate, false);
}

SceneObject& ObjectPool::AddCopy(const SceneObject& original, bool isPutAway, bool inUse) {
    SceneObject& copy = Instantiate(original);
    copy.SetActive(false);
    if (isPutAway) m_manager.PutAway(copy);
    m_cells.push_back({copy, inUse});
    return copy;
}

SceneObject* ObjectPool::Get(bool isCreate) {
    // Only free cells lose their dead copies here. A dead copy in use keeps its cell, so the list
    // isn't empty and New() doesn't load the template again.
    std::erase_if(m_cells, [](const Cell& cell) { return !cell.inUse && !cell.pooledObject; });
    const auto free = std::ranges::find(m_cells, false, &Cell::inUse);
    if (free == m_cells.end()) return New(isCreate);
    free->inUse = !isCreate;
    return free->pooledObject.get();
}

// Copies an existing copy rather than the template, whose bundle may be unloaded. Returns nullptr if all copies were
// destroyed while in use.
SceneObject* ObjectPool::New(bool isCreate) {
    // The original may be free or in use, as long as it still exists.
    const auto living = std::ranges::find_if(m_cells, [](const Cell& cell) { return bool(cell.pooledObject); });
    const SceneObject* original = living == m_cells.end() ? nullptr : living->pooledObject.get();
    if (m_cells.empty()) original = LoadTemplate();
    return original ? &AddCopy(*original, isCreate, !isCreate) : nullptr;
}

// Marks the copy as free before deactivating it, because that runs callbacks, which may call the pool again.
bool ObjectPool::Release(SceneObject& obj) {
    std::erase_if(m_cells, [](const Cell& cell) { return !cell.pooledObject; });
    const auto held = std::ranges::find(m_cells, Ref<SceneObject>(obj), &Cell::pooledObject);
    if (held == m_cells.end()) return false;
    held->inUse = false;
    m_manager.PutAway(obj);
    return true;
}

void ObjectPool::ReleaseAll() {
    std::erase_if(m_cells, [](const Cell& cell) { return !cell.pooledObject; });
    for (Cell& cell : m_cells) cell.inUse = false;
    // Walks over a copy of the list, because PutAway() runs callbacks that may change m_cells. The
    // reference is tested just before its turn, since an earlier callback may have destroyed that
    // object.
    for (const Cell& cell : std::vector(m_cells.rbegin(), m_cells.rend())) {
        if (cell.pooledObject) m_manager.PutAway(*cell.pooledObject);
    }
}

size_t ObjectPool::takenCount() const {
    return static_cast<size_t>(
        std::ranges::count_if(m_cells, [](const Cell& cell) { return cell.inUse && cell.pooledObject; }));
}

void ObjectPool::Dispose() {
    // Empties m_cells before the first Destroy(), so the pool no longer lists copies that are
    // about to go.
    for (const Cell& cell : std::exchange(m_cells, {})) {
        if (cell.pooledObject) cell.pooledObject->Destroy();
    }
}

}  // namespace hc
