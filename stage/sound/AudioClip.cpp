/*
 * Turns the bytes of a WAV sound into 16-bit samples with one or two channels, and writes such
 * samples as a WAV again. Decode lets SDL parse and convert the sound but keeps its rate; ToWav
 * builds its header from the clip's channels, rate and samples alone.
 */
#include "stage/sound/AudioClip.h"

#include <SDL.h>

#include <cstring>
#include <memory>

#include "base/Errors.h"

namespace hc {

AudioClip AudioClip::Decode(std::string_view content) {
    SDL_AudioSpec format = {};
    uint8_t* bytes = nullptr;
    uint32_t size = 0;
    // Drops the padding in the last block of a compressed sound, since a loop must end where its music does.
    if (!SDL_GetHint(SDL_HINT_WAVE_FACT_CHUNK)) SDL_SetHint(SDL_HINT_WAVE_FACT_CHUNK, "truncate");
    SDL_RWops* const file = SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
    // The 1 makes SDL close the file, even if loading fails.
    if (!SDL_LoadWAV_RW(file, 1, &format, &bytes, &size))
        throw FormatError(std::string("The sound can't be decoded: ") + SDL_GetError());
    const std::unique_ptr<uint8_t, decltype(&SDL_FreeWAV)> owner(bytes, &SDL_FreeWAV);

    AudioClip clip;
    // Sounds with more than two channels are mixed down to stereo.
    clip.channels = format.channels > 1 ? 2 : 1;
    clip.rate = format.freq;
    SDL_AudioCVT change;
    if (SDL_BuildAudioCVT(&change, format.format, format.channels, format.freq, AUDIO_S16SYS,
                          static_cast<uint8_t>(clip.channels), clip.rate) < 0)
        throw FormatError("The sound's format isn't supported.");
    // The sound already has the target format, so its bytes are the samples. An odd last byte is
    // dropped: 7 bytes give 3 samples.
    if (!change.needed) {
        clip.samples.resize(size / sizeof(int16_t));
        std::memcpy(clip.samples.data(), bytes, clip.samples.size() * sizeof(int16_t));
        return clip;
    }
    // SDL converts in place, and may need a larger buffer than the result does.
    std::vector<uint8_t> room(static_cast<size_t>(size) * static_cast<size_t>(change.len_mult));
    std::memcpy(room.data(), bytes, size);
    change.buf = room.data();
    change.len = change.len_cvt = static_cast<int>(size);
    SDL_ConvertAudio(&change);
    // SDL_ConvertAudio has put the result's length in bytes into len_cvt.
    clip.samples.resize(static_cast<size_t>(change.len_cvt) / sizeof(int16_t));
    std::memcpy(clip.samples.data(), room.data(), clip.samples.size() * sizeof(int16_t));
    return clip;
}

std::string AudioClip::ToWav() const {
    std::string content;
    const auto add = [&](auto value) {
        // Writes the lowest byte first, as WAV demands, and as many bytes as the argument's type
        // has. So the casts below fix each field's size.
        for (size_t i = 0; i < sizeof value; ++i) content += static_cast<char>(static_cast<uint64_t>(value) >> 8 * i);
    };
    const auto width = static_cast<uint16_t>(channels * 2);
    const auto size = static_cast<uint32_t>(samples.size() * 2);
    content += "RIFF";
    // Counts what follows this field: 4 bytes for "WAVE", 24 for the format block, 8 for the data
    // block's header, then the samples.
    add(size + 36);
    content += "WAVEfmt ";
    add(uint32_t(16));
    add(uint16_t(1));  // uncompressed (PCM)
    add(static_cast<uint16_t>(channels));
    add(static_cast<uint32_t>(rate));
    add(static_cast<uint32_t>(rate) * width);
    add(width);
    add(uint16_t(16));
    content += "data";
    add(size);
    for (const int16_t sample : samples) add(sample);
    return content;
}

}  // namespace hc
