#include "client/debug/DebuggerEx.h"

#include "client/common/ClientStatus.h"
#include "client/common/Geometry.h"
#include "client/debug/log/Controls.h"
#include "client/debug/windows/DebugStreamer.h"
#include "matchcore/terms/PredefColor.h"
#include "stage/draw/Material.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/Shapes.h"

namespace hc {

namespace {

Colour ColourOf(int code) {
    using namespace tints;
    constexpr Colour kByCode[] = {kBlack, kBlue, kClear, kCyan, kGrey, kGreen, kGrey, kMagenta, kRed, kWhite, kYellow};
    return code >= PredefColor::Black && code <= PredefColor::Yellow ? kByCode[code] : kRed;
}

}  // namespace

DebuggerEx::DebuggerEx() : _steamer(&SceneObject::Create("Debug Streamer").AddComponent<DebugStreamer>()) {
    _steamer->set_enabled(false);
    Install(this);
}

DebuggerEx::~DebuggerEx() {
    if (Instance() == this) Install(nullptr);
    if (_steamer) _steamer->object().Destroy();
}

Debugger::ISteamer& DebuggerEx::Steamer() {
    return *_steamer;
}

// Also checks isDeveloper, since EnableDebugMsg can be set by the table "Debug". An update could bring such a table to
// players, who mustn't see the debugger's shapes and messages.
bool DebuggerEx::isShowing() const {
    return EnableDebugMsg && ClientStatus::Instance().isDeveloper;
}

void DebuggerEx::Reset() {
    m_debugShapes = {};
    if (_steamer) _steamer->set_enabled(isShowing());
}

void DebuggerEx::Switch(bool isOn) {
    EnableDebugMsg = isOn;
    for (const auto& [name, shape] : m_debugShapes) {
        if (shape) shape->Destroy();
    }
    Reset();
}

SceneObject& DebuggerEx::Shape(std::string_view name, std::shared_ptr<Mesh> (*makeMesh)(), int color) {
    Ref<SceneObject>& shape = m_debugShapes.GetOrAdd(std::string(name));
    if (!shape) {
        shape = SceneObject::Create(name);
        MeshRenderer& renderer = shape->AddComponent<MeshRenderer>();
        renderer.mesh = makeMesh();
        renderer.castsShadows = false;
        renderer.material = std::make_shared<Material>();
        renderer.material->shader = "Unlit/Color";
        renderer.material->renderQueue = Material::kBlendedQueue;
        renderer.material->isBlended = true;
    }
    const Colour colour = ColourOf(color);
    shape->GetComponent<MeshRenderer>()->material->SetValue(Name("_Color"), {colour.r, colour.g, colour.b, colour.a});
    return *shape;
}

void DebuggerEx::DrawSphere(std::string_view type, const IM::Vector3& position, int color, float range) {
    if (!isShowing()) return Reset();
    Shape(type, shapes::Cube, color)
        .transform.set_local(IM::Utils::Convert(position), Quaternion::identity, {range, range, range});
}

void DebuggerEx::DrawVector(std::string_view type, const IM::Vector3& origin, const IM::Vector3& vector, int color,
                            float range) {
    if (!isShowing()) return Reset();
    const Vector3 way = IM::Utils::Convert(vector);
    Shape(type, shapes::Cylinder, color)
        .transform.set_local(IM::Utils::Convert(origin) + way * 0.5f, Quaternion::FromToRotation(Vector3::up, way),
                             {range, static_cast<float>(vector.magnitude()) * 0.5f, range});
}

}  // namespace hc
