// Prevents the name plates of a match from overlapping on the screen. The local player's plate comes first: it always
// stays whole, and is drawn above the others. Next comes the player with the ball, then all others.
//
// A plate that would touch an earlier one is reduced to its badge. If the badge still touches, it moves aside, or fades
// out until there is room. A plate turns transparent while it would hide a ball above the players' heads, so that a
// dunk or a block can be seen. In a close-up, only the plate of the player in focus is visible.
#pragma once

#include <vector>

#include "stage/objects/Component.h"
#include "stage/widgets/Rect.h"

namespace hc {

class Camera;
class Label;
class MatchView;
class Panel;
class Player;

// A name plate and its parts. All lengths are in the plate's own units, which have the same size on the screen for all
// plates.
class NamePlate : public Component {
public:
    Ref<Panel> panel;
    Ref<SceneObject> badge;
    Ref<Label> nameLabel;
    const Player* player = nullptr;
    bool isMine = false;
    bool isTransparent = false;  // whether the plate is transparent, so that it doesn't hide the ball

    enum class Form { Whole, Badge, Gone };
    // Returns the position of the point on the screen, in this plate's units.
    Vector2 ScreenPositionOf(const Vector3& point, const Camera& camera) const;
    // Returns the area that the plate covers when it has the form `form`, relative to its position on the screen.
    Rect RectOf(Form form) const;
    bool Hides(const Vector3& ball, const Camera& camera) const;

    Form form() const { return m_form; }
    Vector2 shift() const { return m_shift; }
    // Sets the plate's form, offset and depth. The plate takes a moment to change its form and to move. It covers
    // plates with a lower depth.
    void Take(Form form, Vector2 shift, int depth);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    Form m_form = Form::Whole;
    Vector2 m_shift, m_shiftNow;
    float m_unfolded = 1;  // 0: only the badge is visible; 1: the whole plate is
    float m_alpha = 1;
};

class NamePlates : public Component {
public:
    void Add(NamePlate& plate) { m_plates.emplace_back(plate); }

protected:
    void OnLateUpdate(const StageTime& time) override;

private:
    std::vector<Ref<NamePlate>> m_plates;
};

}  // namespace hc
