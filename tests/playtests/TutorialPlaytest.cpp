// A newcomer's first minutes: the tutorial, his name, and the guides of the hall.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Format.h"
#include "client/account/MainPlayer.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Newcomer.h"
#include "stage/play/Scenes.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TestSetup Newcomer() {
    TestSetup setup;
    setup.servers.skipsIntroduction = false;
    return setup;
}

class tutorial : public testing::Test {
protected:
    static bool IsWelcome() { return Scenes::Instance().active() == "Welcome"; }

    // True when it has just begun.
    bool NoteStep() {
        const PractiseStep* const step = Pupil::Step();
        if (!step || (!steps.empty() && steps.back() == step->ID)) return false;
        client.Note(Format("step {0} {1}", step->ID, step->name));
        steps.push_back(step->ID);
        return true;
    }

    void LearnToTheEnd() {
        pupil.LearnUntil([this] { return NoteStep(), IsWelcome(); }, 300, "the tutorial's end");
    }

    void TakeName() {
        client.RunUntilShown(In("UIWelcome"));
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap("Form/Suggest");
        client.Tap("Form/Start");
        client.RunUntilShown(In("UIHall"), 20);
    }

    // Taps what the guide's step points at, or its tip.
    void FollowGuide(uint32_t id) {
        const auto isThere = [id] {
            return GuideSystem::Instance().curStep() && GuideSystem::Instance().curStep()->ID == id;
        };
        client.RunUntil(isThere, 20, Format("the guide's step {0}", id));
        client.RunUntilGone(In("UISwitchLoading"));
        client.Run(1);
        client.Picture(Format("guide_{0}", id));
        const std::string button = GuideSystem::Instance().curStep()->highlightButton;
        const SceneObject& target = client.RunUntilShown(button.empty() ? In("GuideTip") : button);
        client.FingerDown(0, client.PlaceOf(target));
        client.Frame();
        client.FingerUp(0);
        client.RunUntil([&] { return !isThere(); }, 3, "the step's end");
    }

    TestClient client{Newcomer()};
    Pupil pupil{client};
    std::vector<uint32_t> steps;
};

TEST_F(tutorial, LeadsFromTheLoginToTheFirstMatchAndTheFirstRaisedRole) {
    const auto isOver = [this] {
        if (NoteStep() && !(Pupil::Step()->voiceover + Pupil::Step()->dialog).empty()) {
            pupil.thumbs().LetGo();
            client.Run(0.6);
            client.Picture(Format("step_{0}", steps.back()));
        }
        return IsWelcome();
    };
    pupil.LearnUntil(isOver, 240, "the tutorial's end");

    std::vector<uint32_t> told;
    for (const std::string& body : client.servers().Heard(msg::MsgID::FirstFightGuideModuleReqID)) {
        told.push_back(Decode<msg::FirstFightGuideModuleReq>(body).sub_id);
    }
    const PractiseStepConfig& table = *ConfigManager::GetConfig<PractiseStepConfig>();
    std::vector<uint32_t> passed = {table.GetFirstStep()->ID};
    for (size_t i = 0; i < steps.size(); ++i) {
        const bool hasPassed = i + 1 == steps.size() || steps[i + 1] == table.GetStep(steps[i])->next;
        if (hasPassed && steps[i] != passed.front()) passed.push_back(steps[i]);
    }
    EXPECT_EQ(told, passed);

    TakeName();
    for (const uint32_t step : {13101, 13102, 13103, 13104}) FollowGuide(step);
    ScriptedPerson(client).PlayToEnd();
    LeaveResults(client);
    client.Tap(In("UICareer", "Back"));
    for (const uint32_t step : {13201, 13202, 13203}) FollowGuide(step);
    client.Run(1);
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(1002));
}

// In each new step he first does nothing for a minute, and then everything at once.
TEST_F(tutorial, AClumsyPersonIsNeverStuck) {
    std::set<uint32_t> fumbled;
    const auto isOver = [&] {
        if (!NoteStep() || !fumbled.insert(steps.back()).second) return IsWelcome();
        const uint32_t step = steps.back();
        const auto hasGoneOn = [&] { return !Pupil::Step() || Pupil::Step()->ID != step; };
        pupil.thumbs().LetGo();
        for (int frame = 0; frame < 60 * 30 && !hasGoneOn(); ++frame) client.Frame();
        for (const Key key : {Key::K, Key::I, Key::U, Key::S, Key::L, Key::J, Key::A}) {
            if (hasGoneOn()) break;
            client.SetKey(key, true);
            client.Run(0.2);
            client.SetKey(key, false);
        }
        return false;
    };
    pupil.LearnUntil(isOver, 3000, "the tutorial's end");
}

TEST_F(tutorial, BeginsAgainAfterARestartUntilItHasEnded) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 172; }, 200,
                     "the block, where time stands still");
    client.Restart();
    LearnToTheEnd();
    EXPECT_LT(steps.front(), 110u);

    client.Restart();
    client.RunUntilScene("Welcome", 30);
    TakeName();
    FollowGuide(13101);
    FollowGuide(13102);
    client.Restart();
    for (const uint32_t step : {13102, 13103}) FollowGuide(step);
}

}  // namespace
}  // namespace hc
