// The HUD's buttons for talking to the others. Which messages there are depends on the player's role and on who has the
// ball; after one was sent, all buttons rest for its cooldown. An arrow folds the whole corner away.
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
    // The numbers stand in the table of messages.
    enum class Possession : uint32_t { Unknown, Nobody, Rival, Mate, Mine };

    explicit QuickMessages(SceneObject& hud);

    // The list is open.
    bool ShowCustomMsg() const { return m_bShowCustomMsg; }
    void set_ShowCustomMsg(bool show);
    // The corner is unfolded.
    bool ShowAll() const { return m_bShowAll; }
    void set_ShowAll(bool show);
    // For matches in which nobody listens.
    void HideArrow();

    void Cool(float seconds);
    // `me` may be none.
    void Follow(const UBasketball& ball, Player* me);

private:
    struct MatchMsgBtn {
        MatchMsgBtn(SceneObject& button, const MatchMsg* message);
        void set_valid(bool isValid);

        Ref<SceneObject> btn;
        const MatchMsg* msg;  // none for the talk button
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
    std::vector<MatchMsgBtn> m_matchMsgBtns;          // the live ones, the talk button first
    Player* m_me = nullptr;
    Possession m_curMatchMsgCond = Possession::Unknown;
    uint32_t m_curMatchMsgRoleId = 0;
    bool m_bShowCustomMsg = false;
    bool m_bShowAll = true;
    bool m_hasComplained = false;
};

}  // namespace hc
