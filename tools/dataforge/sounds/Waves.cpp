/*
 * Makes, shapes, mixes and measures sounds as rows of samples. Sources create a wave. Filters and
 * envelopes take one and return it changed, so that calls can be nested, whereas Add() and
 * AddResonance() mix into an existing wave and lengthen it if necessary. The loudness functions
 * send a wave through the same kind of filter to imitate the ear, then average its power. Times
 * are in seconds and pitches in hertz, and randomness comes only from a given seed, so equal
 * arguments give equal samples.
 */
#include "tools/dataforge/sounds/Waves.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>

namespace hc::sounds {

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// Expects no negative time, which would become a huge count. Add() therefore raises its start to 0
// first.
size_t CountOf(double seconds) {
    return static_cast<size_t>(std::lround(seconds * kRate));
}

// A biquad filter (two poles and two zeros). Each result depends on the last three samples and the last two results.
struct Filter {
    double b0, b1, b2;
    double a1, a2;
    // What earlier samples leave for the next two results. It starts as silence, so each wave
    // needs a fresh filter; Filtered() takes its own copy.
    double z1 = 0, z2 = 0;

    double operator()(double sample) {
        const double result = b0 * sample + z1;
        z1 = b1 * sample - a1 * result + z2;
        z2 = b2 * sample - a2 * result;
        return result;
    }
};

Wave Filtered(Filter filter, Wave wave) {
    for (float& sample : wave) sample = static_cast<float>(filter(sample));
    return wave;
}

// The part that all filters here share. The tangent makes up for the distortion of pitches in a
// digital filter, so the corner lies exactly at `pitch`, which must be below half of `kRate`.
// `width` is the inverse of the filter's quality; the default gives the flattest response without
// a peak.
struct Corner {
    double tangent, a0;
    explicit Corner(double pitch, double width = std::numbers::sqrt2)
        : tangent(std::tan(kTurn / 2 * pitch / kRate)), a0(1 + tangent * width + tangent * tangent), m_width(width) {}

    // The arguments decide the kind of filter, as they set what is let through. Dividing by `a0`
    // lets Filter do without a sixth factor.
    Filter Make(double b0, double b1, double b2) const {
        return {b0 / a0, b1 / a0, b2 / a0, 2 * (tangent * tangent - 1) / a0,
                (1 - tangent * m_width + tangent * tangent) / a0};
    }

private:
    double m_width;
};

// The tiny addend keeps the logarithm finite: silence gives about -120.7.
double ToLufs(double power) {
    return -0.691 + 10 * std::log10(power + 1e-12);
}

// Returns the average power of overlapping sections of the sound. Each is `seconds` long, and one begins every
// hundredth of a second. The power is weighted as the ear hears it: high pitches count more, and very low ones hardly
// at all.
std::vector<double> PowersOf(const Wave& wave, double seconds) {
    constexpr double kHigh = 1.58486, kMiddle = 1.25872, kWidth = 1 / 0.70718;
    const Corner shelf(1681.97, kWidth);
    const double t = shelf.tangent;
    // Leaves low pitches unchanged and multiplies high ones by `kHigh`, about 4 dB.
    Filter raise =
        shelf.Make(kHigh + kMiddle * t * kWidth + t * t, 2 * (t * t - kHigh), kHigh - kMiddle * t * kWidth + t * t);
    Filter cut = Corner(38.1355, 1 / 0.50033).Make(1, -2, 1);

    const size_t step = kRate / 100, length = CountOf(seconds) / step;
    // A sound shorter than one section is filled up with silence. So there is at least one
    // section, on which the callers' maximum and average rely.
    std::vector<double> hundredths(std::max(wave.size() / step, length));
    for (size_t i = 0; i < wave.size() / step * step; ++i) {
        const double heard = cut(raise(wave[i]));
        hundredths[i / step] += heard * heard;
    }
    std::vector<double> powers;
    for (size_t i = 0; i + length <= hundredths.size(); ++i) {
        double sum = 0;
        for (size_t j = i; j < i + length; ++j) sum += hundredths[j];
        powers.push_back(sum / static_cast<double>(length * step));
    }
    return powers;
}

}  // namespace

double Random::operator()(double low, double high) {
    m_state ^= m_state << 13;
    m_state ^= m_state >> 7;
    m_state ^= m_state << 17;
    // The upper 53 bits, divided by 2^53, give a share from 0 to just below 1, which a double
    // holds exactly.
    return low + (high - low) * static_cast<double>(m_state >> 11) / 9007199254740992.0;
}

// ---- sources

Wave Silence(double seconds) {
    return Wave(CountOf(seconds));
}

Wave Tone(double pitch, double seconds, std::initializer_list<Partial> partials, double glide) {
    constexpr size_t kSteady = 32;  // number of samples between two changes of the pitch: one millisecond
    Wave wave = Silence(seconds);
    // The pitch's factor for each steady stretch. A glide to 0.6 in 0.09 s takes 90 stretches,
    // each with a factor of about 0.9943.
    const double change = std::pow(glide, static_cast<double>(kSteady) / static_cast<double>(wave.size()));
    for (const Partial& partial : partials) {
        double step = kTurn * pitch * partial.factor / kRate;
        // Above half of `kRate`, a partial would sound as a wrong, lower pitch.
        if (step > kTurn / 2) continue;
        const double fall = partial.decay > 0 ? std::exp(-1 / (partial.decay * kRate)) : 1;
        // A clock's hand whose height is the sample. Each turn moves it on and shortens it by
        // `fall`, without a sine per sample. It keeps its angle when the pitch changes, so a glide
        // doesn't click.
        std::complex<double> hand = partial.loudness;
        for (size_t i = 0; i < wave.size(); step *= change) {
            const std::complex<double> turn = std::polar(fall, step);
            for (const size_t end = std::min(i + kSteady, wave.size()); i < end; ++i) {
                wave[i] += static_cast<float>(hand.imag());
                hand = {hand.real() * turn.real() - hand.imag() * turn.imag(),
                        hand.real() * turn.imag() + hand.imag() * turn.real()};
            }
        }
    }
    return wave;
}

Wave Noise(double seconds, uint64_t seed) {
    Random random(seed);
    Wave wave = Silence(seconds);
    for (float& sample : wave) sample = static_cast<float>(random(-1, 1));
    return wave;
}

// ---- filters

Wave LowPass(double pitch, Wave wave) {
    const Corner corner(pitch);
    const double square = corner.tangent * corner.tangent;
    return Filtered(corner.Make(square, 2 * square, square), std::move(wave));
}

Wave HighPass(double pitch, Wave wave) {
    return Filtered(Corner(pitch).Make(1, -2, 1), std::move(wave));
}

Wave BandPass(double low, double high, Wave wave) {
    return LowPass(high, HighPass(low, std::move(wave)));
}

void AddResonance(Wave& into, const Wave& wave, double pitch, double width, double loudness) {
    const Corner corner(pitch, width / pitch);
    // Gives a gain of 1 at `pitch`. The ringing stops with `wave`, so a longer one needs silence
    // at the wave's end.
    const double through = corner.tangent * width / pitch;
    Filter filter = corner.Make(through, 0, -through);
    into.resize(std::max(into.size(), wave.size()));
    for (size_t i = 0; i < wave.size(); ++i) into[i] += static_cast<float>(filter(wave[i]) * loudness);
}

// ---- envelopes, mixing and echo

Wave Fade(double attack, double decay, Wave wave) {
    // At least one sample, so that a sound starts from 0 even without an attack.
    const size_t rise = std::max<size_t>(CountOf(attack), 1);
    const double fall = std::exp(-1 / (decay * kRate));
    double loudness = 1;
    for (size_t i = 0; i < wave.size(); ++i) {
        if (i >= rise) loudness *= fall;
        wave[i] *= static_cast<float>(i < rise ? static_cast<double>(i) / static_cast<double>(rise) : loudness);
    }
    return wave;
}

Wave Sustain(double attack, double release, Wave wave) {
    for (size_t i = 0; i < wave.size(); ++i) {
        const double passed = static_cast<double>(i) / kRate, left = static_cast<double>(wave.size() - i) / kRate;
        // The lowest ramp wins, so a short wave may never reach full loudness. Both times must be
        // above 0.
        wave[i] *= static_cast<float>(std::min({passed / attack, left / release, 1.0}));
    }
    return wave;
}

Wave Swell(Wave wave) {
    for (size_t i = 0; i < wave.size(); ++i) {
        const float at = static_cast<float>(i) / static_cast<float>(wave.size()), height = 4 * at * (1 - at);
        // Squaring flattens both ends: a quarter of the way in, 0.75 becomes 0.5625.
        wave[i] *= height * height;
    }
    return wave;
}

// `into` and `wave` must be different objects, since lengthening one would lengthen the other
// while it is read.
void Add(Wave& into, const Wave& wave, double at, double loudness) {
    const size_t start = CountOf(std::max(at, 0.0));
    into.resize(std::max(into.size(), start + wave.size()));
    const auto factor = static_cast<float>(loudness);
    for (size_t i = 0; i < wave.size(); ++i) into[start + i] += wave[i] * factor;
}

Wave Loop(double seconds, const Wave& wave) {
    Wave loop = Silence(seconds);
    // What exceeds the loop sounds over its start: of 12 s in a loop of 10 s, the last 2 s join
    // the first 2.
    for (size_t i = 0; i < wave.size(); ++i) loop[i % loop.size()] += wave[i];
    return loop;
}

// A feedback delay network: four delays, each of which feeds all others.
Wave Echo(double seconds, const Wave& wave) {
    // In samples. All are primes, so repetitions rarely coincide and the echo doesn't ring at one
    // pitch.
    constexpr std::array<size_t, 4> kWays = {1129, 1459, 1777, 2203};
    std::array<std::vector<float>, 4> ways;
    std::array<float, 4> kept{}, dull{};
    std::array<size_t, 4> places{};
    for (size_t way = 0; way < 4; ++way) {
        ways[way].resize(kWays[way]);
        // After `seconds`, a thousandth of the echo is left.
        kept[way] = static_cast<float>(std::pow(0.001, static_cast<double>(kWays[way]) / kRate / seconds));
    }
    Wave echo(wave.size() + CountOf(seconds));
    for (size_t i = 0; i < echo.size(); ++i) {
        const float source = i < wave.size() ? wave[i] : 0;
        std::array<float, 4> heard{};
        for (size_t way = 0; way < 4; ++way) {
            dull[way] += 0.55f * (ways[way][places[way]] - dull[way]);  // air and walls swallow the treble first
            heard[way] = dull[way] * kept[way];
        }
        const float all = heard[0] + heard[1] + heard[2] + heard[3];
        for (size_t way = 0; way < 4; ++way) {
            // Subtracting half the sum spreads the sound without changing its energy: 1, 0, 0, 0
            // becomes 0.5 and three times -0.5. Only `kept` and `dull` let it fade, so the
            // feedback can't grow.
            ways[way][places[way]] = source + heard[way] - all / 2;
            if (++places[way] == kWays[way]) places[way] = 0;
        }
        // Only the echo; the caller has to add the original.
        echo[i] = all / 2;
    }
    return echo;
}

// ---- loudness

double PeakLoudnessOf(const Wave& wave) {
    return ToLufs(std::ranges::max(PowersOf(wave, 0.1)));
}

double LoudnessOf(const Wave& wave) {
    const std::vector<double> powers = PowersOf(wave, 0.4);
    double sum = 0;
    for (const double power : powers) sum += power;
    // Averages power, not decibels, and counts quiet sections too.
    return ToLufs(sum / static_cast<double>(powers.size()));
}

}  // namespace hc::sounds
