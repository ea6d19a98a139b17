// Newcomers who can't do all that a lesson asks for. Each goes the whole way: from the first start through the tutorial
// into the hall, and from there through every lesson of the practice court and back. Not each earns every award, but
// nobody may be stuck. With --seed, others of their kind.
#include <gtest/gtest.h>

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

class Newcomer {
public:
    Newcomer(size_t fingers, double secondsOfShot) : client(SetupFor(fingers)) { pupil.secondsOfShot = secondsOfShot; }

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
            client.Note(Format("{0}: {1}", drill.title,
                               MainPlayer::Instance().IsPractiseCompleted(id) ? "passed" : "not passed"));
        }
        Learn(In("UIPracticeCourt", "Duel"));
    }

private:
    static TestSetup SetupFor(size_t fingers) {
        TestSetup setup;
        setup.fingers = fingers;
        setup.servers.skipsIntroduction = false;
        return setup;
    }

    // They would first lead him through a career match.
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
        pupil.LearnUntil(isOver, 400, "the way back from " + card);
        client.RunUntilScene("Hall", 30);
        client.RunUntilGone(In("UISwitchLoading"));
        if (client.IsShown(In("PractiseResult"))) client.Tap(In("PractiseResult", "Window/OK"));
        if (!client.IsShown(In("UIPracticeCourt"))) OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    }

    TestClient client;
    Pupil pupil{client};
};

// As with a mouse: he holds the stick or a button, never both.
TEST(newcomers, WithOneFinger) {
    Newcomer(1, 0).GoTheWholeWay();
}

TEST(newcomers, WhoAlwaysLetGoTooEarly) {
    Newcomer(2, 0.3).GoTheWholeWay();
}

TEST(newcomers, WithOneFingerWhoLetGoTooEarly) {
    Newcomer(1, 0.3).GoTheWholeWay();
}

}  // namespace
}  // namespace hc
