/*
 * Adjusts the particle systems of an effect: their visible area, their size or their texture. Each
 * of the three components works alone. Scaling and the texture are set once at the start, while
 * clipping is repeated, because the area depends on where the panel is at the moment.
 */
#include "client/views/scenery/ParticleParts.h"

#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/resources/ResourceLoadManager.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Shaders.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Atlas.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

// Copies one sprite into a texture of its own. Returns nullptr if the atlas lacks the sprite, so
// callers must test the result.
std::shared_ptr<Texture> CutOut(const Atlas& atlas, const std::string& name) {
    const AtlasSprite* const sprite = atlas.sprites.Find(name);
    if (!sprite) {
        Debug::LogErrorFormat("not find image {0} in {1} atlas", name, atlas.name);
        return nullptr;
    }
    const Texture& all = *atlas.texture;
    const Picture whole = {all.width, all.height, all.pixels()};
    // Has to come after `whole` has taken the pixels.
    all.FreePixels();
    Picture part = whole.Part(sprite->x, sprite->y, sprite->width, sprite->height);
    auto texture = std::make_shared<Texture>(name, part.width, part.height);
    texture->EditPixels() = std::move(part.pixels);
    return texture;
}

}  // namespace

void ParticleClipper::OnStarted() {
    const Panel* const panel = object().GetComponent<Panel>();
    // Done before the checks below, so that the component is already disabled when one of them
    // throws.
    set_enabled(panel && panel->isClipping());
    if (!panel) throw ArgumentError("Can't find the right panel.");
    if (!panel->isClipping()) throw Error("Don't need to clip");

    // All clippers share this shader. What differs between them is `_Area`, which is set in the
    // materials.
    if (Shaders::Instance().Find(ShaderName)) return;
    // Each step() gives 1 on the inner side of an edge and 0 beyond it. With edges at 0 and 4, a
    // pixel at x = 5 gets 0, so its alpha becomes 0.
    Shaders::Instance().Define(ShaderName, {.surface = R"(
        vec2 inside = step(_Area.xy, v_position.xy) * step(v_position.xy, _Area.zw);
        return MainTexture() * vec4(1.0, 1.0, 1.0, inside.x * inside.y);)",
                                            .declarations = "uniform vec4 _Area;",
                                            .defaults = {{Name("_Color"), {1, 1, 1, 1}}}});
}

// Clips again at regular intervals, because the particles may be in a scrolling list, which creates and moves its rows
// at any time.
void ParticleClipper::OnUpdate(const StageTime& time) {
    // Starts at 0, so the first update clips at once. With frames of 0.2 seconds, the next
    // clipping comes three frames later.
    m_wait -= time.seconds();
    if (m_wait > 0) return;
    m_wait = ClipInterval;
    Clip();
}

Vector4 ParticleClipper::CalcClipArea() const {
    const Rect open = object().GetComponent<Panel>()->rect();
    const Vector3 low = transform().ToWorld({open.left, open.bottom, 0});
    const Vector3 high = transform().ToWorld({open.right, open.top, 0});
    // The order matters: the shader reads the low corner from `_Area.xy` and the high corner from
    // `_Area.zw`.
    return {low.x, low.y, high.x, high.y};
}

void ParticleClipper::Clip() {
    const Vector4 area = CalcClipArea();
    for (ParticleSystem* particles : object().GetComponentsBelow<ParticleSystem>()) {
        if (!particles->material) continue;
        Material& material = particles->OwnMaterial();
        material.shader = ShaderName;
        material.SetValue(Name("_Area"), area);
    }
}

void ParticleScale::OnStarted() {
    transform().set_localScale(Vector3::one * ScaleSize);
    const float factor = Length(transform().localScale());
    // Includes inactive systems, because this method doesn't run again when they are activated
    // later.
    for (ParticleSystem* particles : object().GetComponentsBelow<ParticleSystem>(Inactive::Include)) {
        // The factor already contains the object's scale, which would otherwise count twice. For
        // ScaleSize 2, the factor is about 3.46.
        particles->scalesWithObject = false;
        particles->startSize *= factor;
        particles->lengthScale *= factor;
        particles->velocityScale *= factor;
    }
}

void SetShaderReplace::OnCreated() {
    ParticleSystem* const particles = object().GetComponent<ParticleSystem>();
    const auto atlas = ResourceLoadManager::Instance().GetAtlas(CommonFunction::GetLanguageAtlas());
    if (!particles || !atlas) return;

    // Particles show the texture "_MainTex". No shader of this program reads "_node_2400".
    for (const auto& [sprite, slot] : {std::pair(TextureName, "_MainTex"), std::pair(node_2400Name, "_node_2400")}) {
        // An empty name means that the slot isn't used, and isn't reported as an error.
        const std::shared_ptr<Texture> words = sprite.empty() ? nullptr : CutOut(*atlas, sprite);
        if (!words) continue;
        const auto height = static_cast<float>(words->height);
        particles->OwnMaterial().SetTexture(Name(slot), words);
        // The aspect supplies the width: an image of 120 by 30 pixels gives size 30 and aspect 4.
        // If both names are set, the second image decides the size.
        particles->startSize = {height, height};
        particles->aspect = static_cast<float>(words->width) / height;
    }
}

}  // namespace hc
