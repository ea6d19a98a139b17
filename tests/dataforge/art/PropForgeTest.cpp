/*
 * Builds props from short pieces of XML and judges the meshes by their geometry: extent, edges,
 * enclosed volume and vertex colours. Most tests call Prop(), which wraps the XML in an element
 * with fixed light and shade colours and builds the mesh in memory. The tests of PropFilesTest go
 * through the disk instead: Write() puts source files into a temporary folder, then Build() turns
 * the whole folder into mesh files. They check which sources are read and how a clash between two
 * of them is reported.
 */
#include "tools/dataforge/props/PropForge.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "tests/base/TemporaryFolder.h"
#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {
namespace {

// Builds the first prop of this XML.
std::shared_ptr<Mesh> Prop(const std::string& props) {
    // The nodes are only handles into this document, which is gone when the function returns. So
    // the mesh must not depend on them.
    pugi::xml_document document;
    document.load_string((R"(<props light="#FFFFFF" shade="#404040">)" + props + "</props>").c_str());
    const auto all = document.first_child().children();
    // All props are passed along with the first, because a `<use>` finds its prop by name among
    // them, even if that one is defined later. The XML must contain at least one element.
    return BuildProp(*all.begin(), std::vector<pugi::xml_node>(all.begin(), all.end()));
}

// Compares the bounding box of the mesh, one axis at a time. The mesh needs at least one vertex,
// since minmax has no result for an empty range.
void ExpectCorners(const Mesh& mesh, const Vector3& low, const Vector3& high) {
    for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const auto along = [&](const Vertex& vertex) { return vertex.position.*axis; };
        const auto [least, most] = std::ranges::minmax(mesh.vertices, {}, along);
        EXPECT_NEAR(along(least), low.*axis, 0.02f);
        EXPECT_NEAR(along(most), high.*axis, 0.02f);
    }
}

TEST(PropForge, UsedPropMovesAndRotatesWithItsRepeatedParts) {
    const auto row = Prop(R"(<prop name="row"><use prop="pair" at="10 0 0" turn="0 90 0"/></prop>
                             <prop name="pair"><box size="1 2 1" repeat="2" step="0 0 3"/></prop>)");
    // The two boxes reach from -0.5 to 3.5 along z. The turn by 90 degrees lays this along x, and
    // the shift by 10 makes it 9.5 to 13.5. The width of 1 ends up along z.
    ExpectCorners(*row, {9.5f, 0, -0.5f}, {13.5f, 2, 0.5f});
}

TEST(PropForge, AWireSagsAndCarriesWhatHangsInIt) {
    const auto wire = Prop(R"(<prop><wire from="0 5 0" to="4 5 0" sag="1" radius="0.01" links="2">
                                  <box at="0 -0.5 0" size="0.5 0.5 0.5"/></wire></prop>)");
    // With two links, the middle of the wire is at x = 2 and sags from 5 to 4. The box hangs 0.5
    // below that and is 0.5 high, so it fills 3.5 to 4. The wire's radius of 0.01 is within the
    // tolerance.
    ExpectCorners(*wire, {0, 3.5f, -0.25f}, {4, 5, 0.25f});
}

// The game doesn't draw the inside of props. So each edge must belong to two triangles, which go along it in opposite
// directions.
TEST(PropForge, ShapesHaveNoHolesAndFaceOutwards) {
    // The last shape is mirrored by its negative scale. That turns triangles inside out unless the
    // order of their corners is reversed as well.
    for (const char* shape :
         {"<box/>", R"(<round radius="1" height="2" sides="5"/>)", R"(<round radius="1" top="0" height="2"/>)",
          "<ball/>", R"(<pipe from="1 0 0" to="1 2 3" radius="0.03"/>)",
          R"(<group scale="1 1 -1"><round radius="1" top="2" height="2"/></group>)"}) {
        const auto mesh = Prop(Format("<prop>{0}</prop>", shape));
        const auto corner = [&](size_t index) { return mesh->vertices[mesh->indices[index]].position; };
        // Vertices in the same place can differ in normal or colour, and their coordinates by
        // rounding errors. Whole multiples of 0.0001 make them equal as keys of the map.
        const auto rounded = [](const Vector3& p) {
            return std::array{std::lround(p.x * 1e4f), std::lround(p.y * 1e4f), std::lround(p.z * 1e4f)};
        };
        std::map<std::array<std::array<long, 3>, 2>, int> open;
        float volume = 0;
        for (size_t i = 0; i < mesh->indices.size(); i += 3) {
            for (size_t side = 0; side < 3; ++side) {
                const auto from = rounded(corner(i + side)), to = rounded(corner(i + (side + 1) % 3));
                // An edge from A to B counts +1 for AB and -1 for BA. The neighbour goes from B to
                // A and brings both back to 0, while a hole leaves them at +1 and -1. An edge
                // whose ends round to the same point cancels itself.
                ++open[{from, to}];
                --open[{to, from}];
            }
            // This adds up six times the signed volume between each triangle and the origin. For a
            // closed mesh the sum doesn't depend on where the origin is, and it becomes negative
            // if the triangles face inwards.
            volume += Dot(Cross(corner(i), corner(i + 1)), corner(i + 2));
        }
        EXPECT_TRUE(std::ranges::all_of(open, [](const auto& edge) { return edge.second == 0; })) << shape;
        EXPECT_GT(volume, 0) << shape;
    }
}

TEST(PropForge, BakesLightIntoColoursUnlessPartGlows) {
    const auto redOf = [](const char* glows, const Vector3& side) {
        const auto box =
            Prop(std::string(R"(<prop><group colour="#C80000" glows=")") + glows + R"("><box/></group></prop>)");
        const auto facesThere = [&](const Vertex& vertex) { return Dot(NormalOf(vertex), side) > 0.9f; };
        return int{std::ranges::find_if(box->vertices, facesThere)->colour.r};
    };
    EXPECT_NEAR(redOf("false", Vector3::up), 200, 2);
    // The shade #40 is 64 of 255, so the red of 200 (#C8) becomes 200 * 64 / 255, about 50. From
    // above, the white light leaves it at 200.
    EXPECT_NEAR(redOf("false", -Vector3::up), 50, 2);
    EXPECT_EQ(redOf("true", -Vector3::up), 200);
}

TEST(PropForge, RejectsUnknownShapesAndInvalidReferences) {
    EXPECT_THROW(Prop("<prop><pyramid/></prop>"), FormatError);
    EXPECT_THROW(Prop(R"(<prop><use prop="nothing"/></prop>)"), FormatError);
    // Following this reference without a check would never end, as the prop contains itself.
    EXPECT_THROW(Prop(R"(<prop name="knot"><use prop="knot"/></prop>)"), FormatError);
}

class PropFilesTest : public testing::Test {
protected:
    void Write(const std::string& file, const std::string& prop) const {
        WriteFile(folder / "props" / file, Format(R"(<props light="#FFFFFF" shade="#404040">{0}</props>)", prop));
    }
    void Build() const { WriteProps(folder / "props", folder / "art"); }

    const TemporaryFolder folder;
};

TEST_F(PropFilesTest, FilesOfEditorsAreIgnored) {
    Write("beach.xml", R"(<prop name="dune"><box/></prop>)");
    // If this backup were read, it would show twice: "dune" would be defined a second time, and
    // "gone" would get a mesh.
    Write("beach.xml~", R"(<prop name="dune"><box/><box/></prop><prop name="gone"><box/></prop>)");
    WriteFile(folder / "props/.beach.xml.swp", "b0VIM 9.0");
    // The link's target doesn't exist in the folder, so trying to open it as a source would fail.
    std::filesystem::create_symlink("me@home.1", folder / "props/.#beach.xml");
    Write("REEF.XML", R"(<prop name="reef"><box/></prop>)");
    Build();
    EXPECT_TRUE(std::filesystem::exists(folder / "art/Props/dune.mesh"));
    EXPECT_TRUE(std::filesystem::exists(folder / "art/Props/reef.mesh"));
    EXPECT_FALSE(std::filesystem::exists(folder / "art/Props/gone.mesh"));
}

TEST_F(PropFilesTest, TwoPropsMustNotHaveTheSameName) {
    Write("beach.xml", R"(<prop name="dune"><box/></prop>)");
    Write("desert.xml", R"(<prop name="dune"><ball/></prop>)");
    // EXPECT_THROW wouldn't be enough, because the message matters, too: it has to name the prop
    // and both files, so that one can find the clash.
    try {
        Build();
        FAIL() << "One of them is lost.";
    } catch (const FormatError& error) {
        for (const char* word : {"\"dune\"", "beach.xml", "desert.xml"})
            EXPECT_NE(std::string_view(error.what()).find(word), std::string_view::npos) << error.what();
    }
}

}  // namespace
}  // namespace hc
