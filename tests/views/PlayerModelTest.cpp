/*
 * Dresses a small artificial figure and checks which parts stay visible, which colours its merged
 * meshes have and which materials it wears. The fixture takes a player from a match, then
 * registers meshes, materials, templates and table rows for the figure. Make() builds the model
 * from these and from `shape`, and Shown() and ColoursOf() read the result. Both need a model, so
 * Make() has to come first, and rows or templates that a test adds must be in place before the
 * model uses them. Two tests about scene meshes borrow just the materials.
 */
#include "client/views/players/PlayerModel.h"

#include <gtest/gtest.h>

#include "client/halltables/GoodsConfig.h"
#include "client/views/CombineSkin.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

constexpr uint32_t kRedShirt = 901, kBlueShirt = 902, kScarf = 903, kHat = 904, kLost = 905;
constexpr uint32_t kHidesChest = 91;

// Tests run with a figure of their own, so that they don't depend on the appearance of the game's figures.
struct Model : testing::Test {
    Model() {
        player = StartOfflineMatch(client, {.isSeen = false}).playerMgr->GetPlayerByIndex(0);
        player->m_gender = core::GenderType::GT_MALE;
        // The three corners coincide, which is enough because the tests never look at the figure's
        // outline. The texture coordinate points to the middle of the texture, and the full weight
        // of 255 ties each vertex to the first bone, the head.
        auto triangle = std::make_shared<Mesh>();
        Vertex vertex;
        vertex.uv = {0.5f, 0.5f};
        vertex.weights = {255};
        triangle->vertices.assign(3, vertex);
        triangle->indices = {0, 1, 2};
        triangle->bones = {{"Bip001 Head", {}}};
        Assets::Instance().Add("Test/triangle", std::shared_ptr<const Mesh>(triangle));
        AddMaterial("skin", "Toon/Skin", {200, 150, 100, 255});
        AddMaterial("white", "Toon/Basic", {255, 255, 255, 255});
        AddMaterial("red", "Toon/Basic", {255, 0, 0, 255});
        AddMaterial("blue", "Toon/Basic", {0, 0, 255, 255});

        AddTemplate("Object/Player/body/doll",
                    R"(<object name="doll"><object name="root"><object name="Bip001 Head"/></object>)" +
                        Part("M_Body", "skin") + Part("M_Chest", "white") + "</object>");
        AddTemplate("Object/Player/head/doll/doll", R"(<object name="doll">)" + Part("Head", "skin") + "</object>");
        ConfigManager::GetConfig<BodyInfoListConfig>()->configs.InsertOrAssign(90, {90, "doll", "doll", 3, 1});
        // The table names the part without its prefix: "Chest" hides the object M_Chest. Clothes
        // refer to this row by its id.
        ConfigManager::GetConfig<FashionConfig>()->mapHideParts.InsertOrAssign(kHidesChest, {kHidesChest, "Chest"});

        AddClothing(kRedShirt, "red", eBodyPartName::Upper);
        AddClothing(kBlueShirt, "blue", eBodyPartName::Upper);
        AddClothing(kScarf, "white", eBodyPartName::Necklace);
        AddClothing(kHat, "blue", eBodyPartName::Hair);
        AddClothing(kLost, "", eBodyPartName::Upper);

        shape.SetBodyPart(eBodyPartName::Body, 90);
        shape.SetBodyPart(eBodyPartName::Upper, kRedShirt);
        // The same shape is stored as the role's default, in which the red shirt is the only piece
        // of clothing.
        ConfigManager::GetConfig<RoleShapeConfig>()->configs.InsertOrAssign(player->m_id(), shape);
    }

    // Fills the whole texture with one colour, so that any point of a combined texture reveals the
    // material it came from. The alpha of `colour` is ignored and always written as 255.
    static void AddMaterial(const std::string& name, const char* shader, Colour32 colour) {
        auto texture = std::make_shared<Texture>(name, 256, 256);
        for (int i = 0; i < 256 * 256; ++i)
            texture->EditPixels().insert(texture->pixels().end(), {colour.r, colour.g, colour.b, 255});
        auto material = std::make_shared<Material>();
        material->shader = shader;
        material->SetTexture(Name("_MainTex"), texture);
        material->SetTexture(Name("_BumpMap"), texture);
        Assets::Instance().Add("Test/" + name, material);
    }

    static std::string Part(const std::string& name, const std::string& paint) {
        return Format(R"(<object name="{0}"><MeshRenderer mesh="Test/triangle" material="Test/{1}"/></object>)", name,
                      paint);
    }

    // Adds a piece of clothing that hides M_Chest while it is worn. If `paint` is empty, the piece has table rows but
    // no template.
    void AddClothing(uint32_t id, const std::string& paint, eBodyPartName part) {
        const std::string name = Format("item{0}", id);
        if (!paint.empty()) {
            AddTemplate("Object/Fashion/Skin/" + name, R"(<object name="piece">)" + Part(name, paint) + "</object>");
        }
        FashionItem& item = ConfigManager::GetConfig<FashionConfig>()->configs.GetOrAdd(id);
        item.bindBoneName = "Bip001 Head";
        // The key "doll" must equal the name in the figure's body row, since clothes are matched
        // to a figure by it. The object in the template is called "item" plus the id, which is the
        // name that Shown() reports.
        item.fashion_matchs.InsertOrAssign("doll", {"doll", "Skin/" + name, {kHidesChest}});
        ConfigManager::GetConfig<GoodsConfig>()->goodsAttrConfig.GetOrAdd(id).sub_category =
            std::to_string(static_cast<int>(part));
    }

    PlayerModel& Make(bool isFashion) {
        // A second call destroys the previous model before it builds the next, so references into
        // the old one, including the result of an earlier Make(), become invalid.
        model.emplace(player).Init(shape, isFashion);
        return *model;
    }

    // Lists the enabled renderers in the order of the object tree, each name followed by a space.
    // A hat hangs on the head bone below "root", which precedes the body parts, so "item904" comes
    // before "M_Body".
    std::string Shown() const {
        std::string names;
        for (const Renderer* renderer : model->sceneObject()->GetComponentsBelow<Renderer>()) {
            if (renderer->enabled()) names += renderer->object().name + " ";
        }
        return names;
    }

    // Returns the colour of each triangle of a mesh, read from its texture.
    std::vector<std::string> ColoursOf(std::string_view name) const {
        const auto& renderer = *model->sceneObject()->Find(name)->GetComponent<MeshRenderer>();
        const Texture& atlas = *renderer.material->texture(Name("_MainTex"));
        EXPECT_LE(atlas.width, 256);
        EXPECT_EQ(renderer.bones.front().get(), model->head());
        std::vector<std::string> colours;
        // Steps by three because the test triangles share no vertices. The texture is taken to be
        // square, with four bytes per pixel: at a width of 256, the coordinate (0.5, 0.5) leads to
        // byte (128 * 256 + 128) * 4 = 131584.
        for (size_t i = 0; i < renderer.mesh->vertices.size(); i += 3) {
            const Vector2 at = renderer.mesh->vertices[i].uv * static_cast<float>(atlas.width);
            const uint8_t* const pixel =
                &atlas.pixels()[(static_cast<size_t>(at.y) * atlas.width + static_cast<size_t>(at.x)) * 4];
            colours.push_back(Format("{0:X2}{1:X2}{2:X2}", pixel[0], pixel[1], pixel[2]));
        }
        return colours;
    }

    TestClient client;
    // The match owns the player, so the pointer is valid while the client's match lives. The model
    // is declared after the client and is therefore destroyed before it.
    Player* player;
    RoleShape shape;
    std::optional<PlayerModel> model;
};

using Colours = std::vector<std::string>;

TEST_F(Model, CombinesIntoOneSkinMeshAndOneClothesMesh) {
    player->m_roleInfo.is_show_fashion = 1;
    // The blue shirt is listed twice but may yield just one triangle. Body and head share the skin
    // colour (200, 150, 100), which is C89664, while the white chest is covered and must not enter
    // either mesh.
    player->m_roleInfo.fashion_slot_info = {{.goods_id = kBlueShirt}, {.goods_id = kScarf}, {.goods_id = kBlueShirt}};
    GameUtils::CombineSkin(Make(false).sceneObject());
    EXPECT_EQ(Shown(), "Skin Fashion ");
    EXPECT_EQ(ColoursOf("Skin"), (Colours{"C89664", "C89664"}));
    EXPECT_EQ(ColoursOf("Fashion"), (Colours{"0000FF", "FFFFFF"}));

    // With fashion switched off, the slots are ignored although they are still filled, and the red
    // default shirt returns.
    player->m_roleInfo.is_show_fashion = 0;
    GameUtils::CombineSkin(Make(false).sceneObject());
    EXPECT_EQ(ColoursOf("Fashion"), (Colours{"FF0000"}));
}

TEST_F(Model, BodyPartReappearsWhenNoClothesCoverIt) {
    Make(true).DressOnFashion(kScarf);
    EXPECT_EQ(Shown(), "M_Body Head item901 item903 ");
    // An id of 0 takes off whatever is worn on that part. The scarf still covers the chest, and
    // Show(true) must not bring back parts that clothes hide.
    model->ChangeDress(0, eBodyPartName::Upper);
    model->Show(true);
    EXPECT_EQ(Shown(), "M_Body Head item903 ");
    model->UndressAll();
    EXPECT_EQ(Shown(), "M_Body M_Chest Head ");

    // The hat hides M_Chest, too, until the hat comes off.
    Make(true).ChangeDress(0, eBodyPartName::Upper);
    model->DressOnFashion(kHat);
    EXPECT_EQ(Shown(), "item904 M_Body Head ");
    model->ChangeDress(0, eBodyPartName::Hair);
    EXPECT_EQ(Shown(), "M_Body M_Chest Head ");
}

TEST_F(Model, TakingOffTriedClothesRestoresDefaultClothes) {
    // Both shirts belong to the upper body, so the blue one replaces the red one. The hat belongs
    // to another part and is added.
    Make(true).DressOnFashion(kBlueShirt);
    model->DressOnFashion(kHat);
    EXPECT_EQ(Shown(), "item904 M_Body Head item902 ");
    EXPECT_TRUE(model->head()->Find("item904(Clone)"));

    ConfigManager::GetConfig<RoleShapeConfig>()->configs.InsertOrAssign(1001, shape);
    // Taking off the tried shirt brings back the red default. The hat leaves nothing behind, as
    // the shape has no entry for its part.
    model->DressDownFashion(kBlueShirt);
    model->DressDownFashion(kHat);
    EXPECT_EQ(Shown(), "M_Body Head item901 ");
    model->DressOnFashion(kBlueShirt);
    EXPECT_EQ(Shown(), "M_Body Head item902 ");
}

TEST_F(Model, KeepsOldClothesIfModelOfNewOnesIsMissing) {
    // The error has to be announced before the next line provokes it.
    client.log().ExpectError("item905");
    Make(false).DressOnFashion(kLost);
    EXPECT_EQ(Shown(), "M_Body Head item901 ");
}

TEST_F(Model, MaterialsAreRestoredAfterHighlightAndGrey) {
    const auto& shirt = *Make(false).sceneObject()->Find("item901")->GetComponent<Renderer>();
    model->SetGetBallHightLight();
    // The second call comes while the highlight is still on. It must not remember the highlight as
    // the material to restore, or the shirt would never get its own back.
    model->SetGetBallHightLight();
    EXPECT_EQ(shirt.material->shader, "Unlit/Color");
    client.Run(0.5);
    EXPECT_EQ(shirt.material->shader, "Toon/Basic");

    const auto own = shirt.material, blue = Assets::Instance().material("Test/blue");
    model->SetSparkMaterial(std::make_shared<Material>(*blue));
    EXPECT_EQ(shirt.material->texture(Name("_MainTex")), blue->texture(Name("_MainTex")));
    model->RestoreMaterial();
    // The very same material object must return, not just an equal one.
    EXPECT_EQ(shirt.material, own);

    model->EnableGrey(true);
    model->EnableGrey(true);
    // A grey figure isn't highlighted: the shader stays grey. The shared skin material must keep
    // its shader as well, since other models may use it.
    model->SetGetBallHightLight();
    EXPECT_EQ(shirt.material->shader, "Toon/Basic-Grey");
    EXPECT_EQ(Assets::Instance().material("Test/skin")->shader, "Toon/Skin");
    model->EnableGrey(false);
    EXPECT_EQ(shirt.material->shader, "Toon/Basic");
}

TEST_F(Model, StaticMeshesKeepTheirPositionsWhenCombined) {
    AddTemplate("Test/crates", R"(<object name="crates" position="9 0 0">
        <object name="a" position="-2 0 0"><MeshRenderer mesh="Shape/Cube" material="Test/red"/></object>
        <object name="b" position="4 0 0"><MeshRenderer mesh="Shape/Cube" material="Test/blue"/></object></object>)");
    SceneObject& crates = *GameUtils::CombineStaticMesh(Instantiate("Test/crates"));
    client.Frame();
    EXPECT_EQ(crates.childCount(), 0u);
    // The centre is relative to the parent: (-2 + 4) / 2 = 1. If the parent's own position were
    // mistakenly included, it would be 10. The frame before lets the removed children disappear.
    EXPECT_NEAR(crates.GetComponent<MeshRenderer>()->mesh->bounds().centre.x, 1, 1e-4);
}

TEST_F(Model, EqualMaterialsAreSharedAndReducedMeshKeepsSize) {
    AddTemplate("Test/balls", R"(<object name="balls">
        <object name="a"><MeshRenderer mesh="Shape/Sphere" material="Test/red"/></object>
        <object name="b"><MeshRenderer mesh="Shape/Sphere" material="Test/red"/></object>
        <object name="c"><MeshRenderer mesh="Shape/Sphere" material="Test/blue"/></object></object>)");
    SceneObject& balls = *Instantiate("Test/balls");
    const auto look = [&](const char* name) { return balls.Find(name)->GetComponent<MeshRenderer>(); };
    // Gives b a material of its own with the same content. CombineScene must recognise the two as
    // equal and share one again, while the blue one stays apart.
    look("b")->OwnMaterial();
    ASSERT_NE(look("a")->material, look("b")->material);
    GameUtils::CombineScene(&balls);
    EXPECT_EQ(look("a")->material, look("b")->material);
    EXPECT_NE(look("a")->material, look("c")->material);

    // Keeps the original mesh alive for the comparison, as CompressMesh gives the object another
    // one.
    const std::shared_ptr<const Mesh> whole = look("a")->mesh;
    GameUtils::CompressMesh(&look("a")->object(), 0.05f);
    EXPECT_LT(look("a")->mesh->indices.size(), whole->indices.size() / 2);
    EXPECT_NEAR(look("a")->mesh->bounds().radius, whole->bounds().radius, 0.05f);
}

TEST_F(Model, ClothingEffectIsAttachedToBoneAndRemovedWithClothes) {
    AddTemplate("Object/Effect/Effect/glow", R"(<object name="sparks" position="0 1 0"/>)");
    FashionItem& shirt = ConfigManager::GetConfig<FashionConfig>()->configs.GetOrAdd(kBlueShirt);
    shirt.fashion_matchs.GetOrAdd("doll").body_type = FashionConfig::GetShap(1);
    // The entries differ in their number and bone. Just the one with number 1, the value passed to
    // GetShap, may appear, so the root must stay without an effect.
    shirt.pointsFashion = {{1, "Bip001 Head", "Effect/glow", {}}, {2, "root", "Effect/glow", {}}};
    Make(true).DressOnFashion(kBlueShirt);
    ASSERT_TRUE(model->head()->Find("glow"));
    EXPECT_FALSE(model->root()->Find("glow"));
    model->DressDownFashion(kBlueShirt);
    EXPECT_FALSE(model->head()->Find("glow"));
}

}  // namespace
}  // namespace hc
