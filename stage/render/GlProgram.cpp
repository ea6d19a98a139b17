/*
 * Builds one OpenGL ES 3 program for one variant of a shader and sets its uniforms. The
 * constructor turns the flags of a Kind into #define lines, puts them before a vertex text shared
 * by all looks and a fragment text chosen by the look, then compiles and links the two. Afterwards
 * it makes the program current and lists the uniforms beginning with an underscore, giving a
 * texture unit to each sampler and a default to each vec4. Use() has to come before Set() and
 * SetValue(), since both write to whichever program is current. Building fails by throwing an
 * Error that carries the driver's log.
 */
#include "stage/render/GlProgram.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace {

// The blocks run in order, each changing v_position before gl_Position is computed from it.
// Skinned vertices skip the instance matrix for their position, but outlines still take the size
// from a_worldX, and shadows the object's origin from a_worldX.w and a_worldZ.w, so attributes 5
// to 7 need values there too. A shadow slides each vertex along the light until it meets the
// ground: at height 2 with the light direction (0.6, 0.8, 0), it moves by 2 / 0.8 = 2.5 times that
// direction, thus 1.5 sideways and 2 down.
constexpr const char* kVertexText = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec2 a_uv2;
layout(location = 3) in vec4 a_colour;
layout(location = 4) in vec3 a_normal;
// The first three rows of the matrix from mesh to world space. They are different for each instance.
layout(location = 5) in vec4 a_worldX;
layout(location = 6) in vec4 a_worldY;
layout(location = 7) in vec4 a_worldZ;

uniform mat4 u_toClip;
uniform vec4 u_textureScaleAndOffset;
#if defined(FACES_CAMERA) || defined(IS_OUTLINE) || defined(IS_FIGURE)
uniform vec3 u_eye;
#endif

out vec3 v_position;
out vec3 v_normal;
out vec2 v_uv;
out vec4 v_colour;
#ifdef HAS_LIGHTMAP
uniform vec4 u_lightmapScaleOffset;
out vec2 v_uv2;
#endif

#ifdef IS_FIGURE
uniform vec3 u_toLight;
uniform vec3 u_toFigureLight;
// Computed for each vertex, since the triangles of figures are small. x: how far the surface faces the figures' light.
// y: 0 where it faces the camera, 1 at the silhouette. z: how far it faces the scene's light.
out vec3 v_tones;
#endif
#ifdef IS_OUTLINE
uniform vec4 _Outline;
uniform float u_leastLine;  // the outline's minimum width in pixels
uniform float u_margin;     // makes the outline so many pixels wider
#endif
#ifdef IS_SHADOW
uniform vec4 u_shadowLight;  // xyz: the direction to the light; w: the height of the ground
uniform float u_shadowFallOff;
out float v_height;
out float v_strength;
#endif

void main() {
    vec4 position = vec4(a_position, 1.0);
#ifdef IS_SKINNED
    // Skinned vertices are already in world space.
    v_position = a_position;
    v_normal = a_normal;
#else
    v_position = vec3(dot(a_worldX, position), dot(a_worldY, position), dot(a_worldZ, position));
    // The cofactor matrix keeps normals perpendicular when a mesh is stretched.
    v_normal = vec3(dot(cross(a_worldY.xyz, a_worldZ.xyz), a_normal), dot(cross(a_worldZ.xyz, a_worldX.xyz), a_normal),
                    dot(cross(a_worldX.xyz, a_worldY.xyz), a_normal));
#endif
#ifdef FACES_CAMERA
    vec3 toEye = normalize(u_eye - v_position);
    if (dot(a_normal, a_normal) > 0.1) {
        v_position += normalize(cross(a_normal, toEye)) * a_uv2.x;
    } else {
        // The rows of u_toClip are the camera's axes. Its y axis points down, since images are drawn upside down.
        vec3 right = normalize(vec3(u_toClip[0].x, u_toClip[1].x, u_toClip[2].x));
        vec3 down = normalize(vec3(u_toClip[0].y, u_toClip[1].y, u_toClip[2].y));
        v_position += right * a_uv2.x - down * a_uv2.y;
    }
    v_normal = toEye;
#endif
#ifdef IS_OUTLINE
    // The size of a pixel at this distance, on a screen of 720 rows.
    float zoom = length(vec3(u_toClip[0].y, u_toClip[1].y, u_toClip[2].y));
    float pixel = (u_toClip * vec4(v_position, 1.0)).w / (360.0 * zoom);
    // Near the silhouette of the mesh, normals may point partly away from the camera. So the vertex is moved further
    // there, or the outline would have gaps. It is also moved a little away from the camera, or dots would show in
    // every fold. It moves along the line of sight, so that it stays at the same pixel.
    vec3 outwards = normalize(v_normal);
    vec3 away = normalize(v_position - u_eye);
    float size = length(a_worldX.xyz);
    float seen = length(cross(outwards, away));
    float width = max(_Outline.w * size, u_leastLine * pixel) + u_margin * pixel;
    v_position += outwards * (width / max(seen, 0.5)) + away * (0.022 * size);
#endif
#ifdef IS_SHADOW
    v_height = v_position.y - u_shadowLight.w;
    v_position -= u_shadowLight.xyz * (max(v_height, 0.0) / u_shadowLight.y);
    v_strength = 1.0 - u_shadowFallOff * distance(v_position.xz, vec2(a_worldX.w, a_worldZ.w));
    // Lifts the shadow slightly above the ground. At the same depth, the two would flicker (z-fighting).
    v_position.y = u_shadowLight.w + 0.015;
#endif
#ifdef IS_FIGURE
    vec3 facing = normalize(v_normal);
    vec3 toViewer = normalize(u_eye - v_position);
    vec3 key = normalize(u_toFigureLight + toViewer * 1.1 + vec3(0.0, 0.25, 0.0));
    v_tones = vec3(dot(facing, key), 1.0 - dot(facing, toViewer), max(dot(facing, u_toLight), 0.0));
#endif
    v_uv = a_uv * u_textureScaleAndOffset.xy + u_textureScaleAndOffset.zw;
    v_colour = a_colour;
#ifdef HAS_LIGHTMAP
    v_uv2 = a_uv2 * u_lightmapScaleOffset.xy + u_lightmapScaleOffset.zw;
#endif
    gl_Position = u_toClip * vec4(v_position, 1.0);
}
)";

// The vertex stage flattens the mesh, so v_height carries the height from before that. Strength
// falls with the distance from the object's origin: with a fall-off of 0.5, the shadow has half
// its alpha at distance 1 and is discarded from distance 2 on.
constexpr const char* kShadowText = R"(
in float v_height;
in float v_strength;
uniform vec4 u_shadowColour;
out vec4 o_colour;

void main() {
    // The ground casts no shadow, nor does anything below it.
    if (v_height < 0.004 || v_strength <= 0.0) discard;
    o_colour = vec4(u_shadowColour.rgb, u_shadowColour.a * v_strength);
}
)";

// Both stages declare _Outline, which makes it a single uniform of the program: rgb is the colour
// used here, w the width used by the vertex stage. Its type and precision have to agree in the two
// texts, or linking fails.
constexpr const char* kOutlineText = R"(
uniform vec4 _Outline;
out vec4 o_colour;

void main() {
    o_colour = vec4(_Outline.rgb, 1.0);
}
)";

// Morphological antialiasing. An edge that is nearly horizontal or vertical looks like a staircase. The filter finds
// the ends of the step to which the pixel belongs. So it knows how much of the pixel lies beyond the true, straight
// edge, and mixes in as much of the next pixel.
constexpr const char* kSmoothEdgesText = R"(
uniform sampler2D u_page;  // a copy of the image
out vec4 o_colour;

// Reads a single pixel. For a software renderer, that is less work than to interpolate between pixels.
vec4 At(ivec2 offset) {
    return texelFetch(u_page, clamp(ivec2(gl_FragCoord.xy) + offset, ivec2(0), textureSize(u_page, 0) - 1), 0);
}
float BrightnessAt(ivec2 offset) { return dot(At(offset), vec4(0.3, 0.59, 0.11, 0.5)); }

void main() {
    float here = BrightnessAt(ivec2(0));
    float up = BrightnessAt(ivec2(0, -1)), down = BrightnessAt(ivec2(0, 1));
    float left = BrightnessAt(ivec2(-1, 0)), right = BrightnessAt(ivec2(1, 0));
    bool isFlat = max(abs(up - here), abs(down - here)) > max(abs(left - here), abs(right - here));
    float before = isFlat ? up : left, after = isFlat ? down : right;
    bool isBefore = abs(before - here) > abs(after - here);
    float beyond = isBefore ? before : after;
    float contrast = abs(beyond - here);
    bool isEdge = contrast > 0.1;
    ivec2 along = isFlat ? ivec2(1, 0) : ivec2(0, 1);
    ivec2 across = isBefore ? -along.yx : along.yx;

    // The step ends where the mean of its two sides changes.
    float mean = (here + beyond) / 2.0, change = contrast / 4.0;
    int back = 0, ahead = 0;
    float backEnd = 0.0, aheadEnd = 0.0;
    for (int i = 0; i < 10 && isEdge; ++i) {
        bool goesBack = abs(backEnd) < change, goesAhead = abs(aheadEnd) < change;
        if (!goesBack && !goesAhead) break;
        back += int(goesBack);
        ahead += int(goesAhead);
        backEnd = (BrightnessAt(-along * back) + BrightnessAt(across - along * back)) / 2.0 - mean;
        aheadEnd = (BrightnessAt(along * ahead) + BrightnessAt(across + along * ahead)) / 2.0 - mean;
    }
    // In one half of the step, this pixel changes. In the other half, the pixel beyond the edge does.
    float end = back < ahead ? backEnd : aheadEnd;
    bool isCovered = abs(end) >= change && (end < 0.0) != (here < mean);
    float covered = isCovered ? 0.5 - float(min(back, ahead)) / float(back + ahead) : 0.0;
    // Thin lines and diagonal edges have no long steps, so they are blurred a little.
    float alone = abs((up + down + left + right) / 4.0 - here) / contrast;
    o_colour = isEdge ? mix(At(ivec2(0)), At(across), max(covered, 0.4 * alone * alone)) : At(ivec2(0));
}
)";

// Declares what a shader's own surface text may use, above all MainTexture() and Lit(). With
// STAYS_SHARP, a picture that is reduced 4 times in x and not at all in y has stepX scaled by 1/4,
// so the full-size mipmap is read instead of the one for 4 times. A lightmap replaces the computed
// light entirely, and its factor 2 means that a stored 0.5 leaves the colour as it is. Otherwise,
// the ambient light ranges from 0.7 on surfaces facing down to 1 on those facing up.
constexpr const char* kSurfaceHead = R"(
in vec3 v_position;
in vec3 v_normal;
in vec2 v_uv;
in vec4 v_colour;

uniform vec4 _Color;
uniform sampler2D u_page;
uniform vec3 u_eye;
uniform vec3 u_toLight;
uniform vec3 u_light;
uniform vec3 u_ambient;
#ifdef IS_FIGURE
in vec3 v_tones;
uniform vec3 u_lit;
uniform vec4 u_rim;
#endif
out vec4 o_colour;

vec4 MainTexture() {
#ifndef HAS_PICTURE
    vec4 colour = vec4(1.0);
#elif defined(STAYS_SHARP)
    // Chooses the mipmap by the direction in which the picture is reduced less. So a picture that is squeezed in only
    // one direction stays sharp.
    vec2 size = vec2(textureSize(u_page, 0));
    vec2 stepX = dFdx(v_uv);
    vec2 stepY = dFdy(v_uv);
    float x = max(length(stepX * size), 1e-6);
    float y = max(length(stepY * size), 1e-6);
    float less = min(x, y);
    vec4 colour = textureGrad(u_page, v_uv, stepX * (less / x), stepY * (less / y));
#else
    vec4 colour = texture(u_page, v_uv);
#endif
#ifdef IS_PREMULTIPLIED
    // An image that a camera has drawn over a transparent background has premultiplied alpha. This undoes it.
    if (colour.a > 0.0) colour.rgb /= colour.a;
#endif
    return colour * v_colour * _Color;
}

#ifdef HAS_LIGHTMAP
uniform sampler2D u_lightmap;
in vec2 v_uv2;
#endif

vec3 Lit(vec3 colour) {
#ifdef HAS_LIGHTMAP
    return colour * texture(u_lightmap, v_uv2).rgb * 2.0;
#endif
    vec3 normal = normalize(v_normal);
    return colour * (u_ambient * (0.85 + 0.15 * normal.y) + u_light * max(dot(normal, u_toLight), 0.0));
}
)";

// Has to follow the definition of Surface(), which it calls. The clip region spans -1 to 1 on both
// axes, so `inside` is 0 at its border and negative beyond, where the clamp makes the alpha 0.
// With a softness of 0.2, a point at 0.9 has 0.1 left to the border and gets half its alpha. The
// lower limit of the softness avoids a division by zero for hard borders.
constexpr const char* kSurfaceTail = R"(
#ifdef IS_CLIPPED
uniform mat4 u_toClipRegion;
uniform vec2 u_clipSoftness;
#endif

void main() {
    o_colour = Surface();
#ifdef IS_GREY
    o_colour.rgb = mix(vec3(dot(o_colour.rgb, vec3(0.3, 0.59, 0.11))), o_colour.rgb, GREY_SATURATION);
    // If the grey variant of a shader keeps some colour, it also darkens the image a little. It darkens blue most, or
    // skin would look ill.
    if (GREY_SATURATION > 0.0) o_colour.rgb *= vec3(0.86, 0.84, 0.82);
#endif
#ifdef IS_CLIPPED
    vec2 inside = 1.0 - abs((u_toClipRegion * vec4(v_position, 1.0)).xy);
    vec2 seen = clamp(inside / max(u_clipSoftness, vec2(1e-5)), 0.0, 1.0);
    o_colour.a *= seen.x * seen.y;
#endif
}
)";

// Compiles one stage and returns its id, which the caller has to delete. On failure, it deletes
// the shader itself and throws. `name` serves only for the message.
GLuint Compile(GLenum stage, const std::string& name, const std::string& text) {
    const GLuint id = glCreateShader(stage);
    const char* const source = text.c_str();
    glShaderSource(id, 1, &source, nullptr);
    glCompileShader(id);
    GLint isFine = 0;
    glGetShaderiv(id, GL_COMPILE_STATUS, &isFine);
    if (isFine) return id;
    // Starts as an empty string, so the message can still be built if the driver writes no log.
    // Longer logs are cut to 999 characters.
    char words[1000] = "";
    glGetShaderInfoLog(id, sizeof words, nullptr, words);
    // The log must be read before this, since it goes away with the shader.
    glDeleteShader(id);
    throw Error(Format("The shader {0} can't be built: {1}", name, std::string_view(words)));
}

}  // namespace

// Describes the kind for error messages. The special looks have fixed fragment texts, so the
// shader's name is left out for them, as in "shadow with bones". Flags such as hasPicture or
// isClipped aren't mentioned, so different kinds can have the same text, and it can't serve as a
// key.
std::string GlProgram::Kind::ToText() const {
    std::string text = look == Look::Shadow        ? "shadow"
                       : look == Look::Outline     ? "outline"
                       : look == Look::SmoothEdges ? "smooth edges"
                                                   : shader;
    if (isSkinned) text += " with bones";
    if (isBillboard) text += " of particles";
    return text;
}

// Needs a current OpenGL context, and leaves the new program current. Callers that remember which
// program is in use have to take that into account.
GlProgram::GlProgram(const Kind& kind) {
    const Shader* known = Shaders::Instance().Find(kind.shader);
    if (!known) {
        // An unknown name is reported but doesn't stop the drawing. The plain shader takes its
        // place, so that one has to be registered.
        Debug::LogErrorFormat("There is no shader \"{0}\".", kind.shader);
        known = Shaders::Instance().Find("Unlit/Texture");
    }
    const Shader& shader = *known;
    // GLSL accepts #version only at the very start, so everything else is appended to this.
    // Fragment shaders have no default precision for floats. Stating the same one for both stages
    // also lets them share uniforms such as _Outline.
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    // The texts test whether a name is defined, not its value, so an unwanted flag must be left
    // out rather than defined as 0.
    const auto define = [&](bool isWanted, const char* name) {
        if (isWanted) head += Format("#define {0}\n", name);
    };
    define(kind.look == Kind::Look::Shadow, "IS_SHADOW");
    define(kind.look == Kind::Look::Outline, "IS_OUTLINE");
    define(kind.isSkinned, "IS_SKINNED");
    define(kind.isBillboard, "FACES_CAMERA");
    define(kind.hasPicture, "HAS_PICTURE");
    define(kind.isPremultiplied, "IS_PREMULTIPLIED");
    define(kind.hasLightmap, "HAS_LIGHTMAP");
    define(kind.isClipped, "IS_CLIPPED");
    define(kind.staysSharp, "STAYS_SHARP");
    // Only the Surface look reads v_tones. Shadows and outlines of figures would compute it for
    // nothing.
    define(shader.isFigure && kind.look == Kind::Look::Surface, "IS_FIGURE");
    // The saturation is written with decimals because GLSL ES doesn't convert integers to floats:
    // a bare 0 couldn't be compared with 0.0. Values below 0.005 become 0.00, which means fully
    // grey.
    if (Shaders::IsGrey(kind.shader))
        head += Format("#define IS_GREY\n#define GREY_SATURATION {0:F2}\n", shader.greySaturation);
    // For the Surface look, the shader's declarations go outside any function, and its surface
    // text becomes the body of Surface(), so it has to return a vec4. The other looks ignore both.
    const std::string surface =
        kind.look == Kind::Look::Shadow    ? kShadowText
        : kind.look == Kind::Look::Outline ? kOutlineText
        : kind.look == Kind::Look::SmoothEdges
            ? kSmoothEdgesText
            : kSurfaceHead + shader.declarations + "\nvec4 Surface() {" + shader.surface + "\n}\n" + kSurfaceTail;
    const std::string name = kind.ToText();
    // Both stages get the same head. Their inputs and outputs depend on the same #ifdefs, so
    // different flags could leave an input such as v_uv2 without its output.
    const GLuint vertex = Compile(GL_VERTEX_SHADER, name, head + kVertexText);
    GLuint fragment = 0;
    try {
        fragment = Compile(GL_FRAGMENT_SHADER, name, head + surface);
    } catch (...) {
        // Compile() has already deleted the fragment shader that failed, so only the vertex shader
        // is left to release.
        glDeleteShader(vertex);
        throw;
    }
    m_id = glCreateProgram();
    glAttachShader(m_id, vertex);
    glAttachShader(m_id, fragment);
    glLinkProgram(m_id);
    // OpenGL keeps attached shaders until the program is deleted, so from here on the program
    // alone has to be managed.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isFine = 0;
    glGetProgramiv(m_id, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char words[1000] = "";
        glGetProgramInfoLog(m_id, sizeof words, nullptr, words);
        // The destructor doesn't run for an object whose constructor throws, so the program is
        // deleted here.
        glDeleteProgram(m_id);
        throw Error(Format("The shader {0} can't be linked: {1}", name, std::string_view(words)));
    }

    // The glUniform calls below act on the current program, so this has to come first.
    Use();
    // A program remembers its sampler units, so setting them once is enough. Without HAS_LIGHTMAP
    // the uniform doesn't exist, and the call has no effect. u_page isn't set here and so starts
    // at unit 0, as each sampler does after linking.
    Set("u_lightmap", kLightmapUnit);
    ListUniforms(name, shader);
}

// The context has to be current here as well.
GlProgram::~GlProgram() {
    glDeleteProgram(m_id);
}

// Lists the uniforms that the material fills. Their names begin with an underscore.
void GlProgram::ListUniforms(const std::string& name, const Shader& shader) {
    // Counts only active uniforms. One that is declared but doesn't affect the result, such as an
    // unused _Color, may be removed by the linker and then gets no entry.
    GLint count = 0;
    glGetProgramiv(m_id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[200] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(m_id, i, sizeof text, nullptr, &size, &type, text);
        // The uniforms beginning with u_ are skipped, as they are set by name through Set().
        if (text[0] != '_') continue;
        const Name slot{std::string_view(text)};
        // The index i isn't a location, so the location has to be looked up separately.
        const GLint place = glGetUniformLocation(m_id, text);
        if (type == GL_SAMPLER_2D) {
            // Samplers get consecutive units in the order in which the driver lists them: the
            // first gets kFirstSlotUnit, the second the one after it. They have to stay below
            // kLightmapUnit, or a material's texture would take the lightmap's place.
            const int unit = kFirstSlotUnit + static_cast<int>(m_samplers.size());
            if (unit >= kLightmapUnit) throw Error("The shader " + name + " has too many textures.");
            m_samplers.push_back({slot, unit});
            glUniform1i(place, unit);
        } else if (type == GL_FLOAT_VEC4) {
            const auto known = std::find_if(shader.defaults.begin(), shader.defaults.end(),
                                            [&](const Shader::Default& entry) { return entry.slot == slot; });
            // Only remembers the default and the location, and uploads nothing. A slot without a
            // default in the shader gets a default-constructed Vector4.
            m_values.push_back({slot, place, known == shader.defaults.end() ? Vector4() : known->value});
        } else {
            throw Error(Format("The shader's uniform \"{0}\" must be a vec4 or a sampler2D.", std::string_view(text)));
        }
    }
}

void GlProgram::Use() const {
    glUseProgram(m_id);
}

// The location is looked up on every call. If this variant lacks the uniform, the location is -1
// and OpenGL ignores the call, so callers needn't know which flags the program was built with.
void GlProgram::Set(const char* uniform, int value) const {
    glUniform1i(glGetUniformLocation(m_id, uniform), value);
}
// The argument's type picks the overload, and OpenGL rejects an integer for a float uniform. So a
// whole number for a uniform such as u_leastLine has to be written as 1.0f, not 1.
void GlProgram::Set(const char* uniform, float value) const {
    glUniform1f(glGetUniformLocation(m_id, uniform), value);
}
// Passes the address of the first component, as the overloads for Vector3 and Vector4 do. This
// relies on the components lying next to each other as floats, in order.
void GlProgram::Set(const char* uniform, const Vector2& value) const {
    glUniform2fv(glGetUniformLocation(m_id, uniform), 1, &value.x);
}
void GlProgram::Set(const char* uniform, const Vector3& value) const {
    glUniform3fv(glGetUniformLocation(m_id, uniform), 1, &value.x);
}
void GlProgram::Set(const char* uniform, const Vector4& value) const {
    glUniform4fv(glGetUniformLocation(m_id, uniform), 1, &value.x);
}
// GL_FALSE means that the 16 numbers are read column by column, so value.m has to hold them in
// that order.
void GlProgram::Set(const char* uniform, const Matrix4& value) const {
    glUniformMatrix4fv(glGetUniformLocation(m_id, uniform), 1, GL_FALSE, value.m.data());
}
// Uses the location found by ListUniforms(), which saves the lookup by name. Locations differ
// between programs, so `value` has to come from this one.
void GlProgram::SetValue(const Uniform& value, const Vector4& to) {
    glUniform4fv(value.location, 1, &to.x);
}

}  // namespace hc
