// Textures, materials, meshes and sounds by their path, whatever its case: each is read when it is first asked for, and then
// shared by all. Below the folders that the program names, "Court/Wood" is
//
//     Court/Wood.png, .jpg     a texture
//     Court/Wood.material      an XML text; what begins with "_" fills a slot, with numbers, a colour or a texture:
//                                  <material shader="Lit/Gloss" _MainTex="Court/Wood" _Color="#FFEEDD"/>
//     Court/Wood.obj           a mesh, as drawing programs write it
//     Court/Wood.mesh          a mesh that may have bones (figures/MeshFile.h)
//     Court/Wood.atlas         the sprites in the texture of that name (widgets/Atlas.h)
//     Court/Wood.wav           a sound
//
// "Shape/Cube" and its like (Shapes.h) are meshes that need no file.
//
// In templates, members of components name them by these paths.
#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "base/Text.h"
#include "base/TypeText.h"
#include "stage/draw/Material.h"
#include "stage/draw/Mesh.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"

namespace hc {

class Atlas;
struct AudioClip;

class Assets : public Singleton<Assets> {
public:
    // Not inline: whoever asks for the instance would compile all caches again.
    Assets();
    ~Assets();

    void AddFolder(const std::filesystem::path& folder);
    // A single one, under a name with its ending. The first of a name counts.
    void AddFile(std::string_view name, const std::filesystem::path& file);
    // A file in memory that stands in for any other of that name, until it is taken away again. Whoever holds what was
    // read before keeps that.
    void Override(std::string_view name, const std::shared_ptr<const std::string>& content);
    void RemoveOverride(std::string_view name, const std::shared_ptr<const std::string>& content);

    // These throw MissingError when there is none, and FormatError when its file is broken.
    std::shared_ptr<const Texture> texture(std::string_view path);
    std::shared_ptr<Material> material(std::string_view path);
    std::shared_ptr<const Mesh> mesh(std::string_view path);
    std::shared_ptr<const Atlas> atlas(std::string_view path);
    std::shared_ptr<const AudioClip> sound(std::string_view path);

    // Begins to decode the textures of a material on other threads, and tells whether there were any left to read.
    // What is wrong with them is told to whoever asks for them.
    bool ReadAhead(std::string_view material);
    // The same for a long sound. It stays in memory only as long as somebody holds this, or plays it.
    std::shared_ptr<const void> ReadSoundAhead(std::string_view path);

    // Files of other kinds: T::kExtension is their ending, and T::Read(path, content) makes one.
    template <class T>
    std::shared_ptr<const T> file(std::string_view path) {
        return std::static_pointer_cast<const T>(
            FindFile(path, T::kExtension,
                     [](const std::string& name, const std::string& content) -> std::shared_ptr<const void> {
                         return T::Read(name, content);
                     }));
    }

    // For what the program makes itself, in place of any other.
    void Add(std::string_view path, std::shared_ptr<Material> made);
    void Add(std::string_view path, std::shared_ptr<const Mesh> made);
    void Add(std::string_view path, std::shared_ptr<const Atlas> made);
    template <class T>
    void Add(std::string_view path, std::shared_ptr<const T> made) {
        m_others.GetOrAdd(T::kExtension).InsertLast(ToLower(path), std::move(made));
    }
    void Add(std::string_view path, std::shared_ptr<const AudioClip> made);

    // Lets go of what nobody holds any more.
    void ForgetUnused();
    // Lets go of all, since files may be others now (FileOverrides.h). Whoever holds something keeps it.
    void ForgetAll();

private:
    template <class T>
    using Cache = OrderedMap<std::string, std::shared_ptr<T>>;
    template <class T, class Read>
    std::shared_ptr<T> Find(Cache<T>& cache, const char* kind, std::string_view path,
                            std::initializer_list<const char*> endings, Read read);
    std::shared_ptr<const void> FindFile(std::string_view path, const char* ending,
                                         std::shared_ptr<const void> (*read)(const std::string&, const std::string&));
    std::optional<std::string> ReadContent(const std::string& name) const;
    void Forget(const std::string& name);

    std::multimap<std::string, std::shared_ptr<const std::string>> m_overrides;
    OrderedMap<std::string, std::filesystem::path> m_files;  // by path in lower case, with the ending
    std::map<std::string, std::future<Picture>> m_decoding;
    std::map<std::string, std::weak_ptr<const std::shared_future<std::shared_ptr<const AudioClip>>>> m_longSounds;
    Cache<const Texture> m_textures;
    Cache<Material> m_materials;
    Cache<const Mesh> m_meshes;
    Cache<const Atlas> m_atlases;
    OrderedMap<std::string, Cache<const void>> m_others;  // by their ending
    Cache<const AudioClip> m_sounds;
};

namespace detail {
template <class T, auto find>
struct AssetText {
    static std::string Write(const std::shared_ptr<T>& asset) { return asset ? asset->name : std::string(); }
    static std::shared_ptr<T> Read(std::string_view path) {
        return path.empty() ? nullptr : (Assets::Instance().*find)(path);
    }
};
}  // namespace detail

// For a member that is a file of another kind: struct TypeText<std::shared_ptr<const Clip>> : AssetFileText<Clip> {};
template <class T>
struct AssetFileText {
    static std::string Write(const std::shared_ptr<const T>& file) { return file ? file->path : std::string(); }
    static std::shared_ptr<const T> Read(std::string_view path) {
        return path.empty() ? nullptr : Assets::Instance().file<T>(path);
    }
};

template <>
struct TypeText<std::shared_ptr<const Texture>> : detail::AssetText<const Texture, &Assets::texture> {};
template <>
struct TypeText<std::shared_ptr<Material>> : detail::AssetText<Material, &Assets::material> {};
template <>
struct TypeText<std::shared_ptr<const Mesh>> : detail::AssetText<const Mesh, &Assets::mesh> {};
template <>
struct TypeText<std::shared_ptr<const Atlas>> : detail::AssetText<const Atlas, &Assets::atlas> {};
template <>
struct TypeText<std::shared_ptr<const AudioClip>> : detail::AssetText<const AudioClip, &Assets::sound> {};

}  // namespace hc
