// The render queues of the parts of a match. They decide what covers what on the floor, because markings there write no
// depth. Players are drawn in Material::kOpaqueQueue. `Player`, `PlayerInfo` and `Gui` aren't used.
#pragma once

namespace hc::RenderQueue {

inline constexpr int PlayGround = 2000;
inline constexpr int PlayGroundLine = 2001;
inline constexpr int IndicatorRings = 2002;
inline constexpr int IndicatorAod = 2003;
inline constexpr int ZoneOwner = 2004;
inline constexpr int ArrowLine = 2011;
inline constexpr int Player = 2500;
inline constexpr int PlayerInfo = 2501;
inline constexpr int Gui = 3000;
inline constexpr int ParticleOnGui = 13000;

}  // namespace hc::RenderQueue
