// Puts a sound into a file that every player of sounds can read.
#pragma once

#include <string>

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// All samples lie between -1 and 1. A packed file has a quarter of the size (IMA ADPCM), for a noise that only silence
// would let be heard.
std::string ToWav(const Wave& wave, bool isPacked);

}  // namespace hc::sounds
