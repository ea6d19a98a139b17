// A compiled shader program. Each kind of draw call has its own, with exactly the features that it needs. Without a
// graphics card, a branch in a shader saves nothing, so each pixel would pay for the unused features, too.
#pragma once

#include <compare>
#include <string>
#include <vector>

#include "base/Name.h"
#include "stage/draw/Shaders.h"
#include "stage/maths/Matrix4.h"

namespace hc {

class GlProgram {
public:
    // Texture units: the main texture has unit 0, and the material's other textures begin here.
    static constexpr int kFirstSlotUnit = 1;
    // The unit of the lightmap, and one that is free for uploading textures.
    static constexpr int kLightmapUnit = 14;
    static constexpr int kUploadUnit = 15;

    struct Kind {
        // SmoothEdges filters an image that is already drawn.
        enum class Look { Surface, Shadow, Outline, SmoothEdges };

        Look look = Look::Surface;
        std::string shader = "Unlit/Texture";  // only for surfaces
        bool isSkinned = false;
        bool isBillboard = false;
        bool hasPicture = false;
        bool staysSharp = false;       // for a widget's picture that may be squeezed in one direction
        bool isPremultiplied = false;  // a camera has drawn the main texture, so its colours are premultiplied
        bool hasLightmap = false;
        bool isClipped = false;

        std::string ToText() const;
        friend auto operator<=>(const Kind&, const Kind&) = default;
    };

    // Compiles and links the program. Throws Error with the driver's message if that fails.
    explicit GlProgram(const Kind& kind);
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    void Use() const;
    // These set a uniform of the program, which must be in use. A name that the shader doesn't use is ignored.
    void Set(const char* uniform, int value) const;
    void Set(const char* uniform, float value) const;
    void Set(const char* uniform, const Vector2& value) const;
    void Set(const char* uniform, const Vector3& value) const;
    void Set(const char* uniform, const Vector4& value) const;
    void Set(const char* uniform, const Matrix4& value) const;

    // A value that the shader takes from the material.
    struct Uniform {
        Name slot;
        int location;
        Vector4 ifMissing;
    };
    // A texture that the shader takes from the material.
    struct Sampler {
        Name slot;
        int unit;
    };
    const std::vector<Uniform>& values() const { return m_values; }
    const std::vector<Sampler>& samplers() const { return m_samplers; }
    static void SetValue(const Uniform& value, const Vector4& to);

private:
    void ListUniforms(const std::string& name, const Shader& shader);

    unsigned m_id = 0;
    std::vector<Uniform> m_values;
    std::vector<Sampler> m_samplers;
};

}  // namespace hc
