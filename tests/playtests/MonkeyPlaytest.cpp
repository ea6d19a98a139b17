// Taps, drags and presses keys at random. Meanwhile the phone loses its connection or goes to the background, and the
// servers fall silent, forget the player or log him out. There may be no error, and the player must always get back to
// the hall without restarting the game.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "client/common/GlobalConst.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/touch/BoxCollider.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/Traveller.h"

namespace hc {
namespace {

using Reach = MemoryNetwork::Reach;
constexpr std::array kLinks = {standin::kLoginPort, standin::kPlatformPort, standin::kRelayPort};

class Monkey {
public:
    Monkey(TestClient& client, uint32_t seed) : m_client(client), m_random(seed) {}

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
                InjectFault();
            }
        }
        m_silentUntil = 0;
        LetServersSpeak();
    }

    // Continues to tap at random until the hall is shown. Half of the taps go only to buttons that lead towards the
    // hall. Lessons have no such button, so a Pupil plays them.
    bool FindHall(double seconds) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; Wait()) {
            const bool isHall = Scenes::Instance().active() == GlobalConst::SCENE_HALL;
            if (isHall && m_client.IsShown(In("UIHall", "Ways"))) return true;
            // A message in front of the lesson must be closed first.
            const auto canLearn = [this] {
                return Pupil::IsGuided() && !m_client.IsShown("accreditPrompt") && !m_client.IsShown("PopupMessage");
            };
            if (canLearn()) Pupil(m_client).LearnUntil([&] { return !canLearn(); }, seconds, "the lesson's end");
            std::vector<const SceneObject*> choice = Touchables();
            if (Below(2) == 0) std::erase_if(choice, [](const SceneObject* object) { return !LeadsOn(*object); });
            TapAnyOf(choice);
        }
        m_client.Picture("lost");
        return false;
    }

private:
    size_t Below(size_t count) { return m_random() % count; }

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
        if (object.path().find("/Drills/") != std::string::npos) return false;  // only starts another drill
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

    void InjectFault() {
        constexpr std::array kSecondsAway = {2.0, 20.0, 61.0, 360.0};
        TestServers& servers = m_client.servers();
        const size_t luck = Below(16);
        if (luck < 5) {
            m_client.Note("a line is cut");
            servers.network().Cut(luck < 3 ? standin::kPlatformPort : standin::kRelayPort);
        } else if (luck < 9) {
            m_client.Note("into the background");
            m_client.GoToBackground(kSecondsAway[Below(kSecondsAway.size())]);
        } else if (luck < 12) {
            m_client.Note("silence");
            m_silentUntil = Clock::Seconds() + static_cast<double>(5 + Below(90));
            for (const uint16_t port : kLinks) {
                if (luck == 9 || port == standin::kRelayPort) servers.network().set_reach(port, Reach::silent);
            }
        } else if (luck == 12) {
            m_client.Note("the servers forget everybody");
            servers.Restart();
        } else if (m_silentUntil == 0 && !servers.Heard(msg::MsgID::EnterPlatID).empty()) {
            luck == 13 ? TakeAccountOver(m_client) : ForceLogout();
        }
    }

    void ForceLogout() {
        constexpr auto kLast = static_cast<uint32_t>(msg::LogoutType::LOGOUT_GAME_IN_BLACK_LIST);
        const auto type = static_cast<uint32_t>(Below(kLast + 1));
        m_client.Note(Format("sent away: {0}", static_cast<msg::LogoutType>(type)));
        m_client.servers().Push(msg::MsgID::LogoutRespID, msg::LogoutResp{.type = type});
    }

    void LetServersSpeak() {
        if (Clock::Seconds() < m_silentUntil) return;
        m_silentUntil = 0;
        for (const uint16_t port : kLinks) m_client.servers().network().set_reach(port, Reach::open);
    }

    // Waits up to 30 frames, but often only one, as in a double tap.
    void Wait() {
        for (size_t frames = Below(3) == 0 ? 1 : 1 + Below(30); frames > 0; --frames) m_client.Frame();
        m_client.Tell();
        LetServersSpeak();
        World::Instance().wantsToQuit = false;  // the game goes on, whatever was tapped
    }

    TestClient& m_client;
    std::mt19937 m_random;
    double m_silentUntil = 0;
};

void LetLoose(uint32_t number, bool isNewcomer) {
    constexpr double kTenMinutes = 600;
    TestSetup setup;
    setup.framesPerSecond = 15;
    setup.servers.skipsIntroduction = !isNewcomer;
    TestClient client(setup);
    client.log().AllowError("Unhandled pack");  // requests that silent servers left unanswered
    Monkey monkey(client, playtestSettings().seed * 2 + number);
    monkey.Rampage(kTenMinutes);
    ASSERT_TRUE(monkey.FindHall(2 * kTenMinutes));
    Traveller(client).FindMatch();  // the hall must lead to a match

    // The data that is left on the device must not stop a later start, either.
    client.Restart();
    EXPECT_TRUE(monkey.FindHall(kTenMinutes));
}

TEST(monkey, GameSurvivesRandomInputFromExistingPlayer) {
    LetLoose(0, false);
}

TEST(monkey, GameSurvivesRandomInputFromNewPlayer) {
    LetLoose(1, true);
}

}  // namespace
}  // namespace hc
