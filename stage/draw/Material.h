// The appearance of a surface: the name of a shader (Shaders.h), and the textures and values that the shader uses.
// Renderers can share a material, or have their own copy.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Name.h"
#include "stage/maths/Vector.h"

namespace hc {

class Texture;

class Material {
public:
    // Lower queues are drawn first. A queue has no other effect.
    static constexpr int kOpaqueQueue = 2000;
    static constexpr int kShadowQueue = 2400;
    static constexpr int kBlendedQueue = 3000;

    std::string name;
    std::string shader = "Unlit/Texture";
    int renderQueue = kOpaqueQueue;
    // Whether the background shows through. Within a queue such materials are drawn from far to near. Widgets are
    // always blended.
    bool isBlended = false;
    // The part of "_MainTex" that a mesh shows: its uv times the scale, plus the offset.
    Vector2 textureScale = {1, 1};
    Vector2 textureOffset;

    // Returns nullptr if the slot isn't set. The main texture is in "_MainTex".
    const std::shared_ptr<const Texture>& texture(Name slot) const { return Get(m_textures, slot); }
    void SetTexture(Name slot, std::shared_ptr<const Texture> texture) { Set(m_textures, slot, std::move(texture)); }
    // Values are numbers, vectors and colours. value() returns zeros if the slot isn't set, and FindValue() nullptr.
    const Vector4& value(Name slot) const { return Get(m_values, slot); }
    const Vector4* FindValue(Name slot) const { return Find(m_values, slot); }
    void SetValue(Name slot, const Vector4& value) { Set(m_values, slot, value); }

    template <class T>
    struct Entry {
        Name slot;
        T value;

        friend bool operator==(const Entry&, const Entry&) = default;
    };
    const std::vector<Entry<std::shared_ptr<const Texture>>>& textures() const { return m_textures; }
    const std::vector<Entry<Vector4>>& values() const { return m_values; }

private:
    friend class FrameRecord;

    template <class T>
    static const T* Find(const std::vector<Entry<T>>& list, Name slot) {
        for (const Entry<T>& entry : list) {
            if (entry.slot == slot) return &entry.value;
        }
        return nullptr;
    }
    template <class T>
    static const T& Get(const std::vector<Entry<T>>& list, Name slot) {
        static const T none = {};
        const T* const value = Find(list, slot);
        return value ? *value : none;
    }
    template <class T>
    static void Set(std::vector<Entry<T>>& list, Name slot, T value) {
        for (Entry<T>& entry : list) {
            if (entry.slot == slot) {
                entry.value = std::move(value);
                return;
            }
        }
        list.push_back({slot, std::move(value)});
    }

    std::vector<Entry<std::shared_ptr<const Texture>>> m_textures;
    std::vector<Entry<Vector4>> m_values;
};

}  // namespace hc
