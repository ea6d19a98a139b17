// A shader made ready to draw with. A program has exactly what its call needs, and each kind of call has its own: every
// point pays for all that its program could do, since without a graphics card an "if" saves nothing.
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
    // The page that is shown has unit 0, and the material's other textures the next ones.
    static constexpr int kFirstSlotUnit = 1;
    // Then comes baked light, and the last one is free for loading.
    static constexpr int kLightmapUnit = 14;
    static constexpr int kUploadUnit = 15;

    struct Kind {
        enum class Look { Surface, Shadow, Outline };

        Look look = Look::Surface;
        std::string shader = "Unlit/Texture";  // a surface's own; all shadows look alike, and so do all outlines
        bool isSkinned = false;                // by its bones
        bool isBillboard = false;
        bool hasPicture = false;
        bool hasDrawnPage = false;  // a camera has drawn its texture
        bool hasLightmap = false;
        bool isClipped = false;

        std::string ToText() const;
        friend auto operator<=>(const Kind&, const Kind&) = default;
    };

    // Throws Error, with the driver's words, when it can't be built.
    explicit GlProgram(const Kind& kind);
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    void Use() const;
    // For the program in use. A name that the shader doesn't use is ignored.
    void Set(const char* uniform, int value) const;
    void Set(const char* uniform, float value) const;
    void Set(const char* uniform, const Vector2& value) const;
    void Set(const char* uniform, const Vector3& value) const;
    void Set(const char* uniform, const Vector4& value) const;
    void Set(const char* uniform, const Matrix4& value) const;

    // What it wants from the material.
    struct Uniform {
        Name slot;
        int location;
        Vector4 ifMissing;
    };
    struct Sampler {
        Name slot;
        int unit;
    };
    const std::vector<Uniform>& values() const { return m_values; }
    const std::vector<Sampler>& samplers() const { return m_samplers; }
    static void SetValue(const Uniform& value, const Vector4& to);

private:
    void ListSlots(const std::string& name, const Shader& shader);

    unsigned m_id = 0;
    std::vector<Uniform> m_values;
    std::vector<Sampler> m_samplers;
};

}  // namespace hc
