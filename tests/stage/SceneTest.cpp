// Tests look-ups in the scene, and the positions of objects that get another parent.
#include "StageTest.h"
#include "base/Errors.h"

namespace hc {
namespace {

class SceneTest : public StageTest {
protected:
    World& world = World::Instance();
};

TEST_F(SceneTest, FindsObjectsByNameTagAndComponent) {
    Tag::Define("Popups");
    SceneObject& hidden = SceneObject::Create("Hidden");
    SceneObject& hall = SceneObject::Create("Hall");
    SceneObject& window = SceneObject::Create("Window", &hall);
    SceneObject& text = SceneObject::Create("Text", &window);
    SceneObject& hiddenText = SceneObject::Create("Text", &hidden);
    for (SceneObject* object : {&hidden, &hall, &text}) object->tag = Tag("Popups");
    Witness& mark = text.AddComponent<Witness>();
    Witness& hiddenMark = hiddenText.AddComponent<Witness>();
    hidden.SetActive(false);

    // A search in the whole scene finds only active objects.
    EXPECT_EQ(world.Find("Text"), &text);
    EXPECT_EQ(world.Find("Window/Text"), &text);
    EXPECT_EQ(world.Find("Hidden"), nullptr);
    EXPECT_EQ(world.FindAllByTag("Popups"), (std::vector<SceneObject*>{&hall, &text}));
    EXPECT_THROW(world.FindByTag("Pupops"), MissingError);
    EXPECT_EQ(world.FindComponents<Witness>(), std::vector<Witness*>{&mark});

    // An object's Find() and FindDeep() also find inactive objects, GetComponentBelow() only on request. Find() needs
    // the whole path, FindDeep() only the name.
    EXPECT_EQ(hidden.Find("Text"), &hiddenText);
    EXPECT_EQ(hall.Find("Text"), nullptr);
    EXPECT_EQ(hall.FindDeep("Text"), &text);
    EXPECT_EQ(text.Find("../../Window"), &window);
    EXPECT_EQ(hidden.GetComponentBelow<Witness>(), nullptr);
    EXPECT_EQ(hidden.GetComponentBelow<Witness>(Inactive::Include), &hiddenMark);
    EXPECT_EQ(SceneObject::Create("Letter", &text).GetComponentAbove<Witness>(), &mark);
}

TEST_F(SceneTest, ReparentingKeepsWorldOrLocalPosition) {
    SceneObject& parent = SceneObject::Create("Parent");
    parent.transform.set_local({10, 0, 0}, Quaternion::Euler(0, 90, 0), {2, 2, 2});
    SceneObject& child = SceneObject::Create("Child");
    child.transform.set_local({0, 0, 3}, Quaternion::Euler(0, 90, 0), {4, 4, 4});

    child.SetParent(&parent, Keep::World);
    EXPECT_NEAR(Distance(child.transform.position(), {0, 0, 3}), 0, 1e-4f);
    EXPECT_NEAR(Distance(child.transform.forward(), Vector3::right), 0, 1e-4f);
    EXPECT_NEAR(Distance(child.transform.localScale(), {2, 2, 2}), 0, 1e-4f);

    child.SetParent(nullptr);
    child.transform.set_localPosition({0, 0, 3});
    child.SetParent(&parent);
    EXPECT_NEAR(Distance(child.transform.position(), {16, 0, 0}), 0, 1e-4f);

    // Children move with their parent.
    parent.transform.set_localPosition({0, 5, 0});
    EXPECT_NEAR(Distance(child.transform.position(), {6, 5, 0}), 0, 1e-4f);
    EXPECT_THROW(parent.SetParent(&child), ArgumentError);
}

}  // namespace
}  // namespace hc
