// Tests the device, its bridge to a phone's services, and the windows for developers.
#include <imgui.h>

#include <thread>

#include "StageTest.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "stage/device/Device.h"
#include "stage/device/ScriptedPhone.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/Describe.h"
#include "stage/tools/DeveloperWindow.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

// Receives the phone's answers, which name an object and one of these functions. Bought leaves a
// line that TakeLog returns, and Fail throws, to show what an error in a receiver does to the
// answers after it.
class ShopListener : public Component {
public:
    void Bought(const std::string& receipt) { StageTest::Write(object().name + " got: " + receipt); }
    void Fail(const std::string& reason) { throw Error(reason); }
};

class DeviceTest : public StageTest {
protected:
    DeviceTest() {
        // Each test constructs a new fixture, but the static variable lets the description run
        // only once per process.
        static const bool isDescribed = [] {
            DescribeComponent<ShopListener>("ShopListener")
                .Function<&ShopListener::Bought>("Bought", {"receipt"})
                .Function<&ShopListener::Fail>("Fail", {"reason"});
            return true;
        }();
        EXPECT_TRUE(isDescribed);
    }
    // The bridge holds a plain pointer to a phone that is a local variable of a test. Destroying
    // the bridge keeps that pointer from reaching the next test.
    ~DeviceTest() override { PhoneBridge::Destroy(); }
};

TEST_F(DeviceTest, SimulatedPhoneServicesRespondAsConfigured) {
    // The price of "coins_60" comes from the entry with that argument, and "hat" gets the entry
    // without one. The texts in `returns` become typed values: "6" a number, "true" a bool, "none"
    // a string. In an answer, {0} and {1} are replaced by the arguments of the call, here coins_60
    // and 2, while the other braces stay.
    ScriptedPhone phone(R"(
        <phone>
            <call service="Shop" function="price" with="coins_60" returns="6"/>
            <call service="Shop" function="price" returns="none"/>
            <call service="Shop" function="buy" returns="true">
                <answer object="Listener" function="Fail">card refused</answer>
                <answer object="Listener" function="Bought">{"item": "{0}", "count": {1}}</answer>
            </call>
        </phone>)");
    PhoneBridge& bridge = PhoneBridge::Instance();
    EXPECT_EQ(bridge.Call("Shop", "price", {"coins_60"}), PhoneValue()) << "There is no phone yet.";
    bridge.phone = &phone;
    EXPECT_EQ(bridge.Call("Shop", "price", {"coins_60"}), PhoneValue(6));
    EXPECT_EQ(bridge.Call("Shop", "price", {"hat"}), PhoneValue("none"));
    EXPECT_THROW(bridge.Call("Shop", "steal"), MissingError);

    SceneObject& listener = SceneObject::Create("Listener");
    listener.AddComponent<ShopListener>();
    EXPECT_EQ(bridge.Call("Shop", "buy", {"coins_60", 2}), PhoneValue(true));
    EXPECT_EQ(TakeLog(), "") << "Answers wait for the main thread's next turn.";
    bridge.Deliver();
    const std::string log = TakeLog();
    // Fail has thrown before Bought is called, so an error in one receiver is logged and doesn't
    // hold up the next answer.
    EXPECT_NE(log.find("card refused"), log.npos);
    EXPECT_NE(log.find("Listener got: {\"item\": \"coins_60\", \"count\": 2}\n"), log.npos) << log;
    // The first Deliver has emptied the queue, so no answer arrives twice.
    bridge.Deliver();
    EXPECT_EQ(TakeLog(), "");

    bridge.Call("Shop", "buy", {"coins_60", 1});
    // The listener still exists when its two answers are queued. Receivers are therefore looked up
    // on delivery, and a missing one is only logged.
    listener.DestroyNow();
    // Send may be called from another thread. The join makes sure that the message is queued
    // before Deliver, as the third one.
    std::thread([&] { bridge.Send("Listener", "Bought", "late"); }).join();
    bridge.Deliver();
    EXPECT_EQ(TakeLog(),
              "The phone's message for Listener.Fail has no receiver.\n"
              "The phone's message for Listener.Bought has no receiver.\n"
              "The phone's message for Listener.Bought has no receiver.\n");
}

TEST_F(DeviceTest, DeviceKeepsItsIdAndOpensOnlyWebAddresses) {
    const TemporaryFolder folder;
    Device device;
    device.set_folder(folder.path());
    const std::string id = device.id();
    EXPECT_EQ(id.size(), 32u);
    // A second Device with the same folder stands for the next start of the program: the id must
    // come from what the first one stored there.
    Device later;
    later.set_folder(folder.path());
    EXPECT_EQ(later.id(), id);
    const TemporaryFolder another;
    Device other;
    other.set_folder(another.path());
    EXPECT_NE(other.id(), id);

    for (const char* address : {"", "file:///etc/passwd", "--help", "javascript:alert(1)", "httpx://a"})
        EXPECT_FALSE(device.OpenAddress(address)) << address;
}

// Otherwise guests on different phones would share an account.
TEST_F(DeviceTest, PhoneThatReturnsAPlaceholderGetsARandomId) {
    constexpr const char* kRealId = "9f2c41d07be85a36";
    // Plays one start of the program on a phone that gives this answer. The folder is what remains
    // between starts. The phone ends with the lambda, so the bridge must let go of it before.
    const auto idWith = [](const std::string& answer, const TemporaryFolder& folder) {
        ScriptedPhone phone(
            Format(R"(<phone><call service="Activity" function="getDeviceId" returns="{0}"/></phone>)", answer));
        PhoneBridge::Instance().phone = &phone;
        Device device;
        device.set_folder(folder.path());
        const std::string id = device.id();
        PhoneBridge::Instance().phone = nullptr;
        return id;
    };
    for (const char* placeholder : {"null", "unknown", "未知设备", "00000000-0000-0000-0000-000000000000"}) {
        // Two folders stand for two phones that return the same placeholder.
        const TemporaryFolder first, second;
        const std::string id = idWith(placeholder, first);
        EXPECT_EQ(id.size(), 32u) << id;
        EXPECT_NE(TakeLog().find(placeholder), std::string::npos) << placeholder;
        EXPECT_NE(idWith(placeholder, second), id);
        // The stored id wins over the real one that comes later. Otherwise a guest would lose the
        // account at the second start.
        EXPECT_EQ(idWith(kRealId, first), id) << "The phone returns its id only at the second start.";
    }

    const TemporaryFolder installed, again, old;
    EXPECT_EQ(idWith(kRealId, installed), kRealId);
    // A new folder, as after a new installation, gives the same id again, because it's the phone's
    // own.
    EXPECT_EQ(idWith(kRealId, again), kRealId);
    // A placeholder that is already stored is kept, although it wouldn't be accepted as a new
    // answer.
    WriteFile(old.path() / "device-id", "unknown");
    EXPECT_EQ(idWith("unknown", old), "unknown") << "An older version has stored this id.";
    // Placeholders are logged, but a real id must not appear in the log.
    EXPECT_EQ(TakeLog().find(kRealId), std::string::npos);
}

class NumberWindow : public DeveloperWindow {
public:
    const char* title = "";
    bool fails = false;

protected:
    void OnWindow() override {
        ImGui::Begin(title);
        ImGui::Text("some words");
        // The error leaves the window open, as End is skipped. Dear ImGui needs an End for each
        // Begin, so whoever catches the error has to restore that balance before other windows are
        // drawn.
        if (fails) throw Error("no number");
        ImGui::End();
    }
};

TEST_F(DeviceTest, ErrorInDeveloperWindowDoesntAffectOthers) {
    NumberWindow& broken = SceneObject::Create("Tools").AddComponent<NumberWindow>();
    broken.title = "Broken";
    broken.fails = true;
    // The titles must differ, because Dear ImGui identifies windows by title and would merge two
    // of the same name.
    SceneObject::Create("Tools").AddComponent<NumberWindow>().title = "Fine";
    World::Instance().Frame(0.02);
    World::Instance().Frame(0.02);
    EXPECT_NE(TakeLog().find("no number"), std::string::npos);
    const DrawList& list = World::Instance().drawList();
    ASSERT_EQ(list.cameras().size(), 1u);
    EXPECT_GE(list.cameras()[0].calls.size(), 2u) << "Both are seen.";
}

}  // namespace
}  // namespace hc
