/*
 * Tests a small tree of views whose nodes add what happens to them to one shared string, so that
 * the order of calls across the tree can be compared as text. The fixture hangs two children on a
 * root with three slots and leaves slot 1 free. A test acts on the tree and then reads the string
 * with Told(), which also empties it, so the next comparison sees only what came after.
 */
#include <gtest/gtest.h>

#include "client/resources/pools/ObjectPoolManager.h"
#include "client/views/ViewBase.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

class Node : public ViewBase {
public:
    Node(char letter, std::string& told, int slots = 0) : ViewBase(slots), m_name(1, letter), m_told(told) {}
    std::string name() const override { return m_name; }

    std::function<void()> onUpdate = [] {};

protected:
    void OnEnable() override { Tell("+"); }
    void OnDisable() override { Tell("-"); }
    void RegisterListeners() override { Tell("listens"); }
    void UnregisterListeners() override { Tell("leaves"); }
    void OnLoadingCompleteImpl() override { Tell("loaded"); }
    void OnDestroy() override { Tell("ends"); }
    void InitPreloadList(PreloadList& list) override { list.InsertUnique("Kit/Card", 2); }
    void OnUpdate(float deltaTime) override {
        Tell("!");
        onUpdate();
    }

private:
    void Tell(const char* what) { m_told += m_name + what + " "; }

    std::string m_name;
    std::string& m_told;
};

struct ViewTree : testing::Test {
    // Slot 2 is filled before slot 0, so the expected "a" before "c" shows that the order comes
    // from the slots.
    ViewTree() {
        root.SetChild(2, std::make_unique<Node>('c', told));
        root.SetChild(0, std::make_unique<Node>('a', told));
    }
    std::string Told() { return std::exchange(told, {}); }

    TestClient client;
    std::string told;
    // Comes after told, to which it holds a reference, and so is destroyed before it.
    Node root{'r', told, 3};
};

TEST_F(ViewTree, EnablesParentsFirstAndRegistersListenersOnce) {
    root.Update(1);
    root.OnLoadingComplete();
    EXPECT_EQ(Told(), "rloaded aloaded cloaded ");
    root.set_enabled(true);
    root.set_enabled(true);
    EXPECT_EQ(Told(), "r+ rlistens a+ alistens c+ clistens ");
    root.SetChild(1, std::make_unique<Node>('b', told));
    root.Update(1);
    EXPECT_EQ(Told(), "b+ blistens r! a! b! c! ");
    // Switching off and on again gives neither "leaves" nor "listens": listeners stay until
    // Destroy().
    root.set_enabled(false);
    root.set_enabled(true);
    EXPECT_EQ(Told(), "r- a- b- c- r+ a+ b+ c+ ");
    root.Destroy();
    EXPECT_EQ(Told(), "rends aends aleaves bends bleaves cends cleaves rleaves ");
}

TEST_F(ViewTree, RefusesASlotThatIsTakenOrIsNotThere) {
    client.log().ExpectError("r Child at index 0 already existed.");
    client.log().ExpectError("r Illegal index:3");
    EXPECT_TRUE(root.SetChild(0, std::make_unique<Node>('x', told)));
    EXPECT_TRUE(root.SetChild(3, std::make_unique<Node>('x', told)));
    EXPECT_EQ(root.GetChild<Node>(0)->name(), "a");
}

TEST_F(ViewTree, CanBeDestroyedDuringUpdateOfChild) {
    root.set_enabled(true);
    // The root is destroyed from inside its own Update(), so c must not get its "!" any more.
    root.GetChild<Node>(0)->onUpdate = [this] { root.Destroy(); };
    Told();
    root.Update(1);
    EXPECT_EQ(Told(), "r! a! rends aends aleaves cends cleaves rleaves ");
}

TEST_F(ViewTree, AddsUpPreloadedObjectsAndReturnsThemToPool) {
    ViewBase::PreloadList list;
    root._InitPreloadList(list);
    // Three nodes ask for 2 each: 3 * 2 = 6.
    EXPECT_EQ(*list.Find("Kit/Card"), 6);
    ASSERT_TRUE(ViewBase::TryGetObject("Kit/Card"));
    EXPECT_FALSE(ObjectPoolManager::Instance().TakenPaths().empty());
    root.Destroy();
    EXPECT_TRUE(ObjectPoolManager::Instance().TakenPaths().empty());
}

}  // namespace
}  // namespace hc
