// Beside a camera: what is bright in its picture shines beyond its edges.
#pragma once

#include <string_view>

#include "stage/effects/ImageEffect.h"
#include "stage/maths/Colour.h"

namespace hc {

// An effect on the whole picture that switches itself off when its shader isn't there.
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
    int downSample = 1;    // the glow is worked out on a picture that is halved so often
    int samplerScale = 1;  // how wide it is blurred
    Colour colorThreshold = {0.5f, 0.5f, 0.5f, 1};
    Colour bloomColor;
    float bloomFactor = 0.5f;

    void SetAttribute(int halvings, int blur, const Colour& threshold, const Colour& colour, float factor);

protected:
    void OnCreated() override;
    void OnImage() override;
};

}  // namespace hc
