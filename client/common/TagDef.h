// Tags that identify objects in a scene, and the names of some objects.
#pragma once

#include <string_view>

namespace hc::TagDef {

inline constexpr std::string_view DynObj = "DynamicObj";
inline constexpr std::string_view StaticObj = "StaticObj";
inline constexpr std::string_view Entrance = "Entrance";
inline constexpr std::string_view Exit = "Exit";
inline constexpr std::string_view Boundary = "SceneBoundary";
inline constexpr std::string_view Triggers = "Triggers";
inline constexpr std::string_view Trigger = "Trigger";
inline constexpr std::string_view NPCsRoot = "NPCs";
inline constexpr std::string_view NPCsBornRoot = "NPCBornPoints";
inline constexpr std::string_view NPCsBorn = "NPCBornPoint";
inline constexpr std::string_view CharacterRoot = "CharacterRoot";
inline constexpr std::string_view player = "player";
inline constexpr std::string_view basket = "basket";
inline constexpr std::string_view basketStand = "basketStand";
inline constexpr std::string_view basketball = "basketBall";
inline constexpr std::string_view wayPoint = "wayPoint";
inline constexpr std::string_view GUIRoot = "UIRoot";
inline constexpr std::string_view playground = "playground";
inline constexpr std::string_view bound = "bound";
inline constexpr std::string_view groundline = "GroundLine";
inline constexpr std::string_view CrossScene = "CrossScene";

// Registers these tags and the game's layers with the 3D engine (module `stage`).
void Define();

}  // namespace hc::TagDef
