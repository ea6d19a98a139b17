// The bar that times a jump shot, beside the local player. It fills through the sections of his wind-up, and glows for
// a moment when he has let go in a good one.
#pragma once

#include <array>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Player;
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
    void Glow(bool isPerfect);
    Routine Fade();

    Player* m_player = nullptr;
    Ref<SceneObject> _bar;
    Ref<Sprite> _progressBar, _effect, _effectGreen;
    RoutineHandle m_fade;
    bool isEffectPlaying = false;
};

}  // namespace hc
