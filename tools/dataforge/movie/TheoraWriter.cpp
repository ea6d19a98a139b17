/*
 * Turns RGBA pictures into the bytes of an Ogg file with one Theora stream. The first picture's
 * size sets up the encoder, whose header packets go out before any picture. Each picture is then
 * converted to planar YCbCr and handed over, and its packets are collected before the next is
 * requested.
 */
#include "tools/dataforge/movie/TheoraWriter.h"

#include <theora/theoraenc.h>

#include <array>
#include <memory>

#include "base/Errors.h"

namespace hc {

namespace {

using Encoder = std::unique_ptr<th_enc_ctx, decltype(&th_encode_free)>;

class OggFile {
public:
    // The fixed serial number keeps the bytes the same from run to run.
    OggFile() { ogg_stream_init(&m_stream, 1); }
    ~OggFile() { ogg_stream_clear(&m_stream); }
    OggFile(const OggFile&) = delete;
    OggFile& operator=(const OggFile&) = delete;

    // Writes a packet to pages of its own, as the format demands for the headers.
    void Add(ogg_packet& packet) {
        // libogg copies the packet's data, so the caller can reuse the packet. A long packet may
        // fill several pages, hence the loop.
        ogg_stream_packetin(&m_stream, &packet);
        for (ogg_page page; ogg_stream_flush(&m_stream, &page) != 0;) {
            bytes.append(page.header, page.header + page.header_len).append(page.body, page.body + page.body_len);
        }
    }

    std::string bytes;

private:
    ogg_stream_state m_stream{};
};

// Rounds an image's width or height up to a multiple of 16 pixels, because the codec works in blocks of that size.
int Padded(int side) {
    return (side + 15) / 16 * 16;
}

Encoder MakeEncoder(const Picture& like, int framesPerSecond) {
    th_info info;
    th_info_init(&info);
    info.frame_width = Padded(like.width);
    info.frame_height = Padded(like.height);
    info.pic_width = like.width;
    info.pic_height = like.height;
    info.fps_numerator = framesPerSecond;
    info.fps_denominator = info.aspect_numerator = info.aspect_denominator = 1;
    info.pixel_fmt = TH_PF_420;
    info.quality = 56;  // from 0 to 63
    Encoder encoder(th_encode_alloc(&info), th_encode_free);
    if (!encoder) throw Error("The movie encoder doesn't support this size.");
    return encoder;
}

void Encode(const Picture& picture, th_enc_ctx& encoder) {
    const int width = Padded(picture.width), height = Padded(picture.height);
    std::array<std::vector<uint8_t>, 3> bytes;
    th_ycbcr_buffer planes;
    for (size_t i = 0; i < bytes.size(); ++i) {
        const int shift = i == 0 ? 0 : 1;
        // The chroma planes have half the width and height. Padding beyond the picture stays zero
        // and lies outside pic_width and pic_height.
        bytes[i].resize(static_cast<size_t>(width >> shift) * (height >> shift));
        planes[i] = {width >> shift, height >> shift, width >> shift, bytes[i].data()};
    }
    const uint8_t* pixel = picture.pixels.data();
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x, pixel += 4) {
            const int red = pixel[0], green = pixel[1], blue = pixel[2];
            // Four pixels share a chroma sample, and the lower right one, written last, sets it.
            // At width 1280, pixel (5, 3) goes to 1 * 640 + 2 = 642.
            const int coarse = y / 2 * (width / 2) + x / 2;
            // White gives 16 + (56228 >> 8) = 235 and black gives 16. Any grey gives 128 in both
            // chroma planes.
            bytes[0][y * width + x] = static_cast<uint8_t>(16 + ((66 * red + 129 * green + 25 * blue + 128) >> 8));
            bytes[1][coarse] = static_cast<uint8_t>(128 + ((-38 * red - 74 * green + 112 * blue + 128) >> 8));
            bytes[2][coarse] = static_cast<uint8_t>(128 + ((112 * red - 94 * green - 18 * blue + 128) >> 8));
        }
    }
    if (th_encode_ycbcr_in(&encoder, planes) != 0) throw Error("The movie encoder can't encode a picture.");
}

}  // namespace

std::string EncodeTheora(int frames, int framesPerSecond, const std::function<Picture(int frame)>& pictureOf) {
    // Picture 0 is made here just for its size and again in the loop, so `pictureOf` must be able
    // to repeat it.
    const Encoder encoder = MakeEncoder(pictureOf(0), framesPerSecond);
    OggFile file;
    ogg_packet packet;
    th_comment noComment{};
    while (th_encode_flushheader(encoder.get(), &noComment, &packet) > 0) file.Add(packet);
    for (int frame = 0; frame < frames; ++frame) {
        Encode(pictureOf(frame), *encoder);
        while (th_encode_packetout(encoder.get(), frame == frames - 1, &packet) > 0) file.Add(packet);
    }
    return file.bytes;
}

}  // namespace hc
