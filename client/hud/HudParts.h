// Small steps that the HUD, the tips and the views of the phases all take.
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
// A copy from the match's pools, switched on at its parent's origin; without a parent on the base panel. None when
// there is no such template.
SceneObject* ShowFromPool(const std::string& path, SceneObject* parent = nullptr);
// A copy that is made for the occasion. None when there is no such template.
SceneObject* MakeForMatch(std::string_view path, SceneObject* parent);
// From its beginning, on the first clip player of the object or below it.
void PlayClip(const SceneObject& object, std::string_view clip);
// Where a template has that part.
void ShowPart(const SceneObject& object, std::string_view path, bool show);

// Puts a widget where the match's camera sees a point of the court, on whole units so that its edges stay sharp.
void PlaceOverCourt(SceneObject& widget, const Vector3& worldPoint, float z);
// Puts a bubble of the HUD above a player's head.
void PlaceOverHead(SceneObject& bubble, const PlayerView& player, const Transform& hud);

bool IsOfLocalAccount(const Player& player);

}  // namespace hc
