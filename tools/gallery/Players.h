// The game's players for the gallery's pages: dressed, and moved by the match's clips.
#pragma once

#include <memory>

#include "stage/objects/SceneObject.h"

namespace hc {

class Clip;
class ClipState;

enum class Person { Slim, Broad, Woman };
enum class Clothes { Home, Away };

struct Player {
    SceneObject& object;
    Person person;

    std::shared_ptr<const Clip> FindClip(const char* name) const;
    // From this time on, in seconds.
    ClipState& Play(const char* clip, float time = 0) const;
    void Freeze(const char* clip, float time) const;
    // Where the clips have it.
    SceneObject& GiveBall() const;
};

// Looks at a point of the parent's space.
Player AddPlayer(SceneObject& parent, Person person, Clothes clothes, const Vector3& place, const Vector3& lookAt);

}  // namespace hc
