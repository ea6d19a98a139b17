// Keeps the name plates of a match apart on the screen. A ball over people's heads comes first: a dunk and a block are
// watched for it. Then come the local player's own plate, with his pointer, which is drawn over the others; whoever has
// the ball; and the rest. One that would touch an earlier one folds up to its badge; if that still touches, the badge
// steps aside, or fades until there is room. In a close-up only the plate of whom it is about is left.
#pragma once

#include <vector>

#include "stage/objects/Component.h"
#include "stage/widgets/Rect.h"

namespace hc {

class Camera;
class MatchView;
class Player;

// What holds a plate's parts: "Position", the badge; "Name"; and "You", the pointer. All measures are in its own units,
// of which each is as long on the screen as the other plates'.
class NamePlate : public Component {
public:
    const Player* player = nullptr;
    bool isMine = false;

    enum class Form { Whole, Badge, Gone };
    // One of its units, in that camera's pixels.
    float UnitOnScreen(const Camera& camera) const;
    // Where it would stand if nothing moved it.
    Vector2 PlaceOnScreen(const Camera& camera) const;
    // Around that place.
    Rect RectOf(Form form) const;

    Form form() const { return m_form; }
    Vector2 shift() const { return m_shift; }
    // It gets there within a moment. The uppermost has the highest depth.
    void Take(Form form, Vector2 shift, int depth);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    // Gives way at once, and comes back gently when there has been room for a while: so nothing flickers.
    struct Fade {
        float now = 1;
        float wait = 0;  // seconds
        void Follow(bool hasRoom, float seconds);
    };

    Form m_form = Form::Whole;
    Vector2 m_shift, m_shiftNow;
    Fade m_name, m_badge;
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
