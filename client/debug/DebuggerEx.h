// Shows what the match tells its Debugger: markers and vectors as plain bodies in the scene, one for each name, and
// messages in a corner of the screen. Only for a developer, and only while `EnableDebugMsg` is on.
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
    // It is the match's debugger for as long as it lives.
    DebuggerEx();
    ~DebuggerEx() override;

    // None while the installed debugger is another.
    static DebuggerEx* Instance() { return dynamic_cast<DebuggerEx*>(&Debugger::Instance()); }

    ISteamer& Steamer() override;
    // Forgets the shapes, which go with their scene.
    void Reset() override;
    // A cube stands for it.
    void DrawSphere(std::string_view type, const IM::Vector3& position, int color, float range) override;
    void DrawVector(std::string_view type, const IM::Vector3& origin, const IM::Vector3& vector, int color,
                    float range) override;

    // In the middle of a match: the shapes that stand are taken away.
    void Switch(bool isOn);

private:
    bool isShowing() const;
    SceneObject& Shape(std::string_view name, std::shared_ptr<Mesh> (*makeMesh)(), int color);

    Ref<DebugStreamer> _steamer;
    OrderedMap<std::string, Ref<SceneObject>> m_debugShapes;
};

}  // namespace hc
