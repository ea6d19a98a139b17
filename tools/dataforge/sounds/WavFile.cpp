#include "tools/dataforge/sounds/WavFile.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "base/LittleEndian.h"

namespace hc::sounds {

namespace {

// A packed sound consists of blocks. Each begins with a full sample. Every further sample is stored in 4 bits, as the
// difference from the one before.
constexpr size_t kBlockBytes = 1024, kBlockSamples = (kBlockBytes - 4) * 2 + 1;
constexpr int kSteps = 89;  // number of step sizes, see AdpcmEncoder

int StepSize(int index) {
    static constexpr int kSizes[kSteps] = {
        7,    8,     9,     10,    11,    12,    13,    14,    16,    17,    19,    21,    23,    25,   28,
        31,   34,    37,    41,    45,    50,    55,    60,    66,    73,    80,    88,    97,    107,  118,
        130,  143,   157,   173,   190,   209,   230,   253,   279,   307,   337,   371,   408,   449,  494,
        544,  598,   658,   724,   796,   876,   963,   1060,  1166,  1282,  1411,  1552,  1707,  1878, 2066,
        2272, 2499,  2749,  3024,  3327,  3660,  4026,  4428,  4871,  5358,  5894,  6484,  7132,  7845, 8630,
        9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767};
    return kSizes[index];
}

int ToNumber(const Wave& wave, size_t place) {
    return place < wave.size() ? static_cast<int>(std::lround(wave[place] * 32767)) : 0;
}

// Encodes each sample as its difference from the one before. The difference is measured in steps, whose size adapts to
// the sound.
class AdpcmEncoder {
public:
    explicit AdpcmEncoder(int sample) : m_sample(sample) {}

    int index() const { return m_index; }
    void Restart(int sample) { m_sample = sample; }

    // Returns the next sample as 4 bits: one for the direction from the last sample, and three for the distance, in
    // quarters of a step. The distance is rounded down, so a decoder adds an eighth of a step to it. `moved` is the
    // decoder's result.
    unsigned Encode(int target) {
        const int size = StepSize(m_index), way = target - m_sample;
        const int quarters = std::min(std::abs(way) * 4 / size, 7);
        const int moved =
            size / 8 + (quarters & 4 ? size : 0) + (quarters & 2 ? size / 2 : 0) + (quarters & 1 ? size / 4 : 0);
        m_sample = std::clamp(m_sample + (way < 0 ? -moved : moved), -32768, 32767);
        m_index = std::clamp(m_index + (quarters < 4 ? -1 : (quarters - 3) * 2), 0, kSteps - 1);
        return static_cast<unsigned>(quarters) | (way < 0 ? 8u : 0u);
    }

private:
    int m_sample;
    int m_index = 0;
};

std::string EncodeAdpcm(const Wave& wave) {
    std::string bytes;
    AdpcmEncoder encoder(0);
    for (size_t start = 0; start < wave.size(); start += kBlockSamples) {
        const int first = ToNumber(wave, start);
        encoder.Restart(first);
        AppendLittleEndian(bytes, static_cast<uint16_t>(first));
        AppendLittleEndian(bytes, static_cast<uint16_t>(encoder.index()));
        for (size_t i = start + 1; i < start + kBlockSamples; i += 2) {
            const unsigned low = encoder.Encode(ToNumber(wave, i));
            bytes.push_back(static_cast<char>(low | encoder.Encode(ToNumber(wave, i + 1)) << 4));
        }
    }
    return bytes;
}

std::string Plain(const Wave& wave) {
    std::string bytes;
    for (size_t i = 0; i < wave.size(); ++i) AppendLittleEndian(bytes, static_cast<uint16_t>(ToNumber(wave, i)));
    return bytes;
}

void AppendChunk(std::string& file, std::string_view name, std::string_view content) {
    file += name;
    AppendLittleEndian(file, static_cast<uint32_t>(content.size()));
    file += content;
}

}  // namespace

std::string ToWav(const Wave& wave, bool isPacked) {
    std::string format;
    AppendLittleEndian(format, uint16_t(isPacked ? 0x11 : 1));
    AppendLittleEndian(format, uint16_t(1));  // one channel
    AppendLittleEndian(format, uint32_t(kRate));
    AppendLittleEndian(format, uint32_t(isPacked ? kRate * kBlockBytes / kBlockSamples : kRate * 2));
    AppendLittleEndian(format, uint16_t(isPacked ? kBlockBytes : 2));
    AppendLittleEndian(format, uint16_t(isPacked ? 4 : 16));
    std::string length;
    AppendLittleEndian(length, static_cast<uint32_t>(wave.size()));
    if (isPacked) {
        AppendLittleEndian(format, uint16_t(2));
        AppendLittleEndian(format, uint16_t(kBlockSamples));
    }

    std::string chunks = "WAVE";
    AppendChunk(chunks, "fmt ", format);
    if (isPacked) AppendChunk(chunks, "fact", length);
    AppendChunk(chunks, "data", isPacked ? EncodeAdpcm(wave) : Plain(wave));
    std::string file;
    AppendChunk(file, "RIFF", chunks);
    return file;
}

}  // namespace hc::sounds
