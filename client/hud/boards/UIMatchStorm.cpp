/*
 * Builds the match clock and the pause button under their nodes, and forwards clock calls to the
 * TimerBoard. OnCreated() must have run before the clock is used, so a subclass that overrides it
 * has to call it. Requests to show a part that the storm modes lack end in Unsupported(), which
 * throws.
 */
#include "client/hud/boards/UIMatchStorm.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "client/hud/HudParts.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIMatch.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Screens.h"
#include "stage/touch/EventListener.h"

namespace hc {

void UIMatchStorm::OnCreated() {
    const auto make = [](std::string_view path, SceneObject& parent) -> SceneObject& {
        return PartOrEmpty(MakeForMatch(path, &parent), path, &parent);
    };
    m_timerBoard = make("Prefab/GUI/TimerBoard", PartOf(object(), "TimerNode")).GetOrAdd<TimerBoard>();
    m_timerBoard->set_backgroundVisible(false);
    m_goExit = make("Prefab/GUI/ButtonPause", PartOf(object(), "ButtonBack/ButtonBack"));
    // The handlers capture nothing, so they don't depend on this HUD still existing when the
    // player confirms.
    m_pauseClick = EventListener::Get(*m_goExit).onClick.Set(
        [](SceneObject&) { UIMatch::AskToLeave([] { MatchMsgCenter::Instance().OptionExitMatch(); }); });
}

TimerBoard* UIMatchStorm::timerBoard() const {
    return m_timerBoard.get();
}

SceneObject* UIMatchStorm::goExit() const {
    return m_goExit.get();
}

void UIMatchStorm::set_enableBack(bool enable) {
    // The pause button was created below this node, so it appears and disappears with it.
    ShowPart(object(), "ButtonBack", enable);
}

void UIMatchStorm::UpdateGameTime(float seconds) {
    m_timerBoard->UpdateTime(seconds);
}

void UIMatchStorm::ShowGameCounterUI(bool show) {
    m_timerBoard->SetVisible(show);
}

void UIMatchStorm::ShowMsg(MSGType msg, bool show) {
    if (show) Unsupported("ShowMsg");
}

void UIMatchStorm::Show24CounterUI(bool show) {
    if (show) Unsupported("Show24CounterUI");
}

void UIMatchStorm::HightlightTime(bool highlight, const SceneObject* effectTemplate) {
    if (highlight) Unsupported("HightlightTime");
}

void UIMatchStorm::Unsupported(std::string_view what) const {
    // Never returns, which lets an override with a return type consist of this call alone.
    throw Error(Format("{0} doesn't implement {1}.", className(), what));
}

}  // namespace hc
