#include "tools/dataforge/sounds/Music.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <map>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"

namespace hc::sounds {

namespace {

constexpr int kSixteenths = 16, kBarsOfPart = 4;
constexpr std::string_view kFills[] = {"8.46", "8..5", "6.57", "8..."};

// Loudness of each instrument in the mix, after Normalized() has made all instruments equally loud.
constexpr double kTuneLevel = 0.75, kSecondVoiceLevel = 0.35, kKeysLevel = 0.36, kPadLevel = 0.135,
                 kPadAloneLevel = 0.27, kBassLevel = 0.5;
constexpr double kKickLevel = 0.65, kSnareLevel = 0.79, kSnapLevel = 0.44, kHatLevel = 0.2, kOpenHatLevel = 0.3;

Wave Normalized(Wave wave) {
    const auto factor = static_cast<float>(std::pow(10, -PeakLoudnessOf(wave) / 20) / 10);
    for (float& sample : wave) sample *= factor;
    return wave;
}

// ---- the instruments. Notes are counted in semitones; 69 is the A of 440 hertz.

double PitchOf(int note) {
    return 440 * std::exp2((note - 69) / 12.0);
}

// An electric piano: a soft hammer on a bar of metal.
Wave Keys(int note) {
    return Fade(0.004, 0.6,
                Tone(PitchOf(note), 1.5,
                     {{1, 1}, {1.004, 0.4}, {2, 0.35, 0.35}, {3, 0.14, 0.2}, {4, 0.08, 0.12}, {8.1, 0.07, 0.04}}));
}

// A bass that is plucked with a finger. Small speakers, as in a phone, play only its overtones.
Wave Bass(int note) {
    return Fade(0.005, 0.3,
                Tone(PitchOf(note), 0.75,
                     {{1, 0.8},
                      {2, 0.75, 0.4},
                      {3, 0.5, 0.25},
                      {4, 0.36, 0.2},
                      {5, 0.25, 0.15},
                      {6, 0.18, 0.1},
                      {8, 0.1, 0.06}}));
}

// A section of strings, far away.
Wave Pad(int note, double seconds) {
    return Swell(Tone(PitchOf(note), seconds,
                      {{0.997, 0.6}, {1.003, 0.6}, {2.005, 0.3}, {1.995, 0.3}, {3, 0.2}, {4.01, 0.1}, {5, 0.06}}));
}

// A plucked string. Each period repeats the one before, a little duller.
Wave Guitar(int note) {
    const double way = kRate / PitchOf(note) - 0.5;
    const auto whole = static_cast<size_t>(way);
    const auto rest = static_cast<float>(way - static_cast<double>(whole));
    Wave wave = BandPass(150, 6000, Noise(static_cast<double>(whole) / kRate, static_cast<uint64_t>(note)));
    wave.resize(kRate * 5 / 4);
    float last = 0;
    for (size_t i = whole + 1; i < wave.size(); ++i) {
        const float swing = wave[i - whole] * (1 - rest) + wave[i - whole - 1] * rest;
        wave[i] += 0.497f * (swing + last);
        last = swing;
    }
    return Fade(0.005, 0.5, std::move(wave));
}

Wave LeadNote(Lead lead, int note, double seconds) {
    switch (lead) {
        case Lead::Vibes:
            return Fade(0.003, 0.5,
                        Tone(PitchOf(note), 1.5, {{1, 1}, {1.006, 0.3}, {4, 0.25, 0.12}, {9.8, 0.05, 0.03}}));
        case Lead::Guitar:
            return Guitar(note);
        case Lead::Horn:
            break;
    }
    // A muted horn: each note begins bright, and ends softly.
    return Sustain(0.022, 0.07,
                   Tone(PitchOf(note), std::clamp(seconds, 0.16, 1.1),
                        {{1, 0.6, 0.9},
                         {1.003, 0.3, 0.9},
                         {2, 0.55, 0.6},
                         {3, 0.4, 0.4},
                         {4, 0.22, 0.3},
                         {5, 0.12, 0.2},
                         {6, 0.06, 0.15}}));
}

// Returns the note as if it were released after `seconds`: it then fades within a twentieth of a second.
Wave Released(double seconds, const Wave& note) {
    constexpr size_t kRelease = kRate / 20;
    const size_t length = static_cast<size_t>(seconds * kRate) + kRelease;
    if (note.size() <= length) return note;
    Wave wave(note.begin(), note.begin() + static_cast<std::ptrdiff_t>(length));
    for (size_t i = 0; i < kRelease; ++i) wave[length - 1 - i] *= static_cast<float>(i) / kRelease;
    return wave;
}

struct Drums {
    Wave kick = Fade(0.001, 0.06, Tone(135, 0.28, {{1, 1}, {2.2, 0.4, 0.02}}, 0.4));
    Wave snare = Fade(0.0008, 0.04, BandPass(900, 6500, Noise(0.2, 8)));
    Wave snap = Fade(0.0008, 0.012, BandPass(1100, 3600, Noise(0.1, 14)));
    Wave hat = Fade(0.0008, 0.014, HighPass(6000, Noise(0.07, 9)));
    Wave openHat = Fade(0.001, 0.09, HighPass(5500, Noise(0.4, 9)));

    Drums() {
        Add(kick, Fade(0.0005, 0.004, BandPass(900, 3000, Noise(0.03, 15))), 0, 0.6);
        Add(snare, Fade(0.001, 0.03, Tone(196, 0.15, {{1, 0.7}, {1.7, 0.5}}, 0.9)));
        Add(snap, Wave(snap), 0.011, 0.7);
        for (Wave* const drum : {&kick, &snare, &snap, &hat, &openHat}) *drum = Normalized(std::move(*drum));
    }
};

// A compressor. It reduces the volume immediately when the music gets louder than the average, and restores it within a
// fifth of a second.
Wave Compressed(Wave wave) {
    constexpr size_t kStep = 32;
    double all = 0;
    for (const float sample : wave) all += sample * sample;
    const double usual = std::sqrt(all / static_cast<double>(wave.size()));
    double height = usual, gain = 1;
    for (size_t i = 0; i + kStep <= wave.size(); i += kStep) {
        double power = 0;
        for (size_t j = i; j < i + kStep; ++j) power += wave[j] * wave[j];
        const double now = std::sqrt(power / kStep);
        height += (now - height) * (now > height ? 0.15 : 0.005);
        const double next = height > usual ? std::pow(usual / height, 0.45) : 1;
        for (size_t j = 0; j < kStep; ++j) {
            wave[i + j] *= static_cast<float>(gain + (next - gain) * static_cast<double>(j) / kStep);
        }
        gain = next;
    }
    return wave;
}

// ---- reading a piece

int SemitoneOf(std::string_view name) {
    constexpr std::string_view kNames = "C D EF G A B";
    int step = static_cast<int>(kNames.find(name[0]));
    if (name.size() > 1 && name[1] == '#') ++step;
    if (name.size() > 1 && name[1] == 'b') --step;
    return (step + 12) % 12;
}

struct Chord {
    int root;                  // 0 is C
    std::array<int, 4> steps;  // in semitones above the root
};

Chord ReadChord(std::string_view name) {
    static const std::map<std::string_view, std::array<int, 4>> kKinds = {
        {"m7", {0, 3, 7, 10}}, {"m9", {3, 7, 10, 14}}, {"maj7", {0, 4, 7, 11}}, {"maj9", {4, 7, 11, 14}},
        {"7", {4, 7, 10, 12}}, {"9", {4, 7, 10, 14}},  {"6", {0, 4, 7, 9}},
    };
    const size_t letters = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
    const auto kind = kKinds.find(name.substr(letters));
    if (kind == kKinds.end()) throw FormatError(Format("There is no chord \"{0}\".", name));
    return {SemitoneOf(name), kind->second};
}

// Moves a note into the octave that begins at `lowest`, so that all notes are within reach of one hand.
int ToOctave(int note, int lowest) {
    return lowest + ((note - lowest) % 12 + 12) % 12;
}

bool IsInChord(int note, const Chord& chord) {
    const int above = (note - chord.root) % 12;
    return above == 0 || std::ranges::any_of(chord.steps, [above](int step) { return step % 12 == above; });
}

// Moves a note to the nearest one of the chord, if that is at most `reach` semitones away (1 or 2). Long notes of a
// tune need this.
int SnapToChord(int note, const Chord& chord, int reach) {
    for (const int away : {0, -1, 1, -2, 2}) {
        if (std::abs(away) <= reach && IsInChord(note + away, chord)) return note + away;
    }
    return note;
}

bool IsInMinorKey(int note, int key) {
    constexpr std::array<int, 7> kMinorScale = {0, 2, 3, 5, 7, 8, 10};
    return std::ranges::find(kMinorScale, (note - key + 12) % 12) != kMinorScale.end();
}

class Band {
public:
    explicit Band(const Piece& piece) : m_piece(piece), m_sixteenth(15 / piece.tempo) {
        for (const std::string_view name : Split(piece.verse, ' ')) m_verse.push_back(ReadChord(name));
        for (const std::string_view name : Split(piece.chorus, ' ')) m_chorus.push_back(ReadChord(name));
    }

    Wave Play() {
        const double seconds = static_cast<double>(m_piece.form.size()) * kBarsOfPart * kSixteenths * m_sixteenth;
        m_dry = Silence(seconds + 2);
        m_wet = Silence(seconds + 2);
        for (size_t part = 0; part < m_piece.form.size(); ++part) PlayPart(part);
        Add(m_dry, m_wet);
        Add(m_dry, Echo(1.3, m_wet), 0.02, 0.28);
        return Compressed(Loop(seconds, m_dry));
    }

private:
    const std::vector<Chord>& ChordsOf(size_t part) const {
        const char letter = m_piece.form[part % m_piece.form.size()];
        return letter == 'C' || letter == 'b' ? m_chorus : m_verse;
    }

    double At(int sixteenth) const { return (sixteenth + (sixteenth % 2 ? m_piece.swing : 0)) * m_sixteenth; }

    void PlayPart(size_t part) {
        const char letter = m_piece.form[part];
        for (int bar = 0; bar < kBarsOfPart; ++bar) {
            const int start = (static_cast<int>(part) * kBarsOfPart + bar) * kSixteenths;
            const auto place = static_cast<size_t>(bar);
            const Chord& chord = ChordsOf(part)[place];
            const Chord& next = bar + 1 < kBarsOfPart ? ChordsOf(part)[place + 1] : ChordsOf(part + 1)[0];
            PlayDrums(start, bar, letter);
            PlayBass(start, bar, letter, chord, next);
            PlayChords(start, bar, letter, chord);
        }
        if (letter == 'V') PlayTune(part, m_piece.verseTune, false);
        if (letter == 'W') PlayTune(part, m_piece.answer, true);
        if (letter == 'C') PlayTune(part, m_piece.chorusTune, false);
    }

    static int Strength(char written) { return written == '.' ? 0 : written - '0'; }
    static int StrengthOf(std::string_view twoBars, int bar, int sixteenth) {
        return Strength(twoBars[static_cast<size_t>(bar % 2 * kSixteenths + sixteenth)]);
    }
    // Returns for how many sixteenths a note is held: until the next one, or until the end of `written`.
    static int LengthOf(std::string_view written, size_t note) {
        return static_cast<int>(std::min(written.find_first_not_of('.', note + 1), written.size()) - note);
    }
    static std::string_view BarOf(std::string_view twoBars, int bar) {
        return twoBars.substr(static_cast<size_t>(bar % 2 * kSixteenths), kSixteenths);
    }

    void Hit(const Wave& drum, int sixteenth, int strength, double loudness) {
        if (strength) Sound(drum, m_dry, sixteenth, loudness * strength / 9);
    }

    void PlayDrums(int start, int bar, char letter) {
        const Groove& groove = m_piece.groove;
        const bool isBare = letter == 'i' || letter == 'b';
        const bool isLast = bar == kBarsOfPart - 1;
        const bool isSnapped = groove.hasSnaps || isBare;
        for (int i = 0; i < kSixteenths; ++i) {
            Hit(m_drums.hat, start + i, StrengthOf(groove.hat, bar, i), kHatLevel);
            if (!isBare) Hit(m_drums.kick, start + i, StrengthOf(groove.kick, bar, i), kKickLevel);
            // The last beat of a part has a fill, which leads into the next part.
            const bool isFill = isLast && i >= 12 && !isBare;
            const int strength = isFill
                                     ? Strength(kFills[start / kSixteenths / kBarsOfPart % std::size(kFills)][i - 12])
                                     : StrengthOf(groove.snare, bar, i);
            Hit(isSnapped ? m_drums.snap : m_drums.snare, start + i, strength, isSnapped ? kSnapLevel : kSnareLevel);
        }
        if (bar == 0 && !isBare) Hit(m_drums.openHat, start, 9, kOpenHatLevel);
    }

    void PlayBass(int start, int bar, char letter, const Chord& chord, const Chord& next) {
        const int root = ToOctave(chord.root, 33);
        if (letter == 'i' || letter == 'b') {
            return AddNote(Bass, m_basses, m_dry, root, start, kSixteenths, kBassLevel);
        }
        const std::string_view written = BarOf(m_piece.groove.bass, bar);
        for (size_t i = 0; i < written.size(); ++i) {
            if (written[i] == '.') continue;
            const int note = written[i] == 'f'   ? root + 7
                             : written[i] == 'o' ? root + 12
                             : written[i] == 'n' ? NoteBefore(ToOctave(next.root, 33), root)
                                                 : root;
            AddNote(Bass, m_basses, m_dry, note, start + static_cast<int>(i), LengthOf(written, i), kBassLevel);
        }
    }

    // Returns the key's note beside `next`, on the side of `root`.
    int NoteBefore(int next, int root) const {
        const int step = next > root ? -1 : 1;
        return IsInMinorKey(next + step, SemitoneOf(m_piece.key)) ? next + step : next + 2 * step;
    }

    void PlayChords(int start, int bar, char letter, const Chord& chord) {
        const bool isFull = letter == 'C' || letter == 'b' || letter == 'i';
        const std::string_view written = BarOf(m_piece.groove.chords, bar);
        for (const int step : chord.steps) {
            const int note = ToOctave(chord.root + step, 60);
            for (size_t i = 0; i < written.size(); ++i) {
                const double loudness = kKeysLevel * Strength(written[i]) / 9;
                if (loudness > 0) {
                    AddNote(Keys, m_keys, m_wet, note, start + static_cast<int>(i), LengthOf(written, i), loudness);
                }
            }
            if (!isFull) continue;
            constexpr int kLength = kSixteenths + 4;  // each chord of the strings fades while the next one rises
            const auto pad = [this](int height) { return Pad(height, kLength * m_sixteenth); };
            AddNote(pad, m_pads, m_wet, note + 12, start, kLength, letter == 'C' ? kPadLevel : kPadAloneLevel);
        }
    }

    void PlayTune(size_t part, std::string_view tune, bool hasSecondVoice) {
        constexpr std::array<int, 5> kPentatonic = {0, 3, 5, 7, 10};
        const int key = ToOctave(SemitoneOf(m_piece.key), 57);
        const int start = static_cast<int>(part) * kBarsOfPart * kSixteenths;
        const double pluck = m_piece.lead == Lead::Guitar ? 1.2 : 1;  // since a plucked string fades quickly
        for (size_t i = 0; i < tune.size(); ++i) {
            if (tune[i] == '.') continue;
            const int length = LengthOf(tune, i), step = tune[i] - '0';
            const Chord& chord = ChordsOf(part)[i / kSixteenths];
            int note = key + kPentatonic[static_cast<size_t>(step % 5)] + step / 5 * 12;
            // Only a note that lasts a whole bar may move by two semitones. Otherwise the tune would repeat notes.
            if (length >= 4) note = SnapToChord(note, chord, length >= kSixteenths ? 2 : 1);
            const auto play = [&](int height) { return LeadNote(m_piece.lead, height, length * m_sixteenth); };
            const auto add = [&](int height, double loudness) {
                const int held = m_piece.lead == Lead::Vibes ? 2 * kSixteenths : length;  // vibes ring on
                AddNote(play, m_leads[length], m_wet, height, start + static_cast<int>(i), held, loudness * pluck);
            };
            add(note, kTuneLevel);
            if (hasSecondVoice) add(ThirdAbove(note, chord), kSecondVoiceLevel);
        }
    }

    // Returns the note a third above `note` that is in the chord, or else in the key.
    int ThirdAbove(int note, const Chord& chord) const {
        if (IsInChord(note + 3, chord)) return note + 3;
        if (IsInChord(note + 4, chord)) return note + 4;
        return IsInMinorKey(note + 3, SemitoneOf(m_piece.key)) ? note + 3 : note + 4;
    }

    // Adds a note a little late and a little softer, at random, since nobody plays like a clock.
    void Sound(const Wave& wave, Wave& into, int sixteenth, double loudness) {
        const double late = m_random(0, 0.006);
        Add(into, wave, At(sixteenth) + late, loudness * m_random(0.82, 1));
    }

    // Adds a note to `into`, held for `length` sixteenths. `played` keeps the instrument's notes, so that each is
    // rendered only once.
    template <class Instrument>
    void AddNote(const Instrument& instrument, std::map<int, Wave>& played, Wave& into, int note, int sixteenth,
                 int length, double loudness) {
        const auto [known, isNew] = played.try_emplace(note);
        if (isNew) known->second = Normalized(instrument(note));
        Sound(Released(At(sixteenth + length) - At(sixteenth), known->second), into, sixteenth, loudness);
    }

    const Piece& m_piece;
    const double m_sixteenth;  // in seconds
    const Drums m_drums;
    Random m_random{16};
    std::vector<Chord> m_verse, m_chorus;
    std::map<int, Wave> m_basses, m_keys, m_pads;
    std::map<int, std::map<int, Wave>> m_leads;  // notes of the tune, by length in sixteenths
    Wave m_dry, m_wet;                           // m_wet also gets an echo
};

}  // namespace

const Groove kStroll = {.kick = "8.....5...7.......8....4..7.....",
                        .snare = "....7.......7.......7.......7..2",
                        .hat = "6.3.6.2.6.3.6.246.3.6.2.6.3.6.3.",
                        .bass = "r.....r...f.....r.....o...f...n.",
                        .chords = "7.....5....4....6.....4...5..3..",
                        .hasSnaps = true};
const Groove kStreet = {.kick = "9..4..7...8.....9..4....7.8..5..",
                        .snare = "....8..2....8.......8..2.2..8..3",
                        .hat = "7.437.437.437.547.437.437.437.63",
                        .bass = "r..r..o...f.r...r..r..o.f...r.n.",
                        .chords = "..6...5...6.......6...5.....6...",
                        .hasSnaps = false};
const Groove kDrive = {.kick = "9...6...9..57...9...6..49...7...",
                       .snare = "....9.......9.......9..3....9.44",
                       .hat = "7.7.7.7.7.7.7.757.7.7.7.7.7.7.57",
                       .bass = "r.r.o.r.r.r.f.r.r.r.o.r.r.f.o.n.",
                       .chords = "5..4..4...5..4..5..4..4...5.4...",
                       .hasSnaps = false};

Wave Play(const Piece& piece) {
    return Band(piece).Play();
}

}  // namespace hc::sounds
