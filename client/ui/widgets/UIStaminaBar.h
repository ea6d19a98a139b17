// The arc at a player's feet that shows his stamina: green, then yellow, then red.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class Player;
class Sprite;

class UIStaminaBar : public Component {
public:
    Player* m_attachedPlayer = nullptr;  // not owned; switch the bar off before he is destroyed

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    Ref<Sprite> m_progBar;
};

}  // namespace hc
