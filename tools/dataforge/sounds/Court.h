// The sounds of ball, basket and bodies on an outdoor court.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

Wave Bounce(double strength, uint64_t seed);  // `strength` is 1 for a fall from the ring
Wave Catch(uint64_t seed);
Wave Release();
Wave Net(uint64_t seed);
Wave Rim(double pitch);
Wave Slap(uint64_t seed);
Wave Slam(uint64_t seed);
// A weight that hits the ground: one foot, both feet, or a whole player.
Wave Thud(double pitch, double decay, double scuff, uint64_t seed);

Wave Squeak(double pitch, uint64_t seed);
Wave Whoosh(double seconds, uint64_t seed);

}  // namespace hc::sounds
