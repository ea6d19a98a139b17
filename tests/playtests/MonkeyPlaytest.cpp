// Somebody who taps, drags and presses whatever there is, on a phone that loses its line, is put away, and restarted.
// Nothing that he does may bring an error, or keep him from the hall.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "client/common/GlobalConst.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/touch/BoxCollider.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

class Monkey {
public:
    Monkey(TestClient& client, uint32_t seed) : m_client(client), m_chance(seed) {}

    void Rampage(double seconds) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; Wait()) {
            const size_t mood = Below(1000);
            if (mood < 600) {
                TapAnyOf(Touchables());
            } else if (mood < 700) {
                Tap(AnyPlace());
            } else if (mood < 800) {
                const Vector2 from = AnyPlace();
                m_client.Drag(from, AnyPlace());
            } else if (mood < 980) {
                HoldKey();
            } else {
                HaveBadLuck();
            }
        }
    }

    // He still doesn't read, but he has learnt which buttons lead on. Lessons that have no such button a pupil does for him.
    bool FindHall(double seconds) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; Wait()) {
            const bool isHall = Scenes::Instance().active() == GlobalConst::SCENE_HALL;
            if (isHall && m_client.IsShown(In("UIHall", "Ways"))) return true;
            if (Pupil::IsLedByTheHand()) {
                Pupil(m_client).LearnUntil([] { return !Pupil::IsLedByTheHand(); }, seconds, "the lesson's end");
            }
            std::vector<const SceneObject*> choice = Touchables();
            if (Below(2) == 0) std::erase_if(choice, [](const SceneObject* object) { return !LeadsOn(*object); });
            TapAnyOf(choice);
        }
        m_client.Picture("lost");
        return false;
    }

private:
    size_t Below(size_t count) { return m_chance() % count; }

    Vector2 AnyPlace() {
        const auto x = static_cast<float>(Below(static_cast<size_t>(m_client.setup.screen.x)));
        return {x, static_cast<float>(Below(static_cast<size_t>(m_client.setup.screen.y)))};
    }

    static std::vector<const SceneObject*> Touchables() {
        std::vector<const SceneObject*> objects;
        for (const BoxCollider* collider : World::Instance().FindComponents<BoxCollider>()) {
            objects.push_back(&collider->object());
        }
        return objects;
    }

    static bool LeadsOn(const SceneObject& object) {
        constexpr std::array kWords = {"Back", "Close", "Continue", "OK",      "Ok",
                                       "Exit", "Leave", "Pause",    "Suggest", "Start"};
        return std::ranges::any_of(kWords,
                                   [&](const char* word) { return object.name.find(word) != std::string::npos; });
    }

    void TapAnyOf(const std::vector<const SceneObject*>& objects) {
        if (objects.empty()) return;
        const SceneObject& object = *objects[Below(objects.size())];
        m_client.Note("tap at " + object.path());
        Tap(m_client.PlaceOf(object));
    }

    void Tap(Vector2 place) {
        m_client.FingerDown(0, place);
        m_client.Frame();
        m_client.FingerUp(0);
        m_client.Frame();
    }

    void HoldKey() {
        using enum Key;
        constexpr std::array kKeys = {W, A, S, D, J, K, L, I, U, J, Escape, Backspace};
        const Key key = kKeys[Below(kKeys.size())];
        m_client.SetKey(key, true);
        m_client.Run(0.1 * static_cast<double>(1 + Below(6)));
        m_client.SetKey(key, false);
    }

    void HaveBadLuck() {
        constexpr std::array kSecondsAway = {2.0, 20.0, 61.0};
        const size_t luck = Below(10);
        if (luck < 5) {
            m_client.Note("a line is cut");
            m_client.servers().network().Cut(luck < 3 ? standin::kPlatformPort : standin::kRelayPort);
        } else if (luck < 9) {
            m_client.Note("into the background");
            m_client.GoToBackground(kSecondsAway[Below(kSecondsAway.size())]);
        } else {
            World::Instance().wantsToQuit = true;
        }
    }

    // Often for no more than a frame, as in a double tap.
    void Wait() {
        for (size_t frames = Below(3) == 0 ? 1 : 1 + Below(30); frames > 0; --frames) m_client.Frame();
        m_client.Tell();
        if (!World::Instance().wantsToQuit) return;
        m_client.Note("restart");
        m_client.Restart();
    }

    TestClient& m_client;
    std::mt19937 m_chance;
};

void LetLoose(uint32_t number, bool isNewcomer) {
    constexpr double kTenMinutes = 600;
    TestSetup setup;
    setup.framesPerSecond = 15;
    setup.servers.skipsIntroduction = !isNewcomer;
    TestClient client(setup);
    Monkey monkey(client, playtestSettings().seed * 2 + number);
    monkey.Rampage(kTenMinutes);
    EXPECT_TRUE(monkey.FindHall(2 * kTenMinutes));
}

TEST(monkey, WithAnAccount) {
    LetLoose(0, false);
}

TEST(monkey, AsANewcomer) {
    LetLoose(1, true);
}

}  // namespace
}  // namespace hc
