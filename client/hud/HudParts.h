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
// Takes a copy of the template from the object pools, and activates it at the origin of its parent (by default the base
// panel). Returns `nullptr` if there is no such template.
SceneObject* ShowFromPool(const std::string& path, SceneObject* parent = nullptr);
// Creates a copy of the template, not from the pools. Returns `nullptr` if there is no such template.
SceneObject* MakeForMatch(std::string_view path, SceneObject* parent);
// Plays the clip from its beginning, on the first clip player of the object or below it.
void PlayClip(const SceneObject& object, std::string_view clip);
// Switches a part of a template on or off, if the template has that part.
void ShowPart(const SceneObject& object, std::string_view path, bool show);

// Puts a widget where the match's camera sees a point of the court, on whole units so that its edges stay sharp.
void PlaceOverCourt(SceneObject& widget, const Vector3& worldPoint, float z);
// Puts a bubble of the HUD above a player's head.
void PlaceOverHead(SceneObject& bubble, const PlayerView& player, const Transform& hud);

bool IsOfLocalAccount(const Player& player);

}  // namespace hc
