/*
 * Decodes a Theora video in an Ogg file that is completely in memory, and converts its frames to
 * RGBA. The constructor hands the bytes to libogg, finds the video stream, reads its three headers
 * and creates the decoder. After that, each NextFrame() decodes one packet and ReadPixels()
 * converts the frame decoded last. Both the headers and the frames come through NextPacket(),
 * which fetches pages as it needs them. Unusable data raises a FormatError, while the end of the
 * movie is a plain false.
 */
#include "client/platform/movie/TheoraReader.h"

#include <theora/theoradec.h>

#include <cstring>

#include "base/Errors.h"

namespace hc {

namespace {

constexpr uint32_t kLongestSide = 4096;

// Always inlined, since it runs three times for each pixel of each frame. Even in a debug build, a call is too slow.
[[gnu::always_inline]] inline uint8_t ToByte(int times256) {
    // The upper limit is checked before the shift: 65536 >> 8 is 256, which would become 0 in a
    // byte.
    return times256 < 0 ? 0 : times256 > 0xFFFF ? 255 : static_cast<uint8_t>(times256 >> 8);
}

}  // namespace

struct TheoraReader::State {
    State() {
        ogg_sync_init(&file);
        th_info_init(&info);
        th_comment_init(&comment);
    }
    // Also runs if the reader's constructor throws, since `m_state` is complete by then. `decoder`
    // and `setup` may still be null, which the library accepts.
    ~State() {
        th_decode_free(decoder);
        th_setup_free(setup);
        th_comment_clear(&comment);
        th_info_clear(&info);
        ogg_stream_clear(&stream);
        ogg_sync_clear(&file);
    }

    // The whole file was handed over at once, so a request for more data means that the file has
    // ended.
    bool NextPage(ogg_page& page) {
        int result = 0;
        while ((result = ogg_sync_pageout(&file, &page)) < 0) {
            // A negative result means that the library has skipped bytes that don't belong to a page.
        }
        return result == 1;
    }

    // Takes a packet that is already complete, or else adds pages until there is one. The packet's
    // bytes belong to `stream`, so they must be used before the next call.
    bool NextPacket(ogg_packet& packet) {
        for (ogg_page page;;) {
            const int result = ogg_stream_packetout(&stream, &packet);
            if (result < 0) throw FormatError("A piece of the movie is missing.");
            if (result == 1) return true;
            if (!NextPage(page)) return false;
            ogg_stream_pagein(&stream, &page);  // ignores pages of other streams
        }
    }

    bool TakeHeader() {
        ogg_packet packet;
        // The library returns a positive number for a header, 0 for the first packet with picture
        // data, and a negative number for an error.
        return NextPacket(packet) && th_decode_headerin(&info, &comment, &setup, &packet) > 0;
    }

    // Finds the stream with the video. Each of the first pages starts a stream.
    bool FindVideoStream() {
        for (ogg_page page; NextPage(page) && ogg_page_bos(&page);) {
            // Frees what the previous candidate has left. In the first pass the stream is all
            // zeros, and there is nothing to free.
            ogg_stream_clear(&stream);
            ogg_stream_init(&stream, ogg_page_serialno(&page));
            ogg_stream_pagein(&stream, &page);
            if (TakeHeader()) return true;
        }
        return false;
    }

    ogg_sync_state file{};
    ogg_stream_state stream{};
    th_info info{};
    th_comment comment{};
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
};

TheoraReader::TheoraReader(const std::string& content) : m_state(std::make_unique<State>()) {
    State& state = *m_state;
    const auto size = static_cast<long>(content.size());
    char* const room = ogg_sync_buffer(&state.file, size);
    if (!room) throw FormatError("The movie is too large.");
    std::memcpy(room, content.data(), content.size());
    ogg_sync_wrote(&state.file, size);

    // FindVideoStream() has read the first header, so two are left. The operators keep this order
    // and stop at the first failure.
    const bool hasHeaders = state.FindVideoStream() && state.TakeHeader() && state.TakeHeader();
    // The size comes from the file, so it is limited before the decoder allocates memory for it.
    if (hasHeaders && state.info.frame_width <= kLongestSide && state.info.frame_height <= kLongestSide) {
        state.decoder = th_decode_alloc(&state.info, state.setup);
    }
    // Covers missing headers, a frame that is too large, and settings that the decoder refuses.
    if (!state.decoder) throw FormatError("This is no movie that can be played.");
}

// Defined here because unique_ptr needs the complete type State to delete it.
TheoraReader::~TheoraReader() = default;

int TheoraReader::width() const {
    // The visible picture, which can be smaller than the coded frame, whose sides are multiples of
    // 16.
    return static_cast<int>(m_state->info.pic_width);
}

int TheoraReader::height() const {
    return static_cast<int>(m_state->info.pic_height);
}

double TheoraReader::secondsPerFrame() const {
    return static_cast<double>(m_state->info.fps_denominator) / m_state->info.fps_numerator;
}

bool TheoraReader::NextFrame() {
    ogg_packet packet;
    if (!m_state->NextPacket(packet)) return false;
    // A positive result means that the frame repeats the previous one, which is no error.
    if (th_decode_packetin(m_state->decoder, &packet, nullptr) < 0)
        throw FormatError("A frame of the movie is damaged.");
    return true;
}

void TheoraReader::ReadPixels(std::vector<uint8_t>& pixels) const {
    th_ycbcr_buffer planes;
    // Copies nothing: the planes point into the decoder's memory.
    th_decode_ycbcr_out(m_state->decoder, planes);
    // The two colour planes may have half as many columns or rows as the brightness.
    const int columnShift = planes[1].width < planes[0].width;
    const int rowShift = planes[1].height < planes[0].height;
    // The planes cover the whole coded frame; the visible picture begins at this offset.
    const auto left = static_cast<int>(m_state->info.pic_x), right = left + width();
    const auto top = static_cast<int>(m_state->info.pic_y), bottom = top + height();

    pixels.resize(size_t{4} * width() * height());
    uint8_t* pixel = pixels.data();
    for (int y = top; y < bottom; ++y) {
        const uint8_t* const lights = planes[0].data + y * planes[0].stride;
        const uint8_t* const blues = planes[1].data + (y >> rowShift) * planes[1].stride;
        const uint8_t* const reds = planes[2].data + (y >> rowShift) * planes[2].stride;
        for (int x = left; x < right; ++x, pixel += 4) {
            // Converts video levels to RGB in whole numbers, 256 times too large; the 128 rounds
            // the later division. Brightness 81 with the colours 90 and 240 gives 65306, 2 and
            // -110, which ToByte() turns into 255, 0 and 0: pure red.
            const int light = 298 * (lights[x] - 16) + 128;
            const int blue = blues[x >> columnShift] - 128;
            const int red = reds[x >> columnShift] - 128;
            pixel[0] = ToByte(light + 409 * red);
            pixel[1] = ToByte(light - 100 * blue - 208 * red);
            pixel[2] = ToByte(light + 516 * blue);
            pixel[3] = 255;
        }
    }
}

}  // namespace hc
