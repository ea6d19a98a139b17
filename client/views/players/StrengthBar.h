// The bar below the local player's feet, for the timing of his jump shot. It fills until the best moment of his
// wind-up, and then empties again. When he releases the button, it stops, shows how good the timing was, and glows if
// it was good. It stays visible for a moment after the ball has left his hand, so that he can read this.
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
    // Returns the colour of section 1, 2 or 3, and white for any other.
    static Colour GetSectionColor(uint32_t section);

    Player* player() const { return m_player; }
    // Call this with `nullptr` before the player is destroyed.
    void set_player(Player* player);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    Sprite* SpriteAt(std::string_view path) const;
    void ShowSections() const;
    void MoveLine(const ShootStrength& strength, float seconds);
    void TellGrade(const ShootStrength& strength);
    void ShowWord(const ShootStrength& strength) const;
    void Glow(bool isPerfect);
    Routine Fade();

    Player* m_player = nullptr;
    Ref<SceneObject> _bar;
    Ref<Sprite> _progressBar, _effect, _effectGreen;
    Ref<Label> m_word;
    RoutineHandle m_fade;
    bool m_isWindingUp = false;
    bool isEffectPlaying = false;
    float m_lastFill = 0;       // last fill level from the match
    float m_sinceLastFill = 0;  // seconds since m_lastFill changed
};

}  // namespace hc
