// The HUD's buttons for quick messages to the other players. Which messages are offered depends on the player's role
// and on who has the ball. After one is sent, all buttons are disabled for its cooldown. An arrow hides the buttons.
// The button that opens the list of messages, and the list itself, are optional parts of the HUD's template.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/objects/Ref.h"

namespace hc {

class MatchMsg;
class Player;
class SceneObject;
class UBasketball;
class UIAppointment;

class QuickMessages {
public:
    // Who has the ball. The table of messages uses these numbers in its conditions.
    enum class Possession : uint32_t { Unknown, Nobody, Rival, Mate, Mine };

    explicit QuickMessages(SceneObject& hud);

    // Whether the list of messages is open.
    bool ShowCustomMsg() const { return m_bShowCustomMsg; }
    void set_ShowCustomMsg(bool show);
    // Whether the buttons are shown. The player can hide them with the arrow.
    bool ShowAll() const { return m_bShowAll; }
    void set_ShowAll(bool show);
    // Hides the buttons and their arrow, for matches in which nobody would read the messages.
    void HideArrow();

    // Counts down the buttons' cooldowns.
    void UpdateCooldowns(float seconds);
    // Updates which messages are offered, depending on who has the ball. `me` is the local player, or `nullptr`.
    void Follow(const UBasketball& ball, Player* me);

private:
    struct MatchMsgBtn {
        MatchMsgBtn(SceneObject& button, const MatchMsg* message);
        void set_valid(bool isValid);

        Ref<SceneObject> btn;
        const MatchMsg* msg;  // nullptr for the button that opens the list
        bool valid = false;
        float cooldown = 0;  // seconds left
    };

    void Rebuild(Possession possession);
    std::vector<const MatchMsg*> MessagesFor(Possession possession) const;
    SceneObject& ButtonAt(size_t index);
    void OnArrowClick();
    void OnButtonClick(SceneObject& clicked);
    void CloseBooking() const;

    Ref<SceneObject> goShortMsgFolder, goCustomMsg, gridBgSpriteNode, m_grid;
    Ref<UIAppointment> m_booking;
    Subscription m_bookingOpened;
    std::vector<Ref<SceneObject>> btnCustomItemList;  // copies of the grid's first child
    std::vector<MatchMsgBtn> m_matchMsgBtns;          // the buttons in use; the first one opens the list
    Player* m_me = nullptr;
    Possession m_curMatchMsgCond = Possession::Unknown;
    uint32_t m_curMatchMsgRoleId = 0;
    bool m_bShowCustomMsg = false;
    bool m_bShowAll = true;
    bool m_hasComplained = false;
};

}  // namespace hc
