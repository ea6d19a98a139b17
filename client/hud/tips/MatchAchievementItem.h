// The card for a player's achievement, such as ten rebounds. It slides in, moves up when the next card comes, and
// fades. Each of the three levels has its own design.
#pragma once

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/play/Tween.h"

namespace hc {

class Player;
class Sprite;
struct MatchAchievement;

class MatchAchievementItem : public Component {
public:
    void ReStart(const Player& player, const MatchAchievement& achievement);
    void MoveUp();

    // The tween that fades the card out. When it has finished, the code that placed the card must remove the card.
    Tween& fadeAway() const { return *m_fadeAway; }

protected:
    void OnCreated() override;

private:
    static void Fill(const SceneObject& design, const Player& player, const MatchAchievement& achievement);
    static void ShowPortrait(Sprite& icon, uint32_t id);

    Ref<Tween> slideIn, moveUp, m_fadeAway;
    Subscription m_climbed;
};

}  // namespace hc
