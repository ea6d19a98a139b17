/*
 * Turns XML descriptions of props into meshes whose light is already painted into the colours of
 * their vertices. WriteProps first loads all the source files, then has BuildProp make a mesh for
 * each prop that needs one. A Builder walks down the elements of a prop and hands each a Brush
 * with the placement and colour it inherits. The shapes it meets all end in Paint, which appends
 * them to one shared mesh.
 */
#include "tools/dataforge/props/PropForge.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <map>
#include <set>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "stage/figures/MeshFile.h"
#include "stage/maths/TypeTexts.h"
#include "stage/render/Shapes.h"
#include "tools/dataforge/SourceFiles.h"
#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {

namespace {

// A missing attribute gives `otherwise`. An empty node has no attributes, so it gives `otherwise`
// for every name; AddWire relies on this.
template <class T>
T Read(pugi::xml_node element, const char* name, const T& otherwise = {}) {
    const pugi::xml_attribute attribute = element.attribute(name);
    return attribute ? TypeText<T>::Read(attribute.value()) : otherwise;
}

// What an element passes on to the elements inside it.
struct Brush {
    Matrix4 place;
    Colour colour;
    bool glows = false;

    // `shift` is added to "at", so it is measured in the space of the outer element and isn't
    // affected by the element's own turn or scale. An own colour replaces the inherited one, but
    // "tone" multiplies and is passed on: a tone of 0.5 inside a group with a tone of 0.5 gives
    // 0.25, unless the inner element sets a colour. Alpha keeps its value.
    Brush Within(pugi::xml_node element, const Vector3& shift) const {
        const Matrix4 own =
            Matrix4::Compose(Read<Vector3>(element, "at") + shift, Quaternion::Euler(Read<Vector3>(element, "turn")),
                             Read(element, "scale", Vector3::one));
        const float tone = element.attribute("tone").as_float(1);
        return {place * own, Read(element, "colour", colour) * Colour{tone, tone, tone, 1},
                element.attribute("glows").as_bool(glows)};
    }
};

// Returns a surface of revolution around the y axis. The points of its outline are a radius and a height.
std::shared_ptr<Mesh> Lathe(const std::vector<Vector2>& outline, int sides, float degrees = 360) {
    auto mesh = std::make_shared<Mesh>();
    for (size_t row = 0; row + 1 < outline.size(); ++row) {
        const Vector2 way = outline[row + 1] - outline[row];
        for (int side = 0; side <= sides; ++side) {
            const float share = static_cast<float>(side) / static_cast<float>(sides);
            const float angle = (share - 0.5f) * degrees * kPi / 180;
            const Vector3 out = {std::sin(angle), 0, std::cos(angle)};
            const auto first = static_cast<uint32_t>(mesh->vertices.size());
            for (const Vector2& point : {outline[row], outline[row + 1]}) {
                Vertex& vertex = mesh->vertices.emplace_back();
                vertex.position = out * point.x + Vector3::up * point.y;
                vertex.uv.x = share;
                SetNormal(vertex, out * way.y - Vector3::up * way.x);
            }
            // The last column closes the surface. With 360 degrees it lies where the first one
            // does, but needs its own vertices because its uv.x is 1 instead of 0. No triangles
            // start from it.
            if (side == sides) continue;
            // At the axis, one of the two triangles has no area.
            if (outline[row].x > 0) mesh->indices.insert(mesh->indices.end(), {first, first + 2, first + 1});
            if (outline[row + 1].x > 0) mesh->indices.insert(mesh->indices.end(), {first + 1, first + 2, first + 3});
        }
    }
    return mesh;
}

// Builds one prop. Light and shade come from the parent element of that prop, so props that it
// uses from other files are painted with its colours and not with those of their own files.
class Builder {
public:
    Builder(pugi::xml_node prop, const std::vector<pugi::xml_node>& known)
        : m_known(known)
        , m_light(Read<Colour>(prop.parent(), "light"))
        , m_shade(Read<Colour>(prop.parent(), "shade")) {}

    // Copy number i is shifted by i steps: a step of 2 along x with repeat 3 puts copies at 0, 2
    // and 4. For a group or a used prop, each copy contains all of the inner elements again.
    void Add(pugi::xml_node element, const Brush& outer) {
        const auto step = Read<Vector3>(element, "step");
        for (int i = 0; i < element.attribute("repeat").as_int(1); ++i) {
            AddCopy(element, outer.Within(element, step * static_cast<float>(i)));
        }
    }

    const std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();

private:
    void AddCopy(pugi::xml_node element, const Brush& brush) {
        const std::string_view word = element.name();
        const Vector3 size = Read(element, "size", Vector3::one);
        const float radius = element.attribute("radius").as_float();
        if (word == "prop" || word == "group") {
            for (const pugi::xml_node inner : element.children()) Add(inner, brush);
        } else if (word == "use") {
            AddUse(element.attribute("prop").value(), brush);
        } else if (word == "box") {
            Paint(*shapes::Cube(), brush, Matrix4::Compose({0, size.y / 2, 0}, {}, size));
        } else if (word == "round") {
            // Without "top" this is a cylinder, and with top 0 a cone. For a cone, the last two
            // points of the outline would coincide without the extra 1e-3, and the normal of that
            // row would have length 0.
            const float top = element.attribute("top").as_float(radius),
                        height = element.attribute("height").as_float();
            Paint(*Lathe({{0, 0}, {radius, 0}, {top, height}, {0, height + 1e-3f}},
                         element.attribute("sides").as_int(12)),
                  brush);
        } else if (word == "ball") {
            // The points lie about 0.5 from the centre, as 0.43 and 0.25 give a distance of 0.497.
            // So `size` is the ball's diameter along each axis. Unlike a round, it is centred on
            // its origin.
            Paint(*Lathe({{0, -0.5f}, {0.43f, -0.25f}, {0.43f, 0.25f}, {0, 0.5f}}, 6), brush,
                  Matrix4::Compose({}, {}, size));
        } else if (word == "pipe") {
            AddPipe(Read<Vector3>(element, "from"), Read<Vector3>(element, "to"), radius, brush);
        } else if (word == "wire") {
            AddWire(element, radius, brush);
        } else if (word == "sky") {
            AddSky(radius, element.attribute("height").as_float(), brush);
        } else {
            throw FormatError(Format("A prop can't contain <{0}>.", word));
        }
    }

    void AddUse(std::string_view name, const Brush& brush) {
        // The set holds the props that are open between the start and this element, so a loop
        // through several props is found as well. Erasing the name afterwards allows the same prop
        // to be used again beside this one. The prop that the Builder started with isn't in the
        // set, so its own loop is found one round later.
        if (!m_inUse.insert(name).second) throw FormatError(Format("The prop \"{0}\" uses itself.", name));
        Add(Known(name), brush);
        m_inUse.erase(name);
    }

    // Takes the first match. WriteProps has already refused duplicate names.
    pugi::xml_node Known(std::string_view name) const {
        const auto found =
            std::ranges::find_if(m_known, [&](pugi::xml_node prop) { return name == prop.attribute("name").value(); });
        if (found == m_known.end()) throw FormatError(Format("There is no prop \"{0}\".", name));
        return *found;
    }

    // Thin pipes have no ends, since nobody would see them.
    void AddPipe(const Vector3& from, const Vector3& to, float radius, const Brush& brush) {
        constexpr float kThin = 0.03f;
        const float length = Distance(from, to);
        // A radius of 0.02 gives three open sides with 6 triangles; 0.05 gives six sides and two
        // ends, with 24.
        const auto pipe = radius < kThin ? Lathe({{radius, 0}, {radius, length}}, 3)
                                         : Lathe({{0, 0}, {radius, 0}, {radius, length}, {0, length}}, 6);
        // Lathe makes the pipe upright from 0 to `length`, so it only has to be turned towards
        // `to` and moved to `from`.
        const Quaternion turn = Quaternion::FromToRotation(Vector3::up, Normalized(to - from));
        Paint(*pipe, brush, Matrix4::Compose(from, turn, Vector3::one));
    }

    // Adds a wire that sags. The elements inside <wire> hang from its joints in turn, and repeat until every joint has
    // one.
    void AddWire(pugi::xml_node wire, float radius, const Brush& brush) {
        const int links = wire.attribute("links").as_int(8);
        const auto point = [&](int link) {
            const float t = static_cast<float>(link) / static_cast<float>(links);
            // A parabola that is 0 at both ends and 1 in the middle. With 8 links and a sag of
            // 0.4, joint 2 hangs 0.3 lower and joint 4 hangs 0.4 lower.
            const float sag = wire.attribute("sag").as_float() * 4 * t * (1 - t);
            return Lerp(Read<Vector3>(wire, "from"), Read<Vector3>(wire, "to"), t) - Vector3::up * sag;
        };
        pugi::xml_node hanging = wire.first_child();
        for (int link = 0; link < links; ++link) {
            AddPipe(point(link), point(link + 1), radius, brush);
            // Only joints between two links carry something, so 8 links have 7 places. The ends of
            // the wire stay free.
            if (link == 0 || !hanging) continue;
            // The empty node adds nothing of its own, so this brush is only moved to the joint and
            // keeps the wire's colour and glow.
            Add(hanging, brush.Within({}, point(link)));
            hanging = hanging.next_sibling() ? hanging.next_sibling() : wire.first_child();
        }
    }

    // Adds a quarter of the sky. The texture covers it from the horizon up to `height`, and its top row continues to
    // the zenith.
    void AddSky(float radius, float height, const Brush& brush) {
        constexpr float kInset = 0.002f;
        const auto sky = Lathe({{radius, 0}, {radius, height}, {0, height + radius}}, 12, 90);
        for (Vertex& vertex : sky->vertices) {
            // Vertices at `height` and at the zenith both get the upper limit of 0.01 after
            // clamping, so the same texture row covers everything between them. The horizon would
            // get 1 and is held at 0.996.
            vertex.uv = {Lerp(kInset, 1 - kInset, vertex.uv.x),
                         std::clamp(1 - vertex.position.y / height, 5 * kInset, 1 - 2 * kInset)};
        }
        Paint(*sky, brush);
    }

    // `own` shapes the piece before the brush places it. The normals are read after both, so a
    // turned box is lit by how it finally stands within the prop.
    void Paint(const Mesh& shape, const Brush& brush, const Matrix4& own = {}) {
        // The direction towards the light, which is above and behind the match's camera. So the surfaces that the
        // camera sees are bright.
        static const Vector3 key = Normalized(Vector3{0.45f, 0.8f, -0.4f});
        // The shape's indices count from its own first vertex. If the mesh already has 24
        // vertices, index 2 becomes 26. This must be read before the vertices are added.
        const auto first = static_cast<uint32_t>(mesh->vertices.size());
        const Matrix4 place = brush.place * own;
        const std::shared_ptr<Mesh> placed = Transformed(shape, place);
        // A triangle shows its front if its corners are clockwise. Mirroring would reverse them.
        if (place.isMirroring()) std::ranges::reverse(placed->indices);
        for (Vertex vertex : placed->vertices) {
            // A surface at right angles to the light gets 0.45 of the way from shade to light.
            // Full light is reached before it faces the light directly, as 0.45 + 0.7 is more than
            // 1.
            const Colour light = Lerp(m_shade, m_light, Clamp01(0.45f + 0.7f * Dot(NormalOf(vertex), key)));
            vertex.colour = brush.glows ? brush.colour : brush.colour * light;
            mesh->vertices.push_back(vertex);
        }
        for (const uint32_t index : placed->indices) mesh->indices.push_back(first + index);
    }

    // Only a reference, so the caller's vector must outlive the Builder.
    const std::vector<pugi::xml_node>& m_known;
    const Colour m_light, m_shade;
    std::set<std::string_view> m_inUse;
};

}  // namespace

std::shared_ptr<Mesh> BuildProp(pugi::xml_node prop, const std::vector<pugi::xml_node>& known) {
    Builder builder(prop, known);
    builder.Add(prop, {});
    return builder.mesh;
}

void WriteProps(const std::filesystem::path& source, const std::filesystem::path& art) {
    // Nodes and names below point into these documents. A list doesn't move its elements when it
    // grows, so they stay valid.
    std::list<pugi::xml_document> documents;
    std::vector<pugi::xml_node> props;
    std::map<std::string_view, std::string> files;  // where each prop is
    for (const std::filesystem::path& file : std::filesystem::directory_iterator(source)) {
        if (ToLower(file.extension().string()) != ".xml" || IsHidden(file)) continue;  // such as an editor's backup
        if (!documents.emplace_back().load_file(file.c_str())) throw FormatError(file.string() + " can't be read.");
        for (const pugi::xml_node prop : documents.back().child("props").children()) {
            const auto [known, isNew] = files.emplace(prop.attribute("name").value(), file.filename());
            // emplace keeps an existing entry, so `known` still names the file that was read
            // first.
            if (!isNew) {
                throw FormatError(Format("There are two props with the name \"{0}\", in {1} and {2}.", known->first,
                                         known->second, file.filename().string()));
            }
            props.push_back(prop);
        }
    }
    // Removes meshes whose props no longer exist. It comes after the loop, so an unreadable file
    // or a duplicate name ends the work while the old meshes are still there.
    std::filesystem::remove_all(art / "Props");
    for (const pugi::xml_node prop : props) {
        // A file without the attribute `light` only has props that are parts of other props. They need no mesh of their
        // own.
        if (!prop.parent().attribute("light")) continue;
        const std::string_view name = prop.attribute("name").value();
        // Passes all props, including those without a mesh of their own, since <use> may name
        // them.
        WriteFile(art / Format("Props/{0}.mesh", name), WriteMeshFile(*BuildProp(prop, props)));
    }
}

}  // namespace hc
