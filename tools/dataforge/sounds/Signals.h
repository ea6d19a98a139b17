// What tells people something: whistles, horns, bells and buttons.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

Wave Whistle();
Wave Chirp();  // a short blow of the whistle
Wave Horn(double seconds);
Wave Beep(double pitch, double seconds);
Wave Click();
// Bells, one after the other: so many semitones above the middle A. The last one rings on.
Wave Bells(double beat, std::initializer_list<int> steps);

// What players say to each other on a loud court: they whistle through their teeth.
struct Note {
    double pitch, glide;
};
Wave Call(std::initializer_list<Note> notes);

}  // namespace hc::sounds
