/*
 * Turns paths into shared assets. A request looks in the cache of its type first. On a miss, it
 * tries the type's extensions in turn, takes the content from an override or a file, and caches
 * what the reader makes of it. Cache keys are lower-case paths without extension, while files and
 * overrides are keyed with it. Decoding ahead runs on other threads with its own copy of the
 * content. The maps have no lock, so calls must not overlap.
 */
#include "stage/render/Assets.h"

#include <pugixml.hpp>

#include "base/ClassInfo.h"
#include "base/Files.h"
#include "base/Text.h"
#include "stage/figures/MeshFile.h"
#include "stage/maths/TypeTexts.h"
#include "stage/objects/FileOverrides.h"
#include "stage/objects/World.h"
#include "stage/render/ObjFile.h"
#include "stage/render/Shapes.h"
#include "stage/sound/AudioClip.h"
#include "stage/widgets/Atlas.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

// Keeps the compressed file, so that the pixels can be decoded again. The file on the disk may have changed by then.
std::shared_ptr<Texture> MakeTexture(const std::string& path, std::string file, Picture picture) {
    auto texture = std::make_shared<Texture>(path, picture.width, picture.height);
    // The function owns the compressed file, so it still works after the caller's string is gone.
    // The pixels that are already decoded go along as the second argument.
    texture->SetLazyPixels([file = std::move(file)] { return Picture::Decode(file).pixels; },
                           std::move(picture.pixels));
    texture->repeats = texture->hasMipmaps = true;
    return texture;
}

// Without a draw backend, the picture is only measured, which saves the decoding. The function in
// MakeTexture() can still decode the pixels later.
std::shared_ptr<Texture> ReadTexture(const std::string& path, const std::string& content) {
    const bool isDrawn = World::Instance().drawBackend != nullptr;
    return MakeTexture(path, content, isDrawn ? Picture::Decode(content) : Picture::Measure(content));
}

// Sets a slot to numbers, a colour or a texture, depending on the text.
void ReadSlot(Material& material, Name slot, std::string_view text) {
    // The first character decides: "#FFEEDD" is a colour, "-1" and ".5" are numbers, and
    // "Court/Wood" is a texture. A texture's path therefore can't start with a digit, '-', '.' or
    // '#' here. An empty text reaches the last branch, where it gives a null texture.
    const char first = text.empty() ? '\0' : text.front();
    if (first == '#') {
        const Colour colour = TypeText<Colour>::Read(text);
        material.SetValue(slot, {colour.r, colour.g, colour.b, colour.a});
    } else if ((first >= '0' && first <= '9') || first == '-' || first == '.') {
        material.SetValue(slot, TypeText<Vector4>::Read(text));
    } else {
        material.SetTexture(slot, TypeText<std::shared_ptr<const Texture>>::Read(text));
    }
}

std::shared_ptr<Material> ReadMaterial(const std::string& path, const std::string& content) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_string(content.c_str());
    const pugi::xml_node root = document.child("material");
    if (!result || !root) throw FormatError(Format("Material {0} can't be read: {1}", path, result.description()));
    auto material = std::make_shared<Material>();
    material->name = path;
    for (const pugi::xml_attribute& attribute : root.attributes()) {
        const std::string_view name = attribute.name();
        if (name.starts_with('_')) {
            ReadSlot(*material, Name(name), attribute.value());
        } else {
            // Attributes without "_" set members of the material by name, such as the shader.
            ClassInfo::Find("Material")->SetText(material.get(), name, attribute.value());
        }
    }
    return material;
}

std::shared_ptr<const Mesh> ReadMesh(const std::string& path, const std::string& content) {
    // The content decides on the format, not the extension.
    auto mesh = IsMeshFile(content) ? ReadMeshFile(content) : ReadObj(content);
    mesh->name = path;
    return mesh;
}

std::shared_ptr<const AudioClip> ReadSound(const std::string& path, const std::string& content) {
    auto clip = std::make_shared<AudioClip>(AudioClip::Decode(content));
    clip->name = path;
    return clip;
}

// Reads a texture, and allows only its largest mipmaps. In smaller ones, a sprite would blend into its neighbours.
std::shared_ptr<Texture> ReadAtlasTexture(const std::string& path, const std::string& content) {
    // ReadTexture() switches repeating on, so the settings have to follow it.
    auto texture = ReadTexture(path, content);
    texture->repeats = false;
    texture->maxMipLevel = 2;
    return texture;
}

}  // namespace

Assets::Assets() = default;
Assets::~Assets() = default;

void Assets::AddFolder(const fs::path& folder) {
    std::error_code error;
    for (const fs::directory_entry& found : fs::recursive_directory_iterator(folder, error)) {
        // The name is relative to the folder and has forward slashes on each platform:
        // "Court/Wood.png". With the error code, a folder that can't be opened adds nothing
        // instead of throwing.
        if (found.is_regular_file()) AddFile(found.path().lexically_relative(folder).generic_string(), found.path());
    }
}

void Assets::AddFile(std::string_view name, const fs::path& file) {
    m_files.InsertIfAbsent(ToLower(name), file);
}

void Assets::Override(std::string_view name, const std::shared_ptr<const std::string>& content) {
    // A multimap puts a new entry behind those with an equal key, so the latest override is the
    // last in its range. Forgetting the asset makes the next request read the new content.
    Forget(m_overrides.emplace(ToLower(name), content)->first);
}

void Assets::RemoveOverride(std::string_view name, const std::shared_ptr<const std::string>& content) {
    // Compares pointers, not texts. If other overrides of the name remain, the latest of them
    // counts again.
    std::erase_if(m_overrides, [&](const auto& cover) { return cover.second == content; });
    Forget(ToLower(name));
}

void Assets::Forget(const std::string& name) {
    // Caches don't know the extension, so "court/wood.png" drops the assets of all types at
    // "court/wood". Assets at other paths keep what they hold.
    const std::string path = name.substr(0, name.rfind('.'));
    for (auto& [extension, cache] : m_others) cache.Erase(path);
    m_atlases.Erase(path);
    m_materials.Erase(path);
    m_textures.Erase(path);
    // Destroying a future from std::async waits for its task, so this can block until the picture
    // is decoded.
    m_decoding.erase(path);
    m_longSounds.erase(path);
    m_meshes.Erase(path);
    m_sounds.Erase(path);
}

std::optional<std::string> Assets::ReadContent(const std::string& name) const {
    // The latest override wins, then FileOverrides, then the files that were added.
    if (const auto [first, end] = m_overrides.equal_range(name); first != end) return *std::prev(end)->second;
    if (auto newer = FileOverrides::Instance().Read(name)) return newer;
    const fs::path* const file = m_files.Find(name);
    return file ? ReadFile(*file) : std::nullopt;
}

template <class T, class Read>
std::shared_ptr<T> Assets::Find(Cache<T>& cache, const char* kind, std::string_view path,
                                std::initializer_list<const char*> extensions, Read read) {
    const std::string key = ToLower(path);
    if (const auto* const known = cache.Find(key)) return *known;
    for (const char* const extension : extensions) {
        const std::optional<std::string> content = ReadContent(key + extension);
        // The reader gets the path as the caller wrote it, so an asset's name keeps the case of
        // the first request. If the reader throws, nothing is cached, and the next request tries
        // again.
        if (content) return cache.InsertOrAssign(key, read(std::string(path), *content));
    }
    throw MissingError(Format("There is no {0} \"{1}\".", kind, path));
}

std::shared_ptr<const Texture> Assets::texture(std::string_view path) {
    const auto read = [this](const std::string& name, const std::string& content) {
        // Takes the entry out of the map, since a future's result can be fetched only once. get()
        // waits if the decoding is still running, and throws what the decoding threw.
        auto ahead = m_decoding.extract(ToLower(name));
        if (!ahead) return ReadTexture(name, content);
        Decoded decoded = ahead.mapped().get();
        return MakeTexture(name, std::move(decoded.file), std::move(decoded.picture));
    };
    return Find(m_textures, "texture", path, {".png", ".jpg"}, read);
}

bool Assets::ReadAhead(std::string_view material) {
    if (!World::Instance().drawBackend) return false;
    pugi::xml_document document;
    // A missing material becomes an empty document. It has no attributes, so the result is false.
    document.load_string(ReadContent(ToLower(material) + ".material").value_or("").c_str());
    const size_t before = m_decoding.size();
    for (const pugi::xml_attribute& slot : document.child("material").attributes()) {
        const std::string path = ToLower(slot.value());
        if (m_textures.Contains(path) || m_decoding.contains(path)) continue;
        // Looks at all attributes without sorting out the textures: a colour such as "#ffeedd"
        // just has no file "#ffeedd.png". Textures in .jpg files aren't decoded ahead; texture()
        // reads them when they are requested.
        if (std::optional<std::string> content = ReadContent(path + ".png")) {
            const auto decode = [](std::string file) {
                Picture picture = Picture::Decode(file);
                return Decoded{std::move(file), std::move(picture)};
            };
            // The content moves into the task, which therefore uses nothing of this object.
            m_decoding[path] = std::async(std::launch::async, decode, std::move(*content));
        }
    }
    return m_decoding.size() > before;
}

std::shared_ptr<Material> Assets::material(std::string_view path) {
    return Find(m_materials, "material", path, {".material"}, ReadMaterial);
}

std::shared_ptr<const Mesh> Assets::mesh(std::string_view path) {
    constexpr std::string_view kShapes = "Shape/";
    // Makes a shape once and caches it; Find() then returns it from there. An unknown name, such
    // as "Shape/Rock", goes on to the search for a file.
    if (path.starts_with(kShapes) && !m_meshes.Contains(ToLower(path))) {
        if (auto shape = shapes::ByName(path.substr(kShapes.size()))) {
            shape->name = path;
            Add(path, std::shared_ptr<const Mesh>(std::move(shape)));
        }
    }
    return Find(m_meshes, "mesh", path, {".obj", ".mesh"}, ReadMesh);
}

std::shared_ptr<const Atlas> Assets::atlas(std::string_view path) {
    return Find(m_atlases, "atlas", path, {".atlas"}, [this](const std::string& name, const std::string& content) {
        // The atlas shares its path with its texture, which goes into the texture cache, so
        // texture() returns the same one later.
        auto atlas = std::make_shared<Atlas>(name, Find(m_textures, "texture", name, {".png"}, ReadAtlasTexture));
        atlas->ReadSprites(content);
        return atlas;
    });
}

std::shared_ptr<const AudioClip> Assets::sound(std::string_view path) {
    if (const auto known = m_longSounds.find(ToLower(path)); known != m_longSounds.end()) {
        // The returned pointer points to the clip but shares ownership of the future, which keeps
        // the clip alive. get() waits for the decoding and passes on its errors. If nobody holds
        // the sound any more, it is loaded the usual way below.
        if (const auto ahead = known->second.lock()) return {ahead, ahead->get().get()};
    }
    return Find(m_sounds, "sound", path, {".wav"}, ReadSound);
}

std::shared_ptr<const void> Assets::ReadSoundAhead(std::string_view path) {
    const std::string key = ToLower(path);
    if (const auto* const known = m_sounds.Find(key)) return *known;
    auto& place = m_longSounds[key];
    // A second call for the same sound shares the decoding that the first one started.
    if (auto known = place.lock()) return known;
    std::optional<std::string> content = ReadContent(key + ".wav");
    if (!content) return nullptr;
    auto ahead = std::make_shared<const std::shared_future<std::shared_ptr<const AudioClip>>>(
        std::async(std::launch::async, ReadSound, std::string(path), std::move(*content)));
    // The map keeps only a weak pointer, so the caller owns the sound. Whoever drops the last
    // pointer too early waits there until the decoding ends.
    place = ahead;
    return ahead;
}

std::shared_ptr<const void> Assets::FindFile(std::string_view path, const char* extension,
                                             std::shared_ptr<const void> (*read)(const std::string&,
                                                                                 const std::string&)) {
    // Each extension has its own cache, so files of different types can share a path. The
    // extension also serves as the kind in the error message.
    return Find(m_others.GetOrAdd(extension), extension, path, {extension}, read);
}

void Assets::Add(std::string_view path, std::shared_ptr<Material> made) {
    m_materials.InsertOrAssign(ToLower(path), std::move(made));
}
void Assets::Add(std::string_view path, std::shared_ptr<const Mesh> made) {
    m_meshes.InsertOrAssign(ToLower(path), std::move(made));
}
void Assets::Add(std::string_view path, std::shared_ptr<const Atlas> made) {
    m_atlases.InsertOrAssign(ToLower(path), std::move(made));
}
void Assets::Add(std::string_view path, std::shared_ptr<const AudioClip> made) {
    m_sounds.InsertOrAssign(ToLower(path), std::move(made));
}

void Assets::ForgetUnused() {
    const auto forget = [](auto& cache) {
        std::remove_reference_t<decltype(cache)> kept;
        for (auto& [path, asset] : cache) {
            // The cache itself counts as one user. A texture that only one material holds has a
            // count of 2, and drops to 1 when that material is freed.
            if (asset.use_count() > 1) kept.InsertOrAssign(path, asset);
        }
        // Only here are the unused assets released, so each cache is finished before the next one
        // is counted.
        cache = std::move(kept);
    };
    for (auto& [extension, cache] : m_others) forget(cache);
    // Materials and atlases hold textures. So they are freed first: the textures that only they used are then unused,
    // too.
    forget(m_atlases);
    forget(m_materials);
    forget(m_textures);
    forget(m_meshes);
    forget(m_sounds);
}

// The lists of files and overrides stay, so the next request reads an asset again. Clearing the
// pictures that are being decoded waits for their tasks.
void Assets::ForgetAll() {
    m_others.Clear();
    m_atlases.Clear();
    m_materials.Clear();
    m_textures.Clear();
    m_decoding.clear();
    m_longSounds.clear();
    m_meshes.Clear();
    m_sounds.Clear();
}

}  // namespace hc
