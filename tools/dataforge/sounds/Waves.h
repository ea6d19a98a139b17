// Tools that synthesise sounds. A Wave is a list of samples, kRate for each second. Most functions take a wave and
// return another one, so a sound is written as nested calls around its source. Times are in seconds, pitches in hertz.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <vector>

namespace hc::sounds {

inline constexpr int kRate = 32000;

using Wave = std::vector<float>;

// A generator of random numbers. They are the same on every machine if each statement draws only one, since compilers
// evaluate arguments in different orders.
class Random {
public:
    explicit Random(uint64_t seed) : m_state(seed * 0x9E3779B97F4A7C15 + 1) {}
    double operator()(double low, double high);

private:
    uint64_t m_state;
};

// One of the sine waves of a tone. `factor` is its pitch relative to the tone's. Its loudness falls to a third in each
// `decay`, or stays if that is 0.
struct Partial {
    double factor = 1;
    double loudness = 1;
    double decay = 0;
};

Wave Silence(double seconds);
// Returns a tone whose pitch changes by the factor `glide` until its end.
Wave Tone(double pitch, double seconds, std::initializer_list<Partial> partials = {{}}, double glide = 1);
Wave Noise(double seconds, uint64_t seed);

// These filter out pitches beyond a limit, by 12 dB per octave.
Wave LowPass(double pitch, Wave wave);
Wave HighPass(double pitch, Wave wave);
Wave BandPass(double low, double high, Wave wave);
// Adds the sound of a hollow body in which `wave` resonates at one pitch. `width` is the width of the resonance in
// hertz.
void AddResonance(Wave& into, const Wave& wave, double pitch, double width, double loudness);

// The sound rises within `attack`, then falls to a third in each `decay`.
Wave Fade(double attack, double decay, Wave wave);
// The sound rises within `attack`, stays, and ends within `release`.
Wave Sustain(double attack, double release, Wave wave);
// The sound rises and falls softly over its whole length.
Wave Swell(Wave wave);
// Mixes `wave` into another sound, which gets longer if necessary.
void Add(Wave& into, const Wave& wave, double at = 0, double loudness = 1);
// Makes a loop without an audible seam: what lasts longer than the loop is mixed into its beginning.
Wave Loop(double seconds, const Wave& wave);
// Returns the echo of a sound, without the sound itself. The echo rings on for `seconds`.
Wave Echo(double seconds, const Wave& wave);

// These return the loudness of the loudest tenth of a second, and of the whole sound, in LUFS (ITU-R BS.1770). A
// difference of 1 LUFS is 1 decibel.
double PeakLoudnessOf(const Wave& wave);
double LoudnessOf(const Wave& wave);

}  // namespace hc::sounds
