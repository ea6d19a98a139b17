// The card that praises a player for a number that he has reached. It slides in, climbs when the next one comes, and
// fades; each of the three levels has a face of its own.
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

    // Whoever placed the card takes it away when this has ended.
    Tween& fadeAway() const { return *m_fadeAway; }

protected:
    void OnCreated() override;

private:
    static void Fill(const SceneObject& face, const Player& player, const MatchAchievement& achievement);
    static void ShowPortrait(Sprite& icon, uint32_t id);

    Ref<Tween> slideIn, moveUp, m_fadeAway;
    Subscription m_climbed;
};

}  // namespace hc
