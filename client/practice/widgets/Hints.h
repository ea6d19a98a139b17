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

// Creates a copy of the XML template at `path`. Returns nullptr if there is no such template.
SceneObject* Make(std::string_view path, SceneObject* parent = nullptr);
// Adds a ring to the button that serves a command, or removes it. Returns that button, or `nullptr`.
SceneObject* HighlightButton(UController* controller, Command command, bool highlight);
// Ends the controls' entry animation, so that the buttons are at their final positions immediately.
void SkipEntryAnimation(UController& controller);

}  // namespace Hints

// A hint for the stick: a finger on a dot shows the player where to put his thumb. The angle shows in which direction
// to push.
class TouchGuideUp : public Component {
public:
    std::string fingerNormal, fingerClick, pointNormal, pointClick;  // names of sprites

    // Rotates the hint, except for the finger, which stays upright.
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
