// The game's players for the gallery's pages: dressed as the game dresses them, and moved by the match's clips.
#pragma once

#include <memory>

#include "stage/objects/SceneObject.h"

namespace hc {

class Clip;
class ClipState;
class PlayerModel;

// Roles by their id in the tables.
enum class Role { Needle = 1001, Sparrow, Lantern, Flint, Juniper, Comet, Badger, Quill, Anvil, Beacon, Riddle, Dozer };

struct ShownPlayer {
    SceneObject& object;
    PlayerModel& model;

    std::shared_ptr<const Clip> FindClip(const char* name) const;
    // Plays a clip, beginning at `time`, in seconds.
    ClipState& Play(const char* clip, float time = 0) const;
    void Freeze(const char* clip, float time) const;
    // Puts a ball into his hands, where his clips move it.
    SceneObject& GiveBall() const;
};

// Adds a player. `place` and `lookAt` are points in the parent's space.
ShownPlayer AddPlayer(SceneObject& parent, Role role, const Vector3& place, const Vector3& lookAt);

}  // namespace hc
