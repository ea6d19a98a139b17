// Small things that every lesson shows.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/terms/Command.h"
#include "stage/objects/Component.h"

namespace hc {

class Sprite;
class UController;

namespace Hints {

// A copy of a template that the match has loaded; none without such a template.
SceneObject* Make(std::string_view path, SceneObject* parent = nullptr);
// Puts a ring on the button that serves a command, or takes it off. Returns that button, if there is one.
SceneObject* HighlightButton(UController* controller, Command command, bool highlight);
// The buttons stand where they belong at once.
void SkipEntryAnimation(UController& controller);

}  // namespace Hints

// A finger on a point: it says "put your thumb here", and can be turned to say where to.
class TouchGuideUp : public Component {
public:
    std::string fingerNormal, fingerClick, pointNormal, pointClick;  // sprites

    // The finger stays upright.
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
