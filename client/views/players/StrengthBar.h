// The bar that times a jump shot, beside the local player. It fills up to the best moment of his wind-up, and empties
// again after it. It stops where he lets go, says how good that was, and glows for a moment if it was.
#pragma once

#include <array>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;
class Player;
class ShootStrength;
class Sprite;

class StrengthBar : public Component {
public:
    // Of the sections 1 to 3; white for any other.
    static Colour GetSectionColor(uint32_t section);

    Player* player() const { return m_player; }
    // Whoever sets him takes him away before he is gone.
    void set_player(Player* player);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    Sprite* SpriteAt(std::string_view path) const;
    void ShowSections() const;
    void MoveLine(const ShootStrength& strength, float seconds);
    void TellGrade(const ShootStrength& strength);
    void Glow(bool isPerfect);
    Routine Fade();

    Player* m_player = nullptr;
    Ref<SceneObject> _bar;
    Ref<Sprite> _progressBar, _effect, _effectGreen;
    Ref<Label> m_word;
    RoutineHandle m_fade;
    bool isEffectPlaying = false;
    float m_lastFill = 0;       // the match's own, and
    float m_sinceLastFill = 0;  // for how many seconds it has been that
};

}  // namespace hc
