// Creates what a lesson shows on the court and on the screen: marks, signs and windows. They are destroyed with the
// lesson.
#pragma once

#include <string_view>
#include <vector>

#include "base/Ref.h"

namespace hc {

class SceneObject;
struct Vector3;

class LessonProps {
public:
    // Creates a copy of the XML template at `path`. Returns nullptr if there is no such template.
    SceneObject* Show(std::string_view path, SceneObject* parent = nullptr);
    SceneObject& ShowOnScreen(std::string_view path);
    // Creates a panel on the screen that stays over a target on the court.
    SceneObject& CreateUIEffect(std::string_view path, SceneObject& target);
    // Moves these panels over their targets. Hides those whose words would cover the pupil.
    void UpdateUIEffects(const Vector3& pupil) const;
    void DestroyAll();

private:
    struct Follower {
        void Follow() const;
        void GiveWayTo(const Vector3& pupil) const;

        Ref<SceneObject> effect, target;
    };

    std::vector<Ref<SceneObject>> m_owned;
    std::vector<Follower> _ui_effects;
};

}  // namespace hc
