/*
 * Notes what happens in a match in two ways. Sent inputs and sound events arrive through
 * subscriptions, and are noted as they occur. The phase, the button captions and the score are
 * read after each frame's update instead, and noted only when they differ from the value seen
 * last. Both run in a component on a scene object of its own.
 */
#include "tests/rig/HudWatcher.h"

#include <map>

#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

// A button without a label and one with an empty text both give "-", so each caption keeps its
// position in the list: "Shoot, -, Pass" means that the second button has none.
std::string Captions(const UController& controller) {
    std::string captions;
    for (const UController::Button& button : controller.m_btns) {
        const std::string caption = button.caption ? button.caption->text() : "";
        FormatTo(captions, "{0}{1}", captions.empty() ? "" : ", ", caption.empty() ? "-" : caption);
    }
    return captions;
}

class HudWatcher : public Component {
public:
    // Has to run before the first OnLateUpdate(), which uses m_client. The callbacks refer to the
    // client, so it must outlive this component.
    void Begin(TestClient& client) {
        m_client = &client;
        m_pairs = InputReader::Instance().onSent.Add([&client](InputDirection direction, Command command) {
            client.Note(Format("pair {0} {1}", static_cast<int>(direction), command));
        });
        m_sounds = MatchSoundPlayer::Instance().onEvent.Add([&client](int32_t number) {
            const MatchSoundEvent evt{number};
            if (evt != MatchSoundEvent::FootStep && evt != MatchSoundEvent::BallOnGround)
                client.Note(Format("event {0}", evt));
        });
    }

protected:
    void OnLateUpdate(const StageTime& time) override {
        const MatchView* const view = MatchView::Current();
        if (!view) return;
        Follow("phase", EnumText(view->match()->curState()));
        if (view->m_uiController) Follow("buttons", Captions(*view->m_uiController));
        if (m_client->IsShown("LeftScore/root") && m_client->IsShown("RightScore/root")) {
            Follow("board",
                   Format("{0} : {1}", m_client->TextOf("LeftScore/root"), m_client->TextOf("RightScore/root")));
        }
    }

private:
    // Stores the new value and compares the one it replaces. If the board stays at "02 : 00" for
    // 100 frames, that makes one note. The values are kept between matches, so a new match that
    // begins with the same captions doesn't note them again.
    void Follow(const std::string& what, const std::string& now) {
        if (std::exchange(m_known[what], now) != now) m_client->Note(what + " " + now);
    }

    TestClient* m_client = nullptr;
    std::map<std::string, std::string> m_known;
    Subscription m_pairs, m_sounds;
};

}  // namespace

void WatchHud(TestClient& client) {
    SceneObject& eye = SceneObject::Create("HudWatcher");
    // The match is in another scene than the hall, so the watcher has to survive the change.
    eye.staysAcrossScenes = true;
    eye.AddComponent<HudWatcher>().Begin(client);
}

}  // namespace hc
