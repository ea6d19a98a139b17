// Keeps the name plates of a match apart on the screen. The local player's own always stands whole, with his pointer, and
// is drawn over the others; then come whoever has the ball and the rest. One that would touch an earlier one folds up to
// its badge; if that still touches, the badge steps aside, or fades until there is room. None hides a ball over people's
// heads: a dunk and a block are watched for it. In a close-up only the plate of whom it is about is left.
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

// What holds a plate's parts. All measures are in its own units, of which each is as long on the screen as the other
// plates'.
class NamePlate : public Component {
public:
    Ref<Panel> panel;
    Ref<SceneObject> badge;
    Ref<Label> nameLabel;
    const Player* player = nullptr;
    bool isMine = false;
    bool isVeiled = false;  // one can see through it

    enum class Form { Whole, Badge, Gone };
    // As that camera sees it.
    Vector2 PlaceOnScreen(const Vector3& point, const Camera& camera) const;
    // Around its player's place.
    Rect RectOf(Form form) const;
    bool Hides(const Vector3& ball, const Camera& camera) const;

    Form form() const { return m_form; }
    Vector2 shift() const { return m_shift; }
    // It gets there within a moment. The uppermost has the highest depth.
    void Take(Form form, Vector2 shift, int depth);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    Form m_form = Form::Whole;
    Vector2 m_shift, m_shiftNow;
    float m_unfolded = 1;  // 0: only the badge is left
    float m_shown = 1;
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
