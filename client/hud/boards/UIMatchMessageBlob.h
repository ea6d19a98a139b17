// The speech bubbles of one team: a quick message appears over its sender's head for a moment, and follows him. Each
// player has one bubble at most.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class MatchMsg;
class MatchView;
class Player;

class UIMatchMessageBlob : public Component {
public:
    // Shows the message over its sender, the player whose index is `msg.playerId`.
    void AddNewBlob(const MatchMsg& msg, bool home);
    void RemoveCurrnetBlob(const Player* player);
    void UpdateView();

    MatchView* matchView = nullptr;
    float m_dispearTime = 1.5f;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    struct MsgBlob {
        Ref<SceneObject> goBtn;
        int sender;
        Subscription timeUp;
    };

    void RemoveBlobOf(int sender);

    Ref<SceneObject> m_goBlob;  // hidden object of which all speech bubbles are copies
    std::vector<MsgBlob> m_goBlobs;
};

}  // namespace hc
