#include "client/practice/match/LessonProps.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "client/practice/widgets/Hints.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"

namespace hc {

SceneObject* LessonProps::Show(std::string_view path, SceneObject* parent) {
    SceneObject* const object = Hints::Make(path, parent);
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
    _ui_effects.back().Update();
    return effect;
}

void LessonProps::UpdateUIEffects() const {
    std::ranges::for_each(_ui_effects, &Follower::Update);
}

void LessonProps::DestroyAll() {
    for (const Ref<SceneObject>& object : std::exchange(m_owned, {})) {
        if (object) object->Destroy();
    }
}

// Moves the effect over its target. Rounds the position, so that the effect's text stays sharp.
void LessonProps::Follower::Update() const {
    if (!effect || !target || !effect->activeInHierarchy()) return;
    const auto place = PointToUi(target->transform.position(), effect->parent()->transform);
    if (place) effect->transform.set_localPosition({std::floor(place->x), std::floor(place->y), 2});
}

}  // namespace hc
