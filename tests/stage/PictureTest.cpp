/*
 * Checks that Picture::Decode turns PNG, JPEG and GIF files into pixels of four bytes, and throws
 * FormatError for broken, oversized or other files. The files are made in memory: the PNG by
 * Picture itself, the JPEGs by libjpeg through Jpeg(), which can store one colour in several
 * colour spaces. Damaged JPEGs are whole ones with bytes cut off, replaced or inserted at the
 * markers that begin their segments.
 */
#include "stage/draw/Picture.h"

#include <gtest/gtest.h>

#include <cstdio>  // jpeglib.h needs it, but doesn't include it

#include <jpeglib.h>

#include <array>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace hc {
namespace {

using namespace std::string_literals;

TEST(PictureTest, InvalidOrTruncatedPictureIsRejected) {
    // The first pixel is fully transparent, and its colour must survive all the same.
    const std::string file = Picture{2, 1, {1, 2, 3, 0, 250, 251, 252, 128}}.ToPng();
    EXPECT_EQ(Picture::Decode(file).pixels, (std::vector<uint8_t>{1, 2, 3, 0, 250, 251, 252, 128}));
    // The first cut ends within the header. The second takes away the 12 bytes of the closing
    // chunk and the last 8 of the chunk before it.
    for (const std::string& broken : {file.substr(0, 20), file.substr(0, file.size() - 20), std::string("words")}) {
        EXPECT_THROW(Picture::Decode(broken), FormatError) << broken.size();
    }
}

// Returns a JPEG of one colour, 32 pixels wide and high.
std::string Jpeg(J_COLOR_SPACE space, const std::vector<uint8_t>& colour, bool isFromAdobe = false,
                 bool isProgressive = false) {
    constexpr int kSize = 32;
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    // With a null pointer, jpeg_mem_dest allocates the buffer itself, and leaves it to the caller
    // to free it.
    uint8_t* bytes = nullptr;
    unsigned long length = 0;
    jpeg_mem_dest(&jpeg, &bytes, &length);
    jpeg.image_width = jpeg.image_height = kSize;
    jpeg.input_components = static_cast<int>(colour.size());
    // This is the form of the pixels passed in. The form in the file is `space`, and libjpeg
    // converts between them, for example from CMYK to YCCK.
    jpeg.in_color_space = colour.size() == 4 ? JCS_CMYK : colour.size() == 3 ? JCS_RGB : JCS_GRAYSCALE;
    jpeg_set_defaults(&jpeg);
    // The order matters: jpeg_set_defaults picks a colour space of its own, and
    // jpeg_set_colorspace decides anew about the Adobe marker. So the space is set after the
    // defaults, and the marker after the space. The scans of a progressive file depend on the
    // space, too.
    jpeg_set_colorspace(&jpeg, space);
    jpeg.write_Adobe_marker = isFromAdobe;
    if (isProgressive) jpeg_simple_progression(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> pixels;
    for (int x = 0; x < kSize; ++x) pixels.insert(pixels.end(), colour.begin(), colour.end());
    uint8_t* row = pixels.data();
    // The picture has a single colour, so the same row serves for each line.
    for (int y = 0; y < kSize; ++y) jpeg_write_scanlines(&jpeg, &row, 1);
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const std::string file(reinterpret_cast<const char*>(bytes), length);
    free(bytes);
    return file;
}

TEST(PictureTest, JpegForScreenOrPrintHasItsColours) {
    struct Case {
        const char* name;
        std::string file;
        std::array<int, 4> colour;
    };
    // The print colours are expected as stored inverted, with 255 for no ink, so each channel is
    // multiplied by the last one: 255 * 204 / 255 = 204, 128 * 204 / 255 = 102, and 0.
    const Case kCases[] = {
        {"grey", Jpeg(JCS_GRAYSCALE, {200}), {200, 200, 200, 255}},
        {"usual", Jpeg(JCS_YCbCr, {255, 128, 0}), {255, 128, 0, 255}},
        {"progressive", Jpeg(JCS_YCbCr, {255, 128, 0}, false, true), {255, 128, 0, 255}},
        {"print", Jpeg(JCS_CMYK, {255, 128, 0, 204}), {204, 102, 0, 255}},
        {"print, from Adobe", Jpeg(JCS_CMYK, {255, 128, 0, 204}, true), {204, 102, 0, 255}},
        {"print, from Adobe, compressed", Jpeg(JCS_YCCK, {255, 128, 0, 204}, true), {204, 102, 0, 255}},
    };
    for (const Case& one : kCases) {
        const std::vector<uint8_t> pixels = Picture::Decode(one.file).pixels;
        ASSERT_EQ(pixels.size(), 32u * 32 * 4) << one.name;
        // Compares the first and the last pixel, so a picture decoded only in part would fail.
        // JPEG is lossy, hence the tolerance of 2.
        for (const size_t first : {size_t{0}, pixels.size() - 4}) {
            for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(pixels[first + i], one.colour[i], 2) << one.name << ", " << i;
        }
    }
}

TEST(PictureTest, DamagedJpegIsRejected) {
    const std::string whole = Jpeg(JCS_YCbCr, {255, 128, 0});
    // Behind the marker FF C0 come two bytes of length and one of precision, so height and width,
    // two bytes each, begin at offset 5. 0B B8 0F A0 is a height of 3000 and a width of 4000.
    const auto withSize = [&](const std::string& size) {
        return std::string(whole).replace(whole.find("\xFF\xC0") + 5, 4, size);
    };
    // A Huffman table with 1785 codes, where 256 are allowed.
    const std::string table =
        "\xFF\xC4\x07\x0C\x13"s + std::string(9, '\0') + std::string(7, '\xFF') + std::string(1785, '\1');
    // Each scan refines the whole picture. In a large one, so many would take minutes.
    std::string scans = Jpeg(JCS_YCbCr, {255, 128, 0}, false, true);
    // The last scan reaches from its marker to the two bytes that end the file. The copies are
    // inserted in front of it, so the file remains well formed and is wrong only in its number of
    // scans.
    const size_t last = scans.rfind("\xFF\xDA");
    const std::string scan = scans.substr(last, scans.size() - 2 - last);
    for (int i = 0; i < 200; ++i) scans.insert(last, scan);

    const std::pair<const char*, std::string> kCases[] = {
        {"cut off", whole.substr(0, whole.size() - 10)},
        {"wrong table", std::string(whole).insert(whole.find("\xFF\xC4"), table)},
        {"data for a small part of 4000 by 3000 pixels", withSize("\x0B\xB8\x0F\xA0")},
        {"40,000 by 40,000 pixels", withSize("\x9C\x40\x9C\x40")},
        {"200 scans", scans},
    };
    for (const auto& [damage, file] : kCases) EXPECT_THROW(Picture::Decode(file), FormatError) << damage;
    // Bytes after the end of the picture are ignored.
    EXPECT_NO_THROW(Picture::Decode(whole + "more"));
    // Removes the last byte of the coded data, just before the two-byte end marker. Unlike a file
    // that is cut off, this one still has its end.
    EXPECT_NO_THROW(Picture::Decode(std::string(whole).erase(whole.size() - 3, 1)))
        << "Only the last pixels are wrong.";
}

TEST(PictureTest, OnlyPngJpegAndGifAreDecoded) {
    // The suffix s is needed, as the bytes contain zeros: a plain literal would end at the first
    // of them.
    EXPECT_EQ(Picture::Decode("GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"s).pixels,
              (std::vector<uint8_t>{255, 0, 0, 255}));
    // P6 begins a PPM file, which is a picture format as well, but not one of the three.
    EXPECT_THROW(Picture::Decode("P6 1 1 255 RGB"), FormatError);
}

}  // namespace
}  // namespace hc
