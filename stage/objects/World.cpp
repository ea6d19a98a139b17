#include "stage/objects/World.h"

#include <algorithm>

#include "stage/draw/DrawList.h"
#include "stage/objects/Describe.h"

namespace hc {

namespace {

// OnStarted may enable further components, which are then started in another round. This limit stops components that
// enable others without end.
constexpr int kMostStartRounds = 10;
// The highest time scale. A frame runs all fixed steps of the time that has passed, so a higher scale could make it
// take too long.
constexpr double kFastest = 100;

}  // namespace

void World::Frame(double realDelta) {
    m_drawList->Clear();
    FreeDead();
    AdvanceTime(realDelta);
    // Starts the components that were enabled since the last frame.
    StartNewComponents();
    RunFixedSteps();
    RunStep(FrameStep::Update, "OnUpdate", &Component::OnUpdate, m_time);
    m_routines.Step(FrameMoment::Update, m_time);
    // Starts the components that were enabled during this frame, so that nothing is drawn before it is ready.
    StartNewComponents();
    // Clips pose their objects first, so that the late update can correct bones, and read where a hand is.
    RunStep(FrameStep::Pose, "OnPose", &Component::OnPose, m_time);
    RunStep(FrameStep::LateUpdate, "OnLateUpdate", &Component::OnLateUpdate, m_time);
    // Otherwise an object would be drawn together with the one that replaces it.
    DestroyDoomed();
    StartNewComponents();
    RunStep(FrameStep::Layout, "OnLayout", &Component::OnLayout);
    Draw();
    // Coroutines that wait for the end of the frame can now read its image.
    m_routines.Step(FrameMoment::EndOfFrame, m_time);
    DestroyDoomed();
}

World::World()
    : m_drawList(std::make_unique<DrawList>())
    , m_scene(new SceneObject("Scene"))
    , m_templateRoot(new SceneObject("Templates"))
    , m_systemRoot(new SceneObject("Backstage")) {
    DescribeObjects();
    m_scene->m_isActive = m_systemRoot->m_isActive = true;
    m_routines.onError = [](const RoutineTask& task, const std::exception& exception) {
        static_cast<const Component*>(task.owner)->LogError("a routine", exception);
    };
}

World::~World() = default;

void World::OnEnding() {
    // Callbacks may create new objects, which are destroyed in another round. The limit of 10 rounds stops callbacks
    // that always do so.
    for (int round = 0; round < 10 && m_scene->childCount() + m_systemRoot->childCount() > 0; ++round) {
        for (const auto& top : {&m_systemRoot, &m_scene}) {
            for (SceneObject* object : (*top)->children()) object->DestroyNow();
        }
    }
    for (SceneObject* object : m_templateRoot->children()) object->DestroyNow();
    FreeDead();
}

void World::AdvanceTime(double realDelta) {
    m_time.realDelta = std::min(realDelta, longestDelta);
    m_time.delta = m_time.realDelta * (timeScale > 0 ? std::min(timeScale, kFastest) : 0);
    m_time.realNow += m_time.realDelta;
    m_time.now += m_time.delta;
    ++m_time.frame;
    m_routines.BeginFrame();
}

void World::StartNewComponents() {
    for (int round = 0; round < kMostStartRounds && !m_newComponents.empty(); ++round) {
        std::vector<Ref<Component>> newcomers;
        newcomers.swap(m_newComponents);
        std::erase_if(newcomers, [](const Ref<Component>& component) { return !component; });
        std::sort(newcomers.begin(), newcomers.end(),
                  [](const Ref<Component>& a, const Ref<Component>& b) { return a->m_creation < b->m_creation; });
        for (const Ref<Component>& newcomer : newcomers) {
            Component* const component = newcomer.get();
            // A component that was disabled meanwhile is started after it is enabled again.
            if (!component || !component->m_isOn || component->m_isStarted) continue;
            component->m_isStarted = true;
            component->Call("OnStarted", &Component::OnStarted);
        }
    }
}

void World::RunFixedSteps() {
    const StageTime frameTime = m_time;
    while (fixedDelta > 0 && m_fixedNow + fixedDelta <= frameTime.now) {
        m_fixedNow += fixedDelta;
        m_time.delta = fixedDelta;
        m_time.now = m_fixedNow;
        RunStep(FrameStep::FixedStep, "OnFixedStep", &Component::OnFixedStep, m_time);
    }
    m_time = frameTime;
}

template <class... Params, class... Args>
void World::RunStep(FrameStep step, const char* name, void (Component::*callback)(Params...), Args&&... args) {
    // OnDraw is also called for components that haven't started yet, because an image can be drawn in the middle of a
    // frame.
    const bool needsStart = step != FrameStep::Draw;
    const std::vector<Component*>& components = m_steps[static_cast<size_t>(step)];
    const size_t count = components.size();  // skips components that are added during this step
    for (size_t i = 0; i < count; ++i) {
        Component* const component = components[i];
        if (component->m_isOn && (component->m_isStarted || !needsStart)) component->Call(name, callback, args...);
    }
}

void World::CollectDrawCalls(DrawList& list) {
    RunStep(FrameStep::Draw, "OnDraw", &Component::OnDraw, list);
}

void World::Draw() {
    if (skipsDrawing) return;
    CollectDrawCalls(*m_drawList);
    m_drawList->Finish();
    if (drawBackend) drawBackend->Show(*m_drawList);
}

void World::DestroyDoomed() {
    const auto isDue = [this](const Delayed& delayed) { return delayed.time <= m_time.now; };
    for (const Delayed& delayed : m_delayed) {
        if (isDue(delayed)) m_doomedObjects.push_back(delayed.object);
    }
    std::erase_if(m_delayed, isDue);
    // Loops by index, since callbacks may add to these lists.
    for (size_t i = 0; i < m_doomedComponents.size(); ++i) {
        if (Component* const component = m_doomedComponents[i].get()) component->DestroyNow();
    }
    m_doomedComponents.clear();
    for (size_t i = 0; i < m_doomedObjects.size(); ++i) {
        if (SceneObject* const object = m_doomedObjects[i].get()) object->DestroyNow();
    }
    m_doomedObjects.clear();
}

void World::FreeDead() {
    // Destructors may destroy further objects.
    while (!m_dead.empty()) {
        for (auto& components : m_steps) {
            std::erase_if(components, [](const Component* component) { return component->m_isDead; });
        }
        std::vector<std::unique_ptr<Referable>>().swap(m_dead);
    }
}

SceneObject* World::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    const auto find = [&](const auto& self, const SceneObject& parent) -> SceneObject* {
        for (size_t i = 0; i < parent.childCount(); ++i) {
            SceneObject& child = parent.child(i);
            if (!child.activeInHierarchy()) continue;
            if (child.name == first) {
                SceneObject* const found = slash == path.npos ? &child : child.Find(path.substr(slash + 1));
                if (found && found->activeInHierarchy()) return found;
            }
            if (SceneObject* const found = self(self, child)) return found;
        }
        return nullptr;
    };
    return find(find, *m_scene);
}

SceneObject* World::FindByTag(std::string_view tag) const {
    const std::vector<SceneObject*> found = FindAllByTag(tag);
    return found.empty() ? nullptr : found.front();
}

std::vector<SceneObject*> World::FindAllByTag(std::string_view tag) const {
    std::vector<SceneObject*> found;
    const auto collect = [&, wanted = Tag(tag)](const auto& self, const SceneObject& parent) -> void {
        for (size_t i = 0; i < parent.childCount(); ++i) {
            SceneObject& child = parent.child(i);
            if (!child.activeInHierarchy()) continue;
            if (child.tag == wanted) found.push_back(&child);
            self(self, child);
        }
    };
    collect(collect, *m_scene);
    return found;
}

void World::NumberObjects() {
    uint32_t next = 0;
    const auto number = [&next](const auto& self, const SceneObject& object) -> void {
        object.m_treeOrder = next++;
        for (size_t i = 0; i < object.childCount(); ++i) self(self, object.child(i));
    };
    number(number, *m_scene);
    m_isTreeNumbered = true;
}

}  // namespace hc
