/*
 * Creates a lesson's objects from templates and remembers them by references that become empty
 * when an object is destroyed elsewhere. Signs are also listed with their targets;
 * UpdateUIEffects() has to be called repeatedly to move them and to hide those in front of the
 * pupil.
 */
#include "client/practice/match/LessonProps.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "client/common/Hierarchy.h"
#include "client/practice/widgets/Hints.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/Widget.h"

namespace hc {

SceneObject* LessonProps::Show(std::string_view path, SceneObject* parent) {
    SceneObject* const object = Hints::Make(path, parent);
    // Drops references to objects that are already gone, so the list doesn't grow during a long
    // lesson.
    std::erase_if(m_owned, [](const Ref<SceneObject>& owned) { return !owned; });
    if (object) m_owned.push_back(object);
    return object;
}

SceneObject& LessonProps::ShowOnScreen(std::string_view path) {
    SceneObject* const object = Show(path, &UIManager::Current()->BasePanel());
    if (!object) throw MissingError(Format("There is no template {0}.", path));
    return *object;
}

SceneObject& LessonProps::CreateUIEffect(std::string_view path, SceneObject& target) {
    SceneObject& effect = ShowOnScreen(path);
    std::erase_if(_ui_effects, [](const Follower& known) { return !known.effect; });
    _ui_effects.push_back({effect, target});
    // Places the sign at once, so that it doesn't first appear at the template's own position.
    _ui_effects.back().Follow();
    return effect;
}

void LessonProps::UpdateUIEffects(const Vector3& pupil) const {
    for (const Follower& follower : _ui_effects) {
        follower.Follow();
        follower.GiveWayTo(pupil);
    }
}

void LessonProps::DestroyAll() {
    // The list is emptied before the loop, so a second call finds nothing. Signs are destroyed
    // here too, because ShowOnScreen() adds them through Show().
    for (const Ref<SceneObject>& object : std::exchange(m_owned, {})) {
        if (object) object->Destroy();
    }
}

// Moves the effect over its target, but not beyond the edge of the screen. Rounds the position, so that the effect's
// text stays sharp.
void LessonProps::Follower::Follow() const {
    if (!effect || !target || !effect->activeInHierarchy()) return;
    constexpr float kHalfWidth = 130;  // of a sign
    const auto place = PointToUi(target->transform.position(), effect->parent()->transform);
    if (!place) return;
    // On a root 1280 wide the edge is 640 - 130 = 510, so a target at x = 600 gets its sign at
    // 510.
    const float edge = UIManager::Current()->m_uiRoot->rect().width() / 2 - kHalfWidth;
    effect->transform.set_localPosition({std::floor(std::clamp(place->x, -edge, edge)), std::floor(place->y), 2});
}

void LessonProps::Follower::GiveWayTo(const Vector3& pupil) const {
    constexpr float kHeight = 1.8f, kHalfWidth = 0.8f;  // in metres, with the ball that he dribbles beside him
    Panel* const panel = effect && effect->activeInHierarchy() ? effect->GetComponent<Panel>() : nullptr;
    const Widget* const ground = panel ? GameUtils::FindComponent<Widget>(effect.get(), "BG") : nullptr;
    if (!ground) return;
    const Transform& screen = effect->parent()->transform;
    const Vector3 aside = Vector3::right * kHalfWidth;
    // Two opposite corners span the pupil's body: for a pupil at the origin, (-0.8, 0, 0) and
    // (0.8, 1.8, 0).
    const auto low = PointToUi(pupil - aside, screen);
    const auto high = PointToUi(pupil + aside + Vector3::up * kHeight, screen);
    if (!low || !high) return;
    const Rect body = {low->x, low->y, high->x, high->y};
    // The panel turns transparent but stays active. An inactive one would fail the test at the top
    // and would not be shown again from here.
    panel->set_alpha(MapRect(ground->rect(), ground->transform(), &screen).Overlaps(body) ? 0 : 1);
}

}  // namespace hc
