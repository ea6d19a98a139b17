// Signals: whistles, horns, bells and buttons.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

Wave Whistle();
Wave Chirp();  // a short blow of the whistle
Wave Horn(double seconds);
Wave Beep(double pitch, double seconds);
Wave Click();
// Bells that ring one after the other. `steps` are semitones above the middle A (440 Hz). The last bell rings on.
Wave Bells(double beat, std::initializer_list<int> steps);

// The players' calls to each other. On a loud court they whistle them through their teeth. `glide` is the factor by
// which a note's pitch changes.
struct Note {
    double pitch, glide;
};
Wave Call(std::initializer_list<Note> notes);

}  // namespace hc::sounds
