// The scene that is running: it owns all objects, runs the frames, and keeps the time.
//
// To understand how the stage works, read Frame() first: it lists the steps of a frame in order.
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

// Draws finished draw lists. Most tests run without a backend.
class IDrawBackend {
public:
    virtual ~IDrawBackend() = default;
    virtual void Show(const DrawList& list) = 0;
    // Returns the last image that was drawn to the screen, or into `target`.
    virtual Picture Read(const Texture* target = nullptr) = 0;
};

class World : public Singleton<World> {
public:
    World();
    ~World();
    // Destroys all objects, and runs their OnDisabled and OnDestroyed callbacks. Called by Singleton::Destroy(), while
    // the world can still be used.
    void OnEnding();

    // Runs one frame. The last one began `realDelta` seconds ago.
    void Frame(double realDelta);

    // --- time
    const StageTime& time() const { return m_time; }
    double timeScale = 1;
    double fixedDelta = 0.02;  // scaled seconds between two fixed steps
    // The maximum of StageTime::realDelta, in seconds. A frame that took longer counts only for this time
    // (StageTime.h).
    double longestDelta = 1.0 / 3;

    // --- searches for active objects in the whole scene, from top to bottom
    // Finds an object by its name, or by a path that may begin anywhere in the scene: "Window/Box".
    SceneObject* Find(std::string_view path) const;
    // Both throw MissingError for an undefined tag.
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
    // Returns the objects without a parent, including inactive ones.
    std::vector<SceneObject*> objects() const { return m_scene->children(); }

    // --- set by the window; the program raises `quitting`
    Event<bool> paused;  // true when the program goes to the background, false when it comes back
    Event<> quitting;
    bool isMinimised = false;   // the window is minimised: frames continue, but aren't drawn
    bool skipsDrawing = false;  // this frame isn't drawn

    // --- requests to the window
    bool wantsToQuit = false;  // ends the program before the next frame
    int framesPerSecond = 0;   // upper limit; 0 for the display's own rate
    // Runs frames without waiting for the display, and draws only a few of them. Set this while loading is spread over
    // many frames: it would otherwise mostly wait for the display.
    bool isUncapped = false;
    Vector2 resolution;  // of the image, which is scaled to fill the window; {0, 0}: the window's own

    // --- drawing
    IDrawBackend* drawBackend = nullptr;  // not owned; nullptr if nothing is drawn
    Vector2 screenSize = {1920, 1080};    // in pixels; kept up to date by the window
    const DrawList& drawList() const { return *m_drawList; }
    // Adds the draw calls of all components to `list`. Call this for an additional image, besides that of the frame.
    void CollectDrawCalls(DrawList& list);

    // The parent of the templates' own objects (Templates.h), and of copies that aren't complete yet. It is never
    // active, so no callback of these objects runs.
    SceneObject& templateRoot() { return *m_templateRoot; }
    // The parent of objects that aren't part of any scene, such as the one that plays sounds. The searches above don't
    // find them, and loading a scene doesn't destroy them.
    SceneObject& systemRoot() { return *m_systemRoot; }

private:
    friend class Component;
    friend class SceneObject;

    struct Delayed {
        double time;
        Ref<SceneObject> object;
    };

    void AdvanceTime(double realDelta);
    void StartNewComponents();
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

    // The components that take part in each frame step, in order of creation. Destroyed ones are removed when they are
    // freed.
    std::array<std::vector<Component*>, kFrameSteps> m_steps;
    std::vector<Ref<Component>> m_newComponents;  // enabled, but not started yet
    uint32_t m_creations = 0;
    bool m_isTreeNumbered = false;

    std::vector<Ref<SceneObject>> m_doomedObjects;
    std::vector<Ref<Component>> m_doomedComponents;
    std::vector<Delayed> m_delayed;
    // Objects and components that were destroyed since the last frame began. They are freed in the next frame, because
    // their functions may still be running, and the draw list points to them.
    std::vector<std::unique_ptr<Referable>> m_dead;

    std::unique_ptr<SceneObject> m_scene;  // hidden parent of the objects at the top of the scene
    std::unique_ptr<SceneObject> m_templateRoot;
    std::unique_ptr<SceneObject> m_systemRoot;
};

}  // namespace hc
