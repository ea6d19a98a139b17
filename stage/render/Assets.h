// Loads and shares textures, materials, meshes, atlases and sounds. They are found by path, whatever its case. Each is
// read when it is first needed. In the folders that the program adds, "Court/Wood" can be
//
//     Court/Wood.png, .jpg     a texture
//     Court/Wood.material      an XML text; attributes with "_" fill slots with numbers, colours or textures:
//                                  <material shader="Lit/Gloss" _MainTex="Court/Wood" _Color="#FFEEDD"/>
//     Court/Wood.obj           a mesh from a modelling program (ObjFile.h)
//     Court/Wood.mesh          a mesh that may have bones (figures/MeshFile.h)
//     Court/Wood.atlas         the sprites in the texture of that name (widgets/Atlas.h)
//     Court/Wood.wav           a sound
//
// "Shape/Cube" and the other shapes in Shapes.h are meshes that need no file. Their names are
// case-sensitive, unlike all other paths.
//
// XML templates (objects/Templates.h) refer to assets by these paths.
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
    // Not inline, or every file that calls Instance() would compile all caches again.
    Assets();
    ~Assets();

    void AddFolder(const std::filesystem::path& folder);
    // Adds a single file; `name` includes the extension. If a name is added twice, the first file counts.
    void AddFile(std::string_view name, const std::filesystem::path& file);
    // Uses `content` in place of the file with this name, until RemoveOverride(). Assets that are already in use don't
    // change.
    void Override(std::string_view name, const std::shared_ptr<const std::string>& content);
    void RemoveOverride(std::string_view name, const std::shared_ptr<const std::string>& content);

    // These load an asset, or return the one that is already loaded. They throw MissingError if there is no file, and
    // FormatError if it is broken.
    std::shared_ptr<const Texture> texture(std::string_view path);
    std::shared_ptr<Material> material(std::string_view path);
    std::shared_ptr<const Mesh> mesh(std::string_view path);
    std::shared_ptr<const Atlas> atlas(std::string_view path);
    std::shared_ptr<const AudioClip> sound(std::string_view path);

    // Starts to decode a material's textures on other threads. Returns false if there was nothing to decode. A damaged
    // file throws only when the texture is requested.
    bool ReadAhead(std::string_view material);
    // Starts to decode a long sound on another thread. The sound stays in memory only as long as the returned pointer
    // is held, or an AudioSource has the sound as its clip.
    std::shared_ptr<const void> ReadSoundAhead(std::string_view path);

    // Loads a file of a type that has no function above. T::kExtension is the file's extension, and
    // T::Read(path, content) parses the file.
    template <class T>
    std::shared_ptr<const T> file(std::string_view path) {
        return std::static_pointer_cast<const T>(
            FindFile(path, T::kExtension,
                     [](const std::string& name, const std::string& content) -> std::shared_ptr<const void> {
                         return T::Read(name, content);
                     }));
    }

    // Adds an asset that the program has made itself. It replaces an asset of the same type with this path.
    void Add(std::string_view path, std::shared_ptr<Material> made);
    void Add(std::string_view path, std::shared_ptr<const Mesh> made);
    void Add(std::string_view path, std::shared_ptr<const Atlas> made);
    template <class T>
    void Add(std::string_view path, std::shared_ptr<const T> made) {
        m_others.GetOrAdd(T::kExtension).InsertOrAssign(ToLower(path), std::move(made));
    }
    void Add(std::string_view path, std::shared_ptr<const AudioClip> made);

    // Frees the assets that are no longer in use.
    void ForgetUnused();
    // Forgets all assets, since their files may have been replaced (FileOverrides.h). Those in use stay valid for their
    // users.
    void ForgetAll();

private:
    struct Decoded {
        std::string file;
        Picture picture;
    };
    template <class T>
    using Cache = OrderedMap<std::string, std::shared_ptr<T>>;
    template <class T, class Read>
    std::shared_ptr<T> Find(Cache<T>& cache, const char* kind, std::string_view path,
                            std::initializer_list<const char*> extensions, Read read);
    std::shared_ptr<const void> FindFile(std::string_view path, const char* extension,
                                         std::shared_ptr<const void> (*read)(const std::string&, const std::string&));
    std::optional<std::string> ReadContent(const std::string& name) const;
    void Forget(const std::string& name);

    std::multimap<std::string, std::shared_ptr<const std::string>> m_overrides;
    OrderedMap<std::string, std::filesystem::path> m_files;  // by path in lower case, with the extension
    std::map<std::string, std::future<Decoded>> m_decoding;
    std::map<std::string, std::weak_ptr<const std::shared_future<std::shared_ptr<const AudioClip>>>> m_longSounds;
    Cache<const Texture> m_textures;
    Cache<Material> m_materials;
    Cache<const Mesh> m_meshes;
    Cache<const Atlas> m_atlases;
    OrderedMap<std::string, Cache<const void>> m_others;  // by extension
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

// The text form of a file that Assets::file<T>() loads is the file's path. To use this struct, derive a TypeText from
// it:
//
//     struct TypeText<std::shared_ptr<const Clip>> : AssetFileText<Clip> {};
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
