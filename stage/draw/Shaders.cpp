#include "stage/draw/Shaders.h"

namespace hc {

Shaders::Shaders() {
    const std::vector<Shader::Default> white = {{Name("_Color"), {1, 1, 1, 1}}};

    const std::string texture = "return MainTexture();";
    Define("Unlit/Texture", {.surface = texture, .defaults = white});
    Define("Unlit/Color", {.surface = "return v_colour * _Color;", .defaults = white});
    Define("Unlit/Add", {.surface = texture, .isAdded = true, .defaults = white});
    Define("UI/Widget", {.surface = texture, .hasPages = true, .defaults = white});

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
        // Flat looks show more of what stands behind: here, of a bright hall.
        float flatness = pow(1.0 - max(dot(normal, toEye), 0.0), 4.0);
        vec3 shine = u_light * (0.22 * pow(mirrored, 24.0) + 0.10 * pow(mirrored, 4.0)) + u_ambient * 0.35 * flatness;
        return vec4(Lit(colour.rgb) + shine, colour.a);)",
                         .defaults = white});

    // Figures are small on a phone: two tones of light, softly parted, and a rim that lifts them off the floor.
    const std::string toon = R"(
        vec4 colour = MainTexture();
        vec3 normal = normalize(v_normal);
        vec3 toEye = normalize(u_eye - v_position);
        float lit = smoothstep(0.42, 0.62, dot(normal, u_toLight) * 0.5 + 0.5);
        vec3 tone = u_ambient * mix(SHADE, vec3(1.0), lit) + u_light * (0.1 + 0.75 * lit);
        float rim = smoothstep(0.62, 0.95, 1.0 - max(dot(normal, toEye), 0.0)) * (0.4 + 0.6 * max(normal.y, 0.0));
        return vec4(colour.rgb * tone + u_light * rim * 0.3, colour.a);)";
    const auto withShade = [&](const char* shade) { return "const vec3 SHADE = " + std::string(shade) + ";" + toon; };
    Define("Toon/Basic", {.surface = withShade("vec3(0.74, 0.76, 0.86)"), .defaults = white});
    // Skin stays warm where the light doesn't reach.
    Define("Toon/Skin", {.surface = withShade("vec3(0.90, 0.72, 0.70)"), .defaults = white});
}

const Shader* Shaders::Find(std::string_view name) const {
    if (IsGrey(name)) name.remove_suffix(std::string_view("-Grey").size());
    return m_shaders.Find(name);
}

void Shaders::Define(std::string_view name, Shader shader) {
    m_shaders.InsertLast(std::string(name), std::move(shader));
}

}  // namespace hc
