// Components for the XML templates of particle effects.
#pragma once

#include <string>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// Clips particles at the edges of the clipping panel on the same object. Affects the particles of that object and of
// its descendants.
class ParticleClipper : public Component {
public:
    static constexpr const char* ShaderName = "Custom/ParticleClipperS";
    static constexpr float ClipInterval = 0.5f;  // seconds

    // Returns the panel's left, bottom, right and top in world space.
    Vector4 CalcClipArea() const;
    void Clip();

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    float m_wait = 0;
};

// Scales a whole effect. The size of its particles is multiplied by the length of the vector (ScaleSize, ScaleSize,
// ScaleSize), which is about 1.73 times ScaleSize.
class ParticleScale : public Component {
public:
    float ScaleSize = 1;

protected:
    void OnStarted() override;
};

// Gives the object's particle system a texture with text in the player's language. The particles get the size of the
// texture: one unit for each pixel.
class SetShaderReplace : public Component {
public:
    std::string TextureName;  // name of a sprite in the language's atlas
    std::string node_2400Name;

protected:
    void OnCreated() override;
};

}  // namespace hc
