/*
 * Stores the settings of a flat shadow and writes them into the materials of an object and its
 * descendants. AddTo() goes through Init() to ChangeProperty(), which updates the fields and the
 * materials together. ModelTagPoint is independent of this and names itself when it is created.
 */
#include "client/views/players/PlaneShadow.h"

#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

void PlaneShadow::AddTo(SceneObject& object, const Vector4& lightDirection) {
    PlaneShadow& shadow = object.GetOrAdd<PlaneShadow>();
    const Light* const light = World::Instance().FindComponent<Light>();
    // A colour equal to kBlack counts as unset, so a colour set earlier survives another call. The
    // light supplies red, green and blue, while the alpha stays that of kBlack.
    if (light && shadow.m_color == kBlack) {
        const Colour& others = light->shadowColour;
        shadow.m_color = {others.r, others.g, others.b, kBlack.a};
    }
    shadow.Init(lightDirection);
}

void PlaneShadow::Init(const Vector4& lightDirection) {
    ChangeProperty(m_color, lightDirection == Vector4() ? m_lightDir : lightDirection, m_fallOff);
}

void PlaneShadow::ChangeProperty(const Colour& colour, const Vector4& lightDirection, float fallOff) {
    constexpr float kShadowLength = 4;  // metres; the shader's falloff is per metre
    m_color = colour;
    m_lightDir = lightDirection;
    m_fallOff = fallOff;
    for (Renderer* renderer : GetRenderers()) {
        if (!renderer->material || renderer->material->isBlended) continue;
        Material& material = renderer->OwnMaterial();
        material.SetValue(Name("_ShadowColor"), {colour.r, colour.g, colour.b, colour.a});
        material.SetValue(Name("_LightDir"), lightDirection);
        // The default 0.7 spread over 4 metres gives 0.175 per metre.
        material.SetValue(Name("_ShadowFalloff"), {fallOff / kShadowLength});
    }
}

std::vector<Renderer*> PlaneShadow::GetRenderers() const {
    return object().GetComponentsBelow<Renderer>(Inactive::Include);
}

void ModelTagPoint::OnCreated() {
    constexpr std::string_view kBone = "Bip01 ";
    // A name that is already set wins; otherwise "Bip01 Head" gives "Head".
    if (sName.empty() && object().name.starts_with(kBone)) sName = object().name.substr(kBone.size());
}

}  // namespace hc
