// What sounds are made with. A sound is a row of numbers, kRate for each second; most functions here take one and give
// back another, so that a sound reads from its source outwards. Times are in seconds, pitches in hertz.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <vector>

namespace hc::sounds {

inline constexpr int kRate = 32000;

using Wave = std::vector<float>;

// The same draws on every machine, if a statement has one at most: compilers differ in which argument comes first.
class Dice {
public:
    explicit Dice(uint64_t seed) : m_state(seed * 0x9E3779B97F4A7C15 + 1) {}
    double operator()(double low, double high);

private:
    uint64_t m_state;
};

// One of the sines that a tone consists of: so many times its pitch, so loud, and down to a third in each `decay`; none
// for one that stays.
struct Partial {
    double factor = 1;
    double loudness = 1;
    double decay = 0;
};

Wave Silence(double seconds);
// By its end the pitch has changed by the factor `glide`.
Wave Tone(double pitch, double seconds, std::initializer_list<Partial> partials = {{}}, double glide = 1);
Wave Noise(double seconds, uint64_t seed);

// What lies beyond falls by 12 dB an octave.
Wave LowPass(double pitch, Wave wave);
Wave HighPass(double pitch, Wave wave);
Wave BandPass(double low, double high, Wave wave);
// A hollow body that answers to one pitch: `width` is how far around it, in hertz.
void AddRing(Wave& into, const Wave& wave, double pitch, double width, double loudness);

// Comes within `attack`, and falls to a third in each `decay`.
Wave Fade(double attack, double decay, Wave wave);
// Comes within `attack`, stays, and goes within `release`.
Wave Blown(double attack, double release, Wave wave);
// Comes and goes, softly.
Wave Swell(Wave wave);
// Lays one sound over another, which grows if it must.
void Add(Wave& into, const Wave& wave, double at = 0, double loudness = 1);
// What lasts longer than the loop goes on at its beginning, so that nobody hears the seam.
Wave Loop(double seconds, const Wave& wave);
// What the walls around give back, alone. It rings on for `seconds`.
Wave Echo(double seconds, const Wave& wave);

// Of its loudest tenth of a second, or of the whole, in LUFS (ITU-R BS.1770). These differ as decibels do.
double LoudestOf(const Wave& wave);
double LoudnessOf(const Wave& wave);

}  // namespace hc::sounds
