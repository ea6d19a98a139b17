// Tests how dataforge makes people: figure meshes, descriptions of their appearance, and photos.
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "stage/render/Shapes.h"
#include "tools/dataforge/figures/HeadShapes.h"
#include "tools/dataforge/figures/PlayerShapes.h"
#include "tools/dataforge/figures/ToStage.h"
#include "tools/dataforge/figures/Wardrobe.h"
#include "tools/dataforge/people/Look.h"
#include "tools/dataforge/people/Photo.h"

namespace hc {
namespace {

using pose::Bone;

// A ball around the hand is the simplest part to check: wherever the hand goes, each vertex must
// stay one radius away from it. So a single pass over the posed vertices checks both the
// simplification and the binding to the bone.
TEST(FigureMesh, SimplifiedPartKeepsShapeAndFollowsBone) {
    constexpr float kRadius = 0.1f;
    const pose::Figure standing = pose::PoseBody(pose::Pose(), pose::Body::normal);
    const Vector3 hand = ToStage(standing[Bone::RHand].position);
    const auto glove = FigureMesh(standing).Make({{.body = sculpt::Ball(hand, kRadius),
                                                   .weights =
                                                       [](const Vector3&) {
                                                           // The whole weight goes to one bone, so the ball
                                                           // moves rigidly. Sharing it with a second bone would
                                                           // pull vertices off the sphere in the raised pose.
                                                           return std::vector<BoneWeight>{{Bone::RHand, 1}};
                                                       },
                                                   .middle = hand,
                                                   .reach = Vector3::one * 0.14f,
                                                   .triangles = 150}});
    // Simplification needn't hit the requested number exactly, so 130 to 170 triangles pass.
    EXPECT_NEAR(static_cast<double>(glove->indices.size() / 3), 150, 20);

    pose::Pose raised;
    // The numbers of all channels share one array. `first` is where this channel's numbers begin,
    // so this changes its second one.
    raised.numbers[Info(pose::Channel::RHand).first + 1] = 0.4;
    const pose::Figure waving = pose::PoseBody(raised, pose::Body::normal);
    const auto posed = Posed(*glove, waving);
    for (const Vertex& vertex : posed->vertices) {
        const Vector3 out = vertex.position - ToStage(waving[Bone::RHand].position);
        EXPECT_NEAR(Length(out), kRadius, 0.008f);
        // For unit vectors, 0.95 allows the normal to lean about 18 degrees from the line through
        // the centre. Normals that weren't turned along with the bone would fail here.
        EXPECT_GT(Dot(NormalOf(vertex), Normalized(out)), 0.95f);
    }
}

// A cap hides most of the hair. A figure with long hair would seem bald if none of it remained visible beside the face.
TEST(HairStyles, LongHairStaysVisibleBesideFaceUnderCap) {
    const PlayerShapes figure(Physiques().front());
    const Vector3 head = BoneMatrix(figure.stance(), Bone::Head).Column(3);
    for (const heads::HairStyle& style : heads::HairStyles()) {
        // Styles that aren't listed are skipped without a message, so a renamed style has to be
        // renamed here, too.
        constexpr std::string_view kLong[] = {"Tied", "Buns", "Bob", "Mop", "Dreads"};
        if (std::ranges::count(kLong, style.name) == 0) continue;
        const auto rest = heads::HairBelowCap(figure, style);
        const auto isBesideFace = [&](const Vertex& vertex) {
            const Vector3 place = vertex.position - head;
            // Positions are relative to the head bone. The absolute x accepts hair on either side
            // of the face, and the count below adds up both sides.
            return place.z > 0.03f && place.y < 0.13f && std::abs(place.x) > 0.1f;
        };
        EXPECT_GT(std::ranges::count_if(rest->vertices, isBesideFace), 8) << style.name;
    }
}

using MeshPtr = std::shared_ptr<const Mesh>;

// Returns how much of a band on the body can still be seen when something else is worn there, too. 1 is all of it.
float VisiblePart(const MeshPtr& band, const MeshPtr& body, const MeshPtr& other, float round) {
    // Pictures of a single pixel give each subject one flat colour, by which the band can be told
    // from whatever covers it.
    const Picture red = {1, 1, {255, 0, 0, 255}}, green = {1, 1, {0, 255, 0, 255}};
    // The framing depends on the band alone and serves both photos. If it included the other mesh,
    // the scale could change and the two counts couldn't be compared.
    const Framing framing = FramingAround({{band, red}}, 100, round, 0);
    const auto countRed = [&](const std::vector<Subject>& subjects) {
        const std::vector<uint8_t> pixels = TakePhoto(subjects, framing).pixels;
        int count = 0;
        // Pixels have four bytes, red first. The thresholds leave room for shading: (180, 0, 0)
        // counts as band, while a blend with green such as (128, 128, 0) doesn't.
        for (size_t i = 0; i < pixels.size(); i += 4) count += pixels[i] > 100 && pixels[i + 1] < 60;
        return static_cast<float>(count);
    };
    // The body is in both photos, so parts of the band that the body itself hides don't lower the
    // result. If the band can't be seen at all, 0 / 0 gives NaN, and a check with EXPECT_GT fails.
    return countRed({{band, red}, {body, green}, {other, green}}) / countRed({{band, red}, {body, green}});
}

TEST(Bands, HairLeavesHeadbandVisibleAtForehead) {
    const PlayerShapes figure(Physiques().front());
    const MeshPtr band = heads::Headband(figure), head = heads::Head(figure);
    for (const heads::HairStyle& style : heads::HairStyles()) {
        if (style.name == "Afro" || style.name == "Dreads") continue;  // this hair hangs over the band
        EXPECT_GT(VisiblePart(band, head, heads::Hair(figure, style), 0), 0.75f) << style.name;
    }
}

TEST(Bands, SleeveDoesntPokeThroughArmband) {
    constexpr float kFromHisLeft = 270;
    for (const Physique& physique : Physiques()) {
        const PlayerShapes figure(physique);
        // The shirt may cost the band less than 1% of its visible pixels, whichever physique both
        // are shaped for.
        EXPECT_GT(VisiblePart(figure.Armband(), figure.Skin(), figure.Shirt(), kFromHisLeft), 0.99f) << physique.name;
    }
}

TEST(Look, InheritsMissingValuesFromParentElements) {
    pugi::xml_document document;
    document.load_string(R"(<people main="white" pattern="plain" wears="Jersey Toga">
                                <person name="ada" main="red" number="7"><outfit main="gold"/></person></people>)");
    // The nearest element that has a value wins: `main` is gold from the outfit itself rather than
    // red or white, `number` comes from the person and `pattern` from the outermost element.
    const Look outfit(document.select_node("//outfit").node());
    EXPECT_EQ(outfit.name(), "ada_outfit");
    EXPECT_EQ(outfit.FillIn(R"({main} {number} id="plain" href="#{pattern}")"), R"(gold 7 id="plain" href="#plain")");
    EXPECT_THROW(outfit.FillIn("{trim}"), MissingError);
    // A reference needs its target in the same text. The call above has id="plain" and passes, but
    // here nothing defines the id that `{pattern}` turns into.
    EXPECT_THROW(outfit.FillIn(R"(href="#{pattern}")"), MissingError);
    EXPECT_THROW(outfit.garments(), MissingError);
}

TEST(Photo, ShowsNearestObjectOnTransparentBackground) {
    const auto ball = [](float z, float size, uint8_t red, uint8_t blue) {
        return Subject{Transformed(*shapes::Sphere(), Matrix4::Compose({0, 0, z}, {}, Vector3::one * size)),
                       {1, 1, {red, 0, blue, 255}}};
    };
    // The camera looks from +z, so the ball at z = 1 is in front.
    const Picture photo = TakePhoto({ball(1, 0.5f, 255, 0), ball(0, 1.5f, 0, 255)}, {40, 40, {}, 2});
    // Rows follow one another with 40 pixels each, so (20, 10) starts at byte (10 * 40 + 20) * 4 =
    // 1680. Offsets 0, 2 and 3 are red, blue and alpha.
    const auto at = [&](size_t x, size_t y) { return &photo.pixels[(y * 40 + x) * 4]; };
    // The red ball comes first in the list, so if later subjects simply painted over earlier ones,
    // the centre would be blue.
    EXPECT_GT(at(20, 20)[0], at(20, 20)[2] + 100);
    // Ten rows from the centre, the small ball has ended but the large one behind it hasn't.
    EXPECT_GT(at(20, 10)[2], at(20, 10)[0] + 100);
    EXPECT_EQ(at(20, 10)[3], 255);
    EXPECT_EQ(at(1, 1)[3], 0);
}

}  // namespace
}  // namespace hc
