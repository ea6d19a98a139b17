// Shows what a match sends to its Debugger: markers and vectors as simple shapes in the scene, one for each name, and
// messages in a corner of the screen. It does so only for a developer, and only while `EnableDebugMsg` is on.
#pragma once

#include <memory>
#include <string>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "client/common/ClientDebugger.h"

namespace hc {

class DebugStreamer;
class Mesh;
class SceneObject;

class DebuggerEx : public ClientDebugger {
public:
    // The constructor installs this object as the match's debugger, and the destructor removes it.
    DebuggerEx();
    ~DebuggerEx() override;

    // Returns nullptr while another debugger is installed.
    static DebuggerEx* Instance() { return dynamic_cast<DebuggerEx*>(&Debugger::Instance()); }

    ISteamer& Steamer() override;
    // Forgets the shapes, which are destroyed with their scene.
    void Reset() override;
    // Draws a cube in place of a sphere.
    void DrawSphere(std::string_view type, const IM::Vector3& position, int color, float range) override;
    void DrawVector(std::string_view type, const IM::Vector3& origin, const IM::Vector3& vector, int color,
                    float range) override;

    // Sets `EnableDebugMsg`, also during a match, and removes the shapes that are shown.
    void Switch(bool isOn);

private:
    bool isShowing() const;
    SceneObject& Shape(std::string_view name, std::shared_ptr<Mesh> (*makeMesh)(), int color);

    Ref<DebugStreamer> _steamer;
    OrderedMap<std::string, Ref<SceneObject>> m_debugShapes;
};

}  // namespace hc
