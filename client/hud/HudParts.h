// Helper functions for the HUD, the tips and the views of the match phases.
#pragma once

#include <string>
#include <string_view>

#include "stage/maths/Vector.h"

namespace hc {

class Player;
class PlayerView;
class SceneObject;
class Transform;

SceneObject& BasePanel();
// Takes a copy of the XML template at `path` from the object pools, and activates it at the origin of its parent (by
// default the base panel). Returns nullptr if there is no such template.
SceneObject* ShowFromPool(const std::string& path, SceneObject* parent = nullptr);
// Creates a new copy of the XML template at `path`, without using the object pools. Returns nullptr if there is no such
// template.
SceneObject* MakeForMatch(std::string_view path, SceneObject* parent);
// Returns `part`. If it is nullptr, because there is no XML template at `path`, logs an error and returns a new, empty
// object, so that the HUD works without the part.
SceneObject& PartOrEmpty(SceneObject* part, std::string_view path, SceneObject* parent);
// Plays an animation clip from its beginning, on the first ClipPlayer component in the object or its descendants.
void PlayClip(const SceneObject& object, std::string_view clip);
// Does the same for an object with a single animation, whose name doesn't matter.
void PlayOnlyClip(const SceneObject& object);
// Activates or deactivates the part of an object at `path`. Does nothing if there is no such part.
void ShowPart(const SceneObject& object, std::string_view path, bool show);

// Moves a widget to where the match's camera shows a point of the court. Rounds the position, so that edges stay sharp.
void PlaceOverCourt(SceneObject& widget, const Vector3& worldPoint, float z);
// Moves a speech bubble of the HUD to a position above a player's head.
void PlaceOverHead(SceneObject& bubble, const PlayerView& player, const Transform& hud);

bool IsOfLocalAccount(const Player& player);

}  // namespace hc
