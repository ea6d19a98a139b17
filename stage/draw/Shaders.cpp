#include "stage/draw/Shaders.h"

namespace hc {

Shaders::Shaders() {
    const std::vector<Shader::Default> white = {{Name("_Color"), {1, 1, 1, 1}}};

    const std::string texture = "return MainTexture();";
    Define("Unlit/Texture", {.surface = texture, .defaults = white});
    // Mixes in some of the texture, since a figure in plain white would look like a hole in the image.
    Define("Unlit/Color", {.surface = R"(
        vec4 colour = v_colour * _Color;
    #ifdef HAS_PICTURE
        colour.rgb = mix(colour.rgb, texture(u_page, v_uv).rgb, 0.4);
    #endif
        return colour;)",
                           .defaults = white});
    Define("Unlit/Add", {.surface = texture, .isAdditive = true, .defaults = white});
    Define("UI/Widget", {.surface = texture, .isWidget = true, .defaults = white});

    const std::string lit = R"(
        vec4 colour = MainTexture();
        return vec4(Lit(colour.rgb), colour.a);)";
    Define("Lit/Texture", {.surface = lit, .defaults = white});
    Define("Lit/CutOut", {.surface = R"(
        vec4 colour = MainTexture();
        if (colour.a < 0.5) discard;
        return vec4(Lit(colour.rgb), 1.0);)",
                          .defaults = white});
    Define("Lit/Gloss", {.surface = R"(
        vec4 colour = MainTexture();
        vec3 normal = normalize(v_normal);
        vec3 toEye = normalize(u_eye - v_position);
        float mirrored = max(dot(reflect(-toEye, normal), u_toLight), 0.0);
        // Seen at a flat angle, a surface reflects more of its surroundings: here, of a bright hall.
        float flatness = pow(1.0 - max(dot(normal, toEye), 0.0), 4.0);
        vec3 shine = u_light * (0.22 * pow(mirrored, 24.0) + 0.10 * pow(mirrored, 4.0)) + u_ambient * 0.35 * flatness;
        return vec4(Lit(colour.rgb) + shine, colour.a);)",
                         .defaults = white});

    // Figures are small on a phone, so they get two tones, and a bright rim that sets them off from the floor. A low
    // sun would leave faces dark, so the tones are computed for a light that is closer to the camera. Both have the
    // colour of the scene's light, and neither is brighter than the texture.
    const std::string toon = R"(
        vec4 colour = MainTexture();
        vec3 tone = u_lit * mix(SHADE, vec3(0.93 + 0.07 * v_tones.x), smoothstep(0.08, 0.22, v_tones.x));
        float rim = smoothstep(u_rim.w, u_rim.w + 0.15, v_tones.y) * v_tones.z;
        return vec4(mix(colour.rgb * tone, vec3(1.0, 0.95, 0.85), min(rim * u_rim.rgb, 1.0)), colour.a);)";
    const auto withShade = [&](const char* shade, float greySaturation) {
        return Shader{.surface = "const vec3 SHADE = " + std::string(shade) + ";" + toon,
                      .isFigure = true,
                      .greySaturation = greySaturation,
                      .defaults = white};
    };
    Define("Toon/Basic", withShade("vec3(0.66, 0.68, 0.82)", 0.6f));
    // Skin stays warm in the shade. In its "-Grey" variant it keeps its colour.
    Define("Toon/Skin", withShade("vec3(0.82, 0.68, 0.68)", 1));
}

const Shader* Shaders::Find(std::string_view name) const {
    if (IsGrey(name)) name.remove_suffix(std::string_view("-Grey").size());
    return m_shaders.Find(name);
}

void Shaders::Define(std::string_view name, Shader shader) {
    m_shaders.InsertOrAssign(std::string(name), std::move(shader));
}

}  // namespace hc
