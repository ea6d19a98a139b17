// Small hints that all lessons show.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/terms/Command.h"
#include "stage/objects/Component.h"

namespace hc {

class Sprite;
class UController;

namespace Hints {

// Creates a copy of a template. Returns `nullptr` if there is no such template.
SceneObject* Make(std::string_view path, SceneObject* parent = nullptr);
// Adds a ring to the button that serves a command, or removes it. Returns that button, or `nullptr`.
SceneObject* HighlightButton(UController* controller, Command command, bool highlight);
// Puts the buttons at their final positions at once.
void SkipEntryAnimation(UController& controller);

}  // namespace Hints

// A finger on a point, which asks the player to put his thumb there. Turning it shows where to push.
class TouchGuideUp : public Component {
public:
    std::string fingerNormal, fingerClick, pointNormal, pointClick;  // sprites

    // Turns the hint, except for the finger, which stays upright.
    void set_angle(float degrees);
    float angle() const;
    void Click() { Wear(fingerClick, pointClick); }
    void Normal() { Wear(fingerNormal, pointNormal); }

protected:
    void OnCreated() override;

private:
    void Wear(const std::string& fingerSprite, const std::string& pointSprite) const;

    Ref<SceneObject> fingerNode;
    Ref<Sprite> finger, point;
};

}  // namespace hc
