// What ball, basket, bodies and boards sound like on a court outdoors.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

Wave Bounce(double strength);  // 1 for a fall from the ring
Wave Catch(uint64_t seed);
Wave Release();
Wave Net(uint64_t seed);
Wave Rim();
Wave Slap(uint64_t seed);
Wave Slam(uint64_t seed);
// A weight on the ground: a foot, two feet, a whole man.
Wave Thud(double pitch, double decay, double scuff, uint64_t seed);
Wave Squeak(double pitch);
Wave Whoosh(double seconds, uint64_t seed);

}  // namespace hc::sounds
