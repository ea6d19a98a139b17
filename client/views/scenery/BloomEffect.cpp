/*
 * Adds a glow to the camera's picture in three shader passes: one keeps what is brighter than a
 * threshold, one blurs that vertically and then horizontally, and one adds the result to the
 * picture. OnCreated has to run before OnPostProcess, because it defines the shader and gives it
 * to the shared material. The settings are read at each OnPostProcess, so a call of SetAttribute
 * shows in the next picture.
 */
#include "client/views/scenery/BloomEffect.h"

#include <algorithm>

#include "base/Debug.h"
#include "stage/draw/Shaders.h"

namespace hc {

namespace {

constexpr const char* kShader = "Custom/BloomEffect";

// Defines the shader's three passes: the bright parts, a blur along "_offsets", and the sum.
void DefineShader() {
    // The blur weighs the middle with 0.25 and the three steps to each side with 0.1875, 0.125 and
    // 0.0625. Together that is 1, so blurring doesn't change the overall brightness.
    Shaders::Instance().Define(kShader, {.surface = R"(
        vec4 colour = MainTexture();
        if (_pass.x < 0.5) return vec4(max(colour.rgb - _colorThreshold.rgb, 0.0), 1.0);
        if (_pass.x > 1.5) return vec4(colour.rgb + texture(_BlurTex, v_uv).rgb * _bloomColor.rgb * _bloomFactor.x, colour.a);
        vec2 aside = _offsets.xy / vec2(textureSize(u_page, 0));
        vec3 sum = colour.rgb * 0.25;
        for (float i = 1.0; i < 3.5; ++i) {
            sum += (texture(u_page, v_uv + aside * i).rgb + texture(u_page, v_uv - aside * i).rgb) * (0.25 - 0.0625 * i);
        }
        return vec4(sum, 1.0);)",
                                         .declarations = "uniform vec4 _pass; uniform vec4 _colorThreshold; "
                                                         "uniform vec4 _offsets; uniform vec4 _bloomColor; "
                                                         "uniform vec4 _bloomFactor; uniform sampler2D _BlurTex;",
                                         .defaults = {{Name("_Color"), {1, 1, 1, 1}}}});
}

}  // namespace

// Checks only the shader, because every device that the renderer supports can draw into textures.
bool EffectComp::CheckSupport(std::string_view shaderName) {
    isSupport = Shaders::Instance().Find(shaderName) != nullptr;
    if (!isSupport) Debug::LogErrorFormat("shader is not supported, shaderName: {0}", shaderName);
    m_Material.shader = shaderName;
    set_enabled(isSupport);
    return isSupport;
}

void BloomEffect::OnCreated() {
    // The shader is found by its name, so later effects use the one that the first effect defined.
    if (!Shaders::Instance().Find(kShader)) DefineShader();
    CheckSupport(kShader);
}

void BloomEffect::SetAttribute(int halvings, int blur, const Colour& threshold, const Colour& colour, float factor) {
    downSample = halvings;
    samplerScale = blur;
    colorThreshold = threshold;
    bloomColor = colour;
    bloomFactor = factor;
}

void BloomEffect::OnPostProcess() {
    // Shifting by a negative count is undefined in C++. A width of 1920 becomes 960 for downSample
    // 1, and 7 for the limit of 8.
    const int halvings = std::clamp(downSample, 0, 8);
    const auto first = Temporary(width() >> halvings, height() >> halvings);
    const auto second = Temporary(width() >> halvings, height() >> halvings);
    const auto set = [this](std::string_view slot, const Vector4& value) {
        m_Material.SetValue(GetPropertyID(slot), value);
    };
    // Counted in pixels of the reduced picture. With downSample 2 and samplerScale 1, the blur
    // reaches 3 of them to each side, which is about 12 pixels of the full picture.
    const auto blur = static_cast<float>(samplerScale);

    Copy(picture, first);
    set("_pass", {0});
    set("_colorThreshold", {colorThreshold.r, colorThreshold.g, colorThreshold.b});
    Draw(first, second, m_Material);

    set("_pass", {1});
    set("_offsets", {0, blur});
    // The two temporaries swap roles at each step, because a pass can't read the texture that it
    // draws into. The finished glow ends up in `second`.
    Draw(second, first, m_Material);
    set("_offsets", {blur, 0});
    Draw(first, second, m_Material);

    set("_pass", {2});
    set("_bloomColor", {bloomColor.r, bloomColor.g, bloomColor.b});
    set("_bloomFactor", {bloomFactor});
    m_Material.SetTexture(GetPropertyID("_BlurTex"), second);
    Draw(picture, picture, m_Material);
    // Clears the slot, so that the material keeps no hold on the temporary between pictures.
    m_Material.SetTexture(GetPropertyID("_BlurTex"), nullptr);
}

}  // namespace hc
