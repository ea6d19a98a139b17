// Paths of XML templates that more than one source file uses. Always use these constants, because object pools
// distinguish upper and lower case: a path that is spelled differently would get a second pool.
#pragma once

namespace hc::ViewPaths {

inline constexpr const char* kHud = "Prefab/GUI/UIMatch";
inline constexpr const char* kExchangeBall = "Prefab/GUI/msg/Msg_ExchangeBall";
inline constexpr const char* kBall = "Prefab/DynObject/basketBall";
inline constexpr const char* kCrown = "Prefab/DynObject/MatchPoints/Crown";
inline constexpr const char* kBallMarker = "Prefab/Indicator/RebPlacement";
inline constexpr const char* kThreePointLine = "Prefab/indicator/pre_3pt";
inline constexpr const char* kShadow = "prefab/effect/shadow";
inline constexpr const char* kRimSpark = "Prefab/Effect/E_Spark1";
inline constexpr const char* kBlockHit = "prefab/effect/Hit_1";
inline constexpr const char* kTakeOff = "Prefab/Effect/LeaveGround";
inline constexpr const char* kLanding = "prefab/effect/GroundDown";

}  // namespace hc::ViewPaths
