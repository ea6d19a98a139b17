// Bloom, for the camera on the same object: bright parts of the image glow beyond their edges.
#pragma once

#include <string_view>

#include "stage/effects/ImageEffect.h"
#include "stage/maths/Colour.h"

namespace hc {

// A post-processing effect that disables itself if its shader is missing.
class EffectComp : public ImageEffect {
public:
    bool CheckSupport(std::string_view shaderName);
    static Name GetPropertyID(std::string_view name) { return Name(name); }

    bool isSupport = false;

protected:
    Material m_Material;
};

class BloomEffect : public EffectComp {
public:
    int downSample = 1;    // how many times the image's size is halved before the glow is computed
    int samplerScale = 1;  // width of the blur
    Colour colorThreshold = {0.5f, 0.5f, 0.5f, 1};
    Colour bloomColor;
    float bloomFactor = 0.5f;

    void SetAttribute(int halvings, int blur, const Colour& threshold, const Colour& colour, float factor);

protected:
    void OnCreated() override;
    void OnPostProcess() override;
};

}  // namespace hc
