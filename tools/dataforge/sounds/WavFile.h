// Encodes sounds as WAV files.
#pragma once

#include <string>

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// Returns a sound as a WAV file. All samples must be between -1 and 1. A packed file (IMA ADPCM) has a quarter of the
// size, but a slight noise, which could be heard only in silence.
std::string ToWav(const Wave& wave, bool isPacked);

}  // namespace hc::sounds
