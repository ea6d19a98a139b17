// An asset of any kind: an XML template of scene objects, an atlas, a texture, a sound, a text. Functions that load one
// kind return it as Loaded<T>. Those that load any kind return an Asset, which the caller then examines:
//
//     if (const auto picture = resources.GetResources("Texture/bg/harbour").As<Texture>()) ...
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/EnumNames.h"
#include "stage/objects/Ref.h"

namespace hc {

class AnimatorPlan;
class Atlas;
class Clip;
class Material;
class Mesh;
class SceneObject;
class Texture;
struct AudioClip;

// A table, a script, or the bytes of any other file.
struct TextAsset {
    std::string name;
    std::string text;
};

// Files of several kinds may have the same path. A request for Any returns the file whose kind is first in this
// enumeration.
enum class AssetKind { Any, Template, Atlas, Texture, Material, Mesh, AudioClip, Clip, AnimatorPlan, TextAsset };
HC_ENUM_NAMES(AssetKind, Any, Template, Atlas, Texture, Material, Mesh, AudioClip, Clip, AnimatorPlan, TextAsset)

template <class T>
constexpr AssetKind KindOfAsset() {
    if constexpr (std::is_same_v<T, SceneObject>) return AssetKind::Template;
    if constexpr (std::is_same_v<T, Atlas>) return AssetKind::Atlas;
    if constexpr (std::is_same_v<T, Texture>) return AssetKind::Texture;
    if constexpr (std::is_same_v<T, Material>) return AssetKind::Material;
    if constexpr (std::is_same_v<T, Mesh>) return AssetKind::Mesh;
    if constexpr (std::is_same_v<T, AudioClip>) return AssetKind::AudioClip;
    if constexpr (std::is_same_v<T, Clip>) return AssetKind::Clip;
    if constexpr (std::is_same_v<T, AnimatorPlan>) return AssetKind::AnimatorPlan;
    if constexpr (std::is_same_v<T, TextAsset>) return AssetKind::TextAsset;
    return AssetKind::Any;
}

// The result of loading an asset of type T: a SceneObject* for an XML template (keep it as a Ref), otherwise a
// shared_ptr. Only a material may be changed.
template <class T>
using Loaded = std::conditional_t<std::is_same_v<T, SceneObject>, SceneObject*,
                                  std::shared_ptr<std::conditional_t<std::is_same_v<T, Material>, T, const T>>>;

class Asset {
public:
    Asset() = default;  // empty
    Asset(std::string name, const SceneObject& original);
    template <class T>
    Asset(std::string name, std::shared_ptr<T> shared)
        : m_name(std::move(name)), m_kind(KindOfAsset<std::remove_const_t<T>>()), m_shared(std::move(shared)) {}

    // False if this is empty, or an XML template that was destroyed.
    explicit operator bool() const { return m_shared || original(); }
    // Returns the asset's file name, without folders and extension.
    const std::string& name() const { return m_name; }
    AssetKind kind() const { return m_kind; }
    bool Is(AssetKind wanted) const { return *this && (wanted == AssetKind::Any || wanted == m_kind); }

    // Returns nullptr if the asset is of another kind.
    template <class T>
    Loaded<T> As() const {
        static_assert(KindOfAsset<T>() != AssetKind::Any, "This is no kind of asset.");
        if constexpr (std::is_same_v<T, SceneObject>) {
            return original();
        } else {
            using Shared = typename Loaded<T>::element_type;
            if (m_kind != KindOfAsset<T>()) return nullptr;
            return std::static_pointer_cast<Shared>(std::const_pointer_cast<void>(m_shared));
        }
    }

private:
    SceneObject* original() const;

    std::string m_name;
    AssetKind m_kind = AssetKind::Any;
    Ref<SceneObject> m_original;
    std::shared_ptr<const void> m_shared;
};

}  // namespace hc
