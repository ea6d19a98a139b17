#include "stage/play/Scenes.h"

#include <algorithm>

#include "base/Clock.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"

namespace hc {

namespace {

// The time per frame that loading may take. At least one object is added per frame, however long that takes.
constexpr auto kFrameBudget = std::chrono::milliseconds(8);

// How long a load waits for the threads that decode the scene's textures. The wait is counted in frames, so that its
// length doesn't depend on the machine. A slow machine then decodes the rest within one frame.
constexpr int kFramesForPictures = 10;

void ClearWorld() {
    for (SceneObject* object : World::Instance().objects()) {
        if (!object->staysAcrossScenes) object->DestroyNow();
    }
}

}  // namespace

// Owns the coroutines that load scenes.
class SceneLoader : public Component {};

int Scenes::IndexOf(std::string_view name) const {
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

std::shared_ptr<const SceneLoad> Scenes::Load(std::string_view name, SceneMode mode) {
    const auto load = std::make_shared<SceneLoad>();
    load->name = name;
    load->mode = mode;
    SceneObject& systemRoot = World::Instance().systemRoot();
    SceneLoader* loader = systemRoot.GetComponentBelow<SceneLoader>();
    if (!loader) loader = &SceneObject::Create("SceneLoader", &systemRoot).AddComponent<SceneLoader>();
    m_queue.push_back(load);
    loader->StartRoutine(Run(load));
    return load;
}

Routine Scenes::Run(std::shared_ptr<SceneLoad> load) {
    // Waits at least one frame, so that the caller can react before the old scene is destroyed.
    do {
        co_await NextFrame();
    } while (m_queue.front() != load);

    bool isDecoding = false;
    for (const std::string& material : Templates::Instance().ValuesIn(load->name, "material")) {
        isDecoding |= Assets::Instance().ReadAhead(material);
    }
    for (int frame = 0; isDecoding && frame < kFramesForPictures; ++frame) co_await NextFrame();

    SceneObject* const original = Templates::Instance().Find(load->name);
    if (!original) {
        load->isDone = load->hasFailed = true;
        m_queue.erase(m_queue.begin());
        co_return;
    }
    // Copies the scene as a whole, so that handles between its parts point into the copy.
    const Ref<SceneObject> scene = InstantiateAs(load->name, *original, &World::Instance().templateRoot());
    load->progress = 0.3f;
    co_await NextFrame();

    if (load->mode == SceneMode::Single) {
        ClearWorld();
        m_active = load->name;
    }
    const auto count = static_cast<float>(scene->childCount());
    auto begin = Clock::Now();
    while (scene->childCount() > 0) {
        scene->child(0).SetParent(nullptr);
        load->progress = 1 - 0.7f * static_cast<float>(scene->childCount()) / count;
        if (Clock::Now() - begin < kFrameBudget) continue;
        co_await NextFrame();
        begin = Clock::Now();
    }
    scene->DestroyNow();
    load->progress = 1;
    load->isDone = true;
    m_queue.erase(m_queue.begin());
    loaded(load->name, load->mode);
}

}  // namespace hc
