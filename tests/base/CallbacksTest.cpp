// Tests events and listener lists: who is called, in what order, and what happens if the list changes during a call.
#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

using Lines = std::vector<std::string>;

// Handlers append their letter to `called`, so the string shows who ran and in which order.
class EventTest : public testing::Test {
protected:
    // Keep the returned Subscription: destroying it unsubscribes the handler.
    Subscription Add(char name) {
        return event.Add([this, name](int) { called += name; });
    }
    // Clears `called` first, so the result covers this call alone. The argument 1 serves as the
    // depth in the nested test.
    std::string Call() {
        called.clear();
        event(1);
        return called;
    }

    Event<int> event;
    std::string called;
};

TEST_F(EventTest, CallsInOrderOfAddingUntilTheSubscriptionEnds) {
    std::optional<Subscription> a = Add('a');
    Subscription b = Add('b');
    const Subscription c = Add('c');
    EXPECT_EQ(Call(), "abc");
    a.reset();
    EXPECT_EQ(Call(), "bc");
    b.Remove();
    b.Remove();
    EXPECT_EQ(Call(), "c");
    // The new handler goes to the end of the order, not to the old place of b, hence "cd".
    b = Add('d');
    EXPECT_EQ(Call(), "cd");
    // Set replaces whatever was added before, so c and d are dropped although their Subscriptions
    // still exist.
    const Subscription e = event.Set([this](int) { called += 'e'; });
    EXPECT_EQ(Call(), "e");
    event.Clear();
    EXPECT_TRUE(event.empty());
    EXPECT_EQ(Call(), "");
}

TEST_F(EventTest, AddingOrRemovingDuringCallAffectsOnlyLaterCalls) {
    // Keeps the new Subscriptions alive beyond the handler. Without it, x would be gone before the
    // second call.
    std::vector<Subscription> added;
    Subscription b;
    // The first call goes on with the receivers it began with, so b still runs after its removal.
    // The second call reaches the x added by the first, but not the x that it adds itself.
    const Subscription a = event.Add([&](int) {
        called += 'a';
        b.Remove();
        added.push_back(Add('x'));
    });
    b = Add('b');
    EXPECT_EQ(Call(), "ab");  // b is still called, x not yet
    EXPECT_EQ(Call(), "ax");

    const Subscription clearing = event.Set([&](int) {
        called += 'c';
        event.Clear();
    });
    const Subscription d = Add('d');
    EXPECT_EQ(Call(), "cd");
    EXPECT_EQ(Call(), "");
}

// Unlike Remove, which lets a running call finish with the old receivers, destroying the
// Subscription skips b in the same call.
TEST_F(EventTest, DestroyingSubscriptionDuringCallTakesEffectAtOnce) {
    std::optional<Subscription> b;
    const Subscription a = event.Add([&](int) {
        called += 'a';
        b.reset();
    });
    b = Add('b');
    const Subscription c = Add('c');
    EXPECT_EQ(Call(), "ac");
}

TEST_F(EventTest, ReceiverMayDestroyItselfAndEventDuringCall) {
    const std::string text = "long enough to live on the heap, not in the handler";
    auto owned = std::make_unique<Event<>>();
    std::optional<Subscription> self;
    Subscription other = owned->Add([&] { called += 'o'; });
    // The handler reads its captures after its subscription and its event are gone, so the
    // callable must stay alive until it returns. The first four letters of `text` follow the 'o'
    // of the other handler: "olong".
    self = owned->Add([&, text] {
        self.reset();
        owned.reset();
        called += text.substr(0, 4);
    });
    (*owned)();
    EXPECT_EQ(called, "olong");
    other.Remove();  // its event no longer exists
}

TEST_F(EventTest, NestedCallIncludesNewReceivers) {
    Subscription inner;
    // The outer call, with depth 1, writes 'a', adds i and calls again. The inner call writes 'a'
    // and 'i'. The outer one began before i was added and doesn't reach it: "aai".
    const Subscription a = event.Add([&](int depth) {
        called += 'a';
        if (depth == 0) return;
        inner = Add('i');
        event(0);
    });
    EXPECT_EQ(Call(), "aai");
}

struct INamed : Listener {
    virtual void OnCall(int value) = 0;
};

struct Named : INamed {
    Named(std::string& called_, char name_) : called(called_), name(name_) {}
    void OnCall(int value) override {
        called += name;
        if (action) action();
    }
    std::string& called;
    char name;
    // Runs after the name is written, and lets a test change the list in the middle of a
    // notification.
    std::function<void()> action;
};

class ListenerListTest : public testing::Test {
protected:
    std::string Call() {
        called.clear();
        list.Notify(&INamed::OnCall, 1);
        return called;
    }

    // Declared before the listeners, which hold a reference to it.
    std::string called;
    LogRecorder log;
    ListenerList<INamed> list;
    Named a{called, 'a'}, b{called, 'b'}, c{called, 'c'};
};

// Priority 0 puts b first. a and c share priority 5 and keep the order in which they were added.
TEST_F(ListenerListTest, NotifiesLowerPriorityValuesFirstThenByOrderOfAdding) {
    list.AddListener(&a, 5);
    list.AddListener(&b, 0);
    list.AddListener(&c, 5);
    EXPECT_EQ(Call(), "bac");
    list.RemoveListener(&a);
    EXPECT_EQ(Call(), "bc");
    EXPECT_EQ(log.Take(), Lines());
}

TEST_F(ListenerListTest, MisuseIsLoggedAndDoesNoHarm) {
    list.AddListener(nullptr, 0);
    list.RemoveListener(nullptr);
    list.RemoveListener(&a);
    EXPECT_EQ(log.Take(), (Lines{"warning: Listener is null.", "warning: Listener is null.",
                                 "error: Listener haven't registered."}));
    list.AddListener(&a, 0);
    list.AddListener(&a, 1);
    EXPECT_EQ(log.Take(), Lines{"error: Listener already registered."});
    // The second AddListener logs an error, yet a is notified twice. One RemoveListener takes out
    // both entries.
    EXPECT_EQ(Call(), "aa");
    list.RemoveListener(&a);
    EXPECT_EQ(Call(), "");
}

TEST_F(ListenerListTest, DestroyedListenerIsSkippedEvenIfItsAddressIsReused) {
    std::optional<Named> dying(std::in_place, called, 'd');
    list.AddListener(&*dying, 0);
    list.AddListener(&a, 1);
    // The optional builds the new object in its own storage, so the address stays the same. The
    // list therefore can't tell listeners apart by address alone.
    dying.emplace(called, 'e');  // at the same address as the dead listener, but not added
    EXPECT_EQ(Call(), "a");
    list.AddListener(&*dying, 2);
    EXPECT_EQ(log.Take(), Lines());
    EXPECT_EQ(Call(), "ae");
}

// Unlike Event, the list applies changes to the running notification: c, added with priority 9, is
// still reached, and b is skipped.
TEST_F(ListenerListTest, AddingOrRemovingDuringCallTakesEffectAtOnce) {
    a.action = [&] {
        a.action = nullptr;
        list.AddListener(&c, 9);
        list.RemoveListener(&b);
    };
    list.AddListener(&a, 0);
    list.AddListener(&b, 1);
    EXPECT_EQ(Call(), "ac");
}

}  // namespace
}  // namespace hc
