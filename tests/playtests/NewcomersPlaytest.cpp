// Plays as newcomers who can't do, or don't do, all that a lesson asks for. Each goes the whole way: from the first
// start through the tutorial into the hall, and from there through every lesson of the practice court and back. Nobody
// may get stuck. `--seed` changes what they try at random.
#include <gtest/gtest.h>

#include <random>

#include "base/Format.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/play/Scenes.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

struct Habits {
    size_t fingers = 2;
    double secondsOfShot = 0;      // see Pupil::secondsOfShot
    double secondsOfFumbling = 0;  // time that he spends with random keys at the start of each lesson
};

class Newcomer {
public:
    explicit Newcomer(const Habits& habits) : client(SetupFor(habits)), m_habits(habits) {
        pupil.secondsOfShot = habits.secondsOfShot;
    }

    void GoTheWholeWay() {
        pupil.LearnUntil([] { return Scenes::Instance().active() == "Welcome"; }, 300, "the tutorial's end");
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap("Form/Suggest");
        client.Tap("Form/Start");
        client.RunUntilShown(In("UIHall"), 20);
        SkipGuides();

        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
        for (const auto& [id, drill] : ConfigManager::GetConfig<PractiseConfig>()->configs) {
            if (id == GameMatch_Practise::kTutorial) continue;
            Learn(Format("Drills/Drill{0}/Widget", id));
            if (m_habits.secondsOfFumbling > 0) continue;  // the random keys may have spoilt the lesson
            // The lessons about shots and rebounds need good timing, which takes practice. Everybody must complete all
            // other lessons that have an award.
            const bool needsTiming = drill.title == "PRACTICE_SHOOT" || drill.title == "PRACTICE_REBOUND";
            EXPECT_TRUE(MainPlayer::Instance().IsPractiseCompleted(id) || needsTiming || drill.awards.empty())
                << drill.title;
        }
        Learn(In("UIPracticeCourt", "Duel"));
    }

private:
    static TestSetup SetupFor(const Habits& habits) {
        TestSetup setup;
        setup.fingers = habits.fingers;
        setup.servers.skipsIntroduction = false;
        return setup;
    }

    // Marks the guides as completed. Otherwise they would first lead the player through a career match.
    void SkipGuides() {
        client.servers().Change([](standin::Account& account) {
            for (const uint32_t id : {1001, 1002, 1003, 1004, 1005, 1006})
                account.info.guide_info->info.push_back({.id = id, .value = 1});
        });
        client.Restart();
        client.RunUntilShown(In("UIHall"), 30);
    }

    void Learn(const std::string& card) {
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap(card);
        client.RunUntil([] { return CurrentMatch() && CurrentMatch()->running; }, 30, "the lesson");
        const auto isOver = [this] {
            for (const char* button :
                 {"UIGuide(Clone)/Button", "Window/goout_btn", "GoodsAcquirePopup(Clone)/Window/OK"}) {
                if (!client.IsShown(button)) continue;
                pupil.thumbs().LetGo();
                client.Tap(button);
            }
            return !CurrentMatch();
        };
        Fumble(isOver);
        pupil.LearnUntil(isOver, 400, "the way back from " + card);
        client.RunUntilScene("Hall", 30);
        client.RunUntilGone(In("UISwitchLoading"));
        if (client.IsShown(In("PractiseResult"))) client.Tap(In("PractiseResult", "Window/OK"));
        if (!client.IsShown(In("UIPracticeCourt"))) OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    }

    // Presses two random keys at a time, for random times.
    void Fumble(const std::function<bool()>& isOver) {
        constexpr Key kKeys[] = {Key::W, Key::A, Key::S, Key::D, Key::J, Key::K, Key::L, Key::I, Key::U, Key::Space};
        const double end = Clock::Seconds() + m_habits.secondsOfFumbling;
        while (Clock::Seconds() < end && !isOver()) {
            const Key keys[] = {kKeys[m_random() % std::size(kKeys)], kKeys[m_random() % std::size(kKeys)]};
            for (const Key key : keys) client.SetKey(key, true);
            client.Run(0.05 + m_random() % 20 * 0.06);
            for (const Key key : keys) {
                client.SetKey(key, false);
                client.Run(m_random() % 8 * 0.05);
            }
        }
    }

    TestClient client;
    Pupil pupil{client};
    const Habits m_habits;
    std::mt19937 m_random{playtestSettings().seed};
};

// With one finger, as with a mouse, he holds either the stick or a button.
TEST(newcomers, PlayerWithOneFingerGetsThroughAllLessons) {
    Newcomer({.fingers = 1}).GoTheWholeWay();
}

TEST(newcomers, PlayerWhoReleasesTooEarlyGetsThroughAllLessons) {
    Newcomer({.secondsOfShot = 0.3}).GoTheWholeWay();
}

// In other matches, such short taps are only feints.
TEST(newcomers, PlayerWhoTapsShootGetsThroughAllLessons) {
    Newcomer({.secondsOfShot = 0.1}).GoTheWholeWay();
}

TEST(newcomers, OneFingerPlayerWhoReleasesTooEarlyGetsThroughAllLessons) {
    Newcomer({.fingers = 1, .secondsOfShot = 0.3}).GoTheWholeWay();
}

TEST(newcomers, PlayerWhoPressesRandomKeysGetsThroughAllLessons) {
    Newcomer({.secondsOfFumbling = 40}).GoTheWholeWay();
}

}  // namespace
}  // namespace hc
