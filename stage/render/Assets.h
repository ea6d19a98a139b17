// Textures, materials and meshes by their path, whatever its case: each is read when it is first asked for, and then
// shared by all. Below the folders that the program names, "Court/Wood" is
//
//     Court/Wood.png, .jpg     a texture
//     Court/Wood.material      an XML text; what begins with "_" fills a slot, with numbers, a colour or a texture:
//                                  <material shader="Lit/Gloss" _MainTex="Court/Wood" _Color="#FFEEDD"/>
//     Court/Wood.obj           a mesh, as drawing programs write it
//     Court/Wood.atlas         the sprites in the texture of that name (widgets/Atlas.h)
//
// "Shape/Cube" and its like (Shapes.h) are meshes that need no file.
//
// In templates, members of components name them by these paths.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "base/ClassInfo.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "stage/draw/Material.h"
#include "stage/draw/Mesh.h"
#include "stage/draw/Texture.h"

namespace hc {

class Atlas;

class Assets : public Singleton<Assets> {
public:
    void AddFolder(const std::filesystem::path& folder);

    // These throw MissingError when there is none, and FormatError when its file is broken.
    std::shared_ptr<const Texture> texture(std::string_view path);
    std::shared_ptr<Material> material(std::string_view path);
    std::shared_ptr<const Mesh> mesh(std::string_view path);
    std::shared_ptr<const Atlas> atlas(std::string_view path);

    // For what the program makes itself, in place of any other.
    void Add(std::string_view path, std::shared_ptr<const Texture> made);
    void Add(std::string_view path, std::shared_ptr<Material> made);
    void Add(std::string_view path, std::shared_ptr<const Mesh> made);
    void Add(std::string_view path, std::shared_ptr<const Atlas> made);

    // Lets go of what nobody holds any more.
    void ForgetUnused();

private:
    template <class T>
    using Shelf = OrderedMap<std::string, std::shared_ptr<T>>;
    template <class T, class Read>
    std::shared_ptr<T> Find(Shelf<T>& shelf, const char* kind, std::string_view path,
                            std::initializer_list<const char*> endings, Read read);

    std::vector<std::filesystem::path> m_folders;
    OrderedMap<std::string, std::filesystem::path> m_files;  // by path in lower case, with the ending
    Shelf<const Texture> m_textures;
    Shelf<Material> m_materials;
    Shelf<const Mesh> m_meshes;
    Shelf<const Atlas> m_atlases;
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

template <>
struct TypeText<std::shared_ptr<const Texture>> : detail::AssetText<const Texture, &Assets::texture> {};
template <>
struct TypeText<std::shared_ptr<Material>> : detail::AssetText<Material, &Assets::material> {};
template <>
struct TypeText<std::shared_ptr<const Mesh>> : detail::AssetText<const Mesh, &Assets::mesh> {};
template <>
struct TypeText<std::shared_ptr<const Atlas>> : detail::AssetText<const Atlas, &Assets::atlas> {};

}  // namespace hc
