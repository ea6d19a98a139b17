// The scene that is running: it owns all objects, runs the frames, and keeps the time.
//
// Frame() is one function, a list of steps in order. Read that first.
#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "stage/objects/ComponentClass.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/StageTime.h"

namespace hc {

class DrawList;
class Texture;
struct Picture;

// Plays a finished draw list; there is none in tests.
class IDrawBackend {
public:
    virtual ~IDrawBackend() = default;
    virtual void Show(const DrawList& list) = 0;
    // What was drawn last, onto the screen or into this texture.
    virtual Picture Read(const Texture* target = nullptr) = 0;
};

class World : public Singleton<World> {
public:
    World();
    ~World();
    // Before Destroy() forgets the world: everything in it ends, with all callbacks.
    void OnEnding();

    // One frame, `realDelta` seconds after the last one.
    void Frame(double realDelta);

    // --- time
    const StageTime& time() const { return m_time; }
    double timeScale = 1;
    double fixedDelta = 0.02;  // scaled seconds between two fixed steps
    // Time goes on by no more than this for one frame, before it is scaled (StageTime.h).
    double longestDelta = 1.0 / 3;

    // --- looking for active objects in the whole scene, from top to bottom
    // By name, or by a path that begins anywhere: "Window/Box".
    SceneObject* Find(std::string_view path) const;
    // These throw MissingError for a tag that nobody defined.
    SceneObject* FindByTag(std::string_view tag) const;
    std::vector<SceneObject*> FindAllByTag(std::string_view tag) const;
    template <class T>
    T* FindComponent() const {
        return m_scene->GetComponentBelow<T>();
    }
    template <class T>
    std::vector<T*> FindComponents() const {
        return m_scene->GetComponentsBelow<T>();
    }
    // Those without parent, inactive ones included.
    std::vector<SceneObject*> objects() const { return m_scene->children(); }

    // --- what the device tells
    Event<bool> paused;  // sent to the background, or brought back
    Event<> quitting;
    bool isMinimised = false;   // nobody sees the window; but unlike in a phone's background, all goes on
    bool skipsDrawing = false;  // this frame, which therefore isn't drawn

    // --- what is asked of whoever has the window
    bool wantsToQuit = false;  // before the next frame
    int framesPerSecond = 0;   // at most; 0: as many as the display shows
    // Work that takes a little of each frame would wait for most of it. So frames come at once, and few of them are seen.
    bool isUncapped = false;
    Vector2 resolution;  // of the picture, which then fills the window; 0, 0: the window's own

    // --- drawing
    IDrawBackend* drawBackend = nullptr;  // not owned
    Vector2 screenSize = {1920, 1080};    // in pixels; kept by whoever has the window
    const DrawList& drawList() const { return *m_drawList; }
    // Asks everything what is to be seen now: for a picture beside the frame's own.
    void CollectDrawCalls(DrawList& list);

    // Never active: here stand the templates, and copies while they are being made.
    SceneObject& templateRoot() { return *m_templateRoot; }
    // Always active, and no part of the scene: no search finds what stands here, and no new scene takes it away. It is
    // for what keeps the program going, and must not end by somebody's mistake.
    SceneObject& systemRoot() { return *m_systemRoot; }

private:
    friend class Component;
    friend class SceneObject;

    struct Delayed {
        double time;
        Ref<SceneObject> object;
    };

    void BeginTime(double realDelta);
    void StartNewcomers();
    void RunFixedSteps();
    template <class... Params, class... Args>
    void RunStep(FrameStep step, const char* name, void (Component::*callback)(Params...), Args&&... args);
    void Draw();
    void DestroyDoomed();
    void FreeDead();
    void NumberObjects();

    StageTime m_time;
    double m_fixedNow = 0;
    RoutineRunner m_routines;
    std::unique_ptr<DrawList> m_drawList;

    // By step, in order of creation. Dead ones are taken out when they are freed.
    std::array<std::vector<Component*>, kFrameSteps> m_steps;
    std::vector<Ref<Component>> m_newcomers;  // switched on, not started yet
    uint32_t m_creations = 0;
    bool m_isTreeNumbered = false;

    std::vector<Ref<SceneObject>> m_doomedObjects;
    std::vector<Ref<Component>> m_doomedComponents;
    std::vector<Delayed> m_delayed;
    // What has died since the last frame began. Its functions may still be running, and the draw list names it: so its
    // memory waits for the next frame.
    std::vector<std::unique_ptr<Referable>> m_dead;

    std::unique_ptr<SceneObject> m_scene;  // the parent of all that has none
    std::unique_ptr<SceneObject> m_templateRoot;
    std::unique_ptr<SceneObject> m_systemRoot;
};

}  // namespace hc
