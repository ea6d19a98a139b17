/*
 * Offers the quick messages that suit the player's role and the ball's holder, and sends the one
 * he clicks. Follow compares the situation with the one the buttons were built for and calls
 * Rebuild when it differs. Rebuild fills m_matchMsgBtns, which the click handler searches and
 * UpdateCooldowns counts down. The scene objects behind the buttons are kept in btnCustomItemList
 * and reused.
 */
#include "client/hud/boards/QuickMessages.h"

#include "base/Debug.h"
#include "base/Find.h"
#include "client/common/Hierarchy.h"
#include "client/hud/boards/UIAppointment.h"
#include "client/session/match/GameMsgSender.h"
#include "client/ui/ScreenParts.h"
#include "client/ui/Screens.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

// MessagesFor leaves out messages of any other menu type.
constexpr uint32_t kMenuOfTheList = 3;
constexpr Colour kResting = {0.6f, 0.6f, 0.6f, 1};

}  // namespace

// Since `valid` starts as false, this call takes full effect. It gives a reused scene object its
// normal colour back if it was greyed by a cooldown.
QuickMessages::MatchMsgBtn::MatchMsgBtn(SceneObject& button, const MatchMsg* message) : btn(button), msg(message) {
    set_valid(true);
}

void QuickMessages::MatchMsgBtn::set_valid(bool isValid) {
    // UpdateCooldowns calls this every time for buttons that are ready, so an unchanged state must
    // return before the recursive recolouring.
    if (std::exchange(valid, isValid) == isValid) return;
    GameUtils::SetWidgetColorRecursive(btn.get(), valid ? Colour() : kResting);
    if (auto* const shrinking = btn->GetComponent<PressScale>()) shrinking->set_enabled(valid);
    if (auto* const click = btn->GetComponent<ButtonSound>()) click->set_enabled(valid);
}

// The arrow must exist in the template. The handlers capture `this`, so the object must stay at
// its address while they are connected.
QuickMessages::QuickMessages(SceneObject& hud)
    : goShortMsgFolder(PartOf(hud, "RightButton/ButtonArrow"))
    , goCustomMsg(hud.Find("RightButton/LeftButton/ButtonTalk"))
    , gridBgSpriteNode(hud.Find("RightButton/LeftButton/gridBgSprite"))
    , m_grid(hud.Find("RightButton/LeftButton/gridBgSprite/Grid"))
    , m_booking(GameUtils::GetComponentInChild<UIAppointment>(&hud, "RightButton/Booking/AppointNode")) {
    // Closes the list of messages when the player opens the box with other players' requests for a match
    // (UIAppointment), because the two would overlap.
    if (m_booking) m_bookingOpened = m_booking->onOpened.Add([this] { set_ShowCustomMsg(false); });
    AddClick(*goShortMsgFolder, [this](SceneObject&) { OnArrowClick(); });
    if (goCustomMsg) AddClick(*goCustomMsg, [this](SceneObject& button) { OnButtonClick(button); });
    // The first child is only the pattern that ButtonAt copies, so it stays hidden.
    if (m_grid) m_grid->children().at(0)->SetActive(false);
    set_ShowCustomMsg(false);
    set_ShowAll(true);
}

// --- display

void QuickMessages::set_ShowCustomMsg(bool show) {
    m_bShowCustomMsg = show;
    if (gridBgSpriteNode) gridBgSpriteNode->SetActive(show);
}

// Leaves m_bShowCustomMsg unchanged, so a list that was open when the arrow hid it comes back with
// the next click on the arrow.
void QuickMessages::set_ShowAll(bool show) {
    m_bShowAll = show;
    if (goCustomMsg) goCustomMsg->SetActive(show);
    if (gridBgSpriteNode && m_bShowCustomMsg) gridBgSpriteNode->SetActive(show);
}

void QuickMessages::HideArrow() {
    // With m_bShowAll false, Follow doesn't rebuild the buttons either.
    set_ShowAll(false);
    goShortMsgFolder->SetActive(false);
}

// --- each frame

void QuickMessages::UpdateCooldowns(float seconds) {
    for (MatchMsgBtn& button : m_matchMsgBtns) {
        button.cooldown -= seconds;
        if (button.cooldown <= 0) button.set_valid(true);
    }
}

void QuickMessages::Follow(const UBasketball& ball, Player* me) {
    m_me = me;
    // Only a ball in the state eUseBall has a holder here. In any other state it counts as
    // nobody's.
    const Player* const holder = ball.m_ballState() == BallState::eUseBall ? ball.m_owner() : nullptr;
    if (holder && !me) {
        if (!std::exchange(m_hasComplained, true)) Debug::LogWarning("No quick messages: the account has no player.");
        return;
    }
    // A holder without a local player has returned above, so `me` is valid wherever its team is
    // read. A change that is skipped while the list is open isn't lost: the stored condition still
    // differs at the next call after it closes.
    const Possession possession = !holder                        ? Possession::Nobody
                                  : holder == me                 ? Possession::Mine
                                  : holder->m_team == me->m_team ? Possession::Mate
                                                                 : Possession::Rival;
    // Doesn't change the messages while their list is open, because another message would appear under the player's
    // finger.
    if (m_bShowAll && !m_bShowCustomMsg &&
        (possession != m_curMatchMsgCond || (me && me->m_id() != m_curMatchMsgRoleId)))
        Rebuild(possession);
}

// Creates the buttons again, which also ends their cooldown.
void QuickMessages::Rebuild(Possession possession) {
    m_matchMsgBtns.clear();
    m_curMatchMsgCond = possession;
    // Must be set before MessagesFor, which looks up the role by it.
    m_curMatchMsgRoleId = m_me ? m_me->m_id() : 0;
    if (!m_me) return;
    if (goCustomMsg) m_matchMsgBtns.emplace_back(*goCustomMsg, nullptr);
    if (!m_grid) return;
    size_t count = 0;
    for (const MatchMsg* message : MessagesFor(possession)) {
        SceneObject& button = ButtonAt(count++);
        button.SetActive(true);
        if (Label* const words = button.GetComponentBelow<Label>(Inactive::Include)) words->set_text(message->desc());
        m_matchMsgBtns.emplace_back(button, message);
    }
    // Hides leftover copies instead of destroying them. If five were in use and three messages fit
    // now, the copies at 3 and 4 are hidden and wait for reuse.
    for (; count < btnCustomItemList.size(); ++count) btnCustomItemList[count]->SetActive(false);
    PartOf<Grid>(*m_grid, ".").LayOutLater();
}

std::vector<const MatchMsg*> QuickMessages::MessagesFor(Possession possession) const {
    const RoleBaseData* const role = ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(m_curMatchMsgRoleId);
    if (!role) {
        Debug::LogErrorFormat("Unable to find role base: {0}", m_curMatchMsgRoleId);
        return {};
    }
    std::vector<const MatchMsg*> offered;
    for (const uint32_t id : role->match_msg_ids) {
        // The condition is the number of the enum value: with Rival, which is 2, a message with
        // the conditions 1 and 2 fits. The results point into the table of messages, so it must
        // stay in place while the buttons use them.
        const auto fits = [&](const MatchMsg& message) {
            return message.id == id && std::ranges::count(message.conds, static_cast<uint32_t>(possession)) > 0;
        };
        const MatchMsg* const message = FindIf(ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs, fits);
        if (message && message->menu_type == kMenuOfTheList) offered.push_back(message);
    }
    return offered;
}

SceneObject& QuickMessages::ButtonAt(size_t index) {
    // Rebuild asks for the indices in order from 0, so at most one copy is missing at a time. The
    // click handler is added only on creation, so reuse doesn't connect it twice.
    if (index == btnCustomItemList.size()) {
        SceneObject& copy = InstantiateAs(Format("Message{0}", index + 1), m_grid->child(0), m_grid.get());
        AddClick(copy, [this](SceneObject& button) { OnButtonClick(button); });
        btnCustomItemList.emplace_back(copy);
    }
    return *btnCustomItemList[index];
}

// --- clicks

void QuickMessages::OnArrowClick() {
    CloseBooking();
    set_ShowAll(!m_bShowAll);
    TweenRotation::Begin(*goShortMsgFolder, 0.1f, {0, 0, m_bShowAll ? 0.0f : 180.0f}).ease = Ease::Out;
}

void QuickMessages::OnButtonClick(SceneObject& clicked) {
    CloseBooking();
    // Looks only among the buttons in use, and one that is cooling down is ignored. The box with
    // requests has already been closed in either case.
    const MatchMsgBtn* const button = FindBy(m_matchMsgBtns, &MatchMsgBtn::btn, Ref<SceneObject>(clicked));
    if (!button || !button->valid) return;
    const MatchMsg* const message = button->msg;
    if (!message) return set_ShowCustomMsg(!m_bShowCustomMsg);
    // Includes the button that opens the list, so the list can't be opened again until the
    // cooldown ends.
    for (MatchMsgBtn& resting : m_matchMsgBtns) {
        resting.set_valid(false);
        resting.cooldown = static_cast<float>(message->cd);
    }
    set_ShowCustomMsg(false);
    if (m_me) GameMsgSender::SendGameShortMsg(*m_me, message->id, static_cast<uint32_t>(message->recvType));
}

void QuickMessages::CloseBooking() const {
    if (m_booking && m_booking->isOn()) m_booking->CloseDlg();
}

}  // namespace hc
