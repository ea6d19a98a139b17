#include "stage/draw/Picture.h"

#include <csetjmp>
#include <cstdio>  // jpeglib.h needs it, but doesn't include it

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace {

Picture Sized(int64_t width, int64_t height) {
    // An image that is larger than any device can show is damaged, or an attack.
    constexpr int64_t kMostPixels = 16384 * 4096;
    if (width * height > kMostPixels) throw FormatError("The picture is too large.");
    return {static_cast<int>(width), static_cast<int>(height), {}};
}

[[noreturn]] void ThrowBroken(std::string_view reason) {
    throw FormatError(Format("The picture is damaged: {0}", reason));
}

// libpng decodes row by row into the final buffer, in half of stb's time. Decoding images is most of a scene's loading
// time.
Picture ReadPng(std::string_view content, bool withPixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const std::unique_ptr<png_image, decltype(&png_image_free)> reading(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, content.data(), content.size())) ThrowBroken(image.message);
    Picture picture = Sized(image.width, image.height);
    if (!withPixels) return picture;
    picture.pixels.resize(size_t{image.width} * image.height * 4);
    image.format = PNG_FORMAT_RGBA;
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) ThrowBroken(image.message);
    return picture;
}

// Decodes with libjpeg, and throws its errors. After an error libjpeg must not continue, and no exception may pass
// through it. So each call of Run() is left with longjmp, which skips destructors: within it, create no object that has
// one.
class JpegReader {
public:
    JpegReader() {
        m_jpeg.err = jpeg_std_error(&m_errors);
        m_jpeg.client_data = this;
        m_errors.error_exit = OnError;
        m_errors.emit_message = OnWarning;
        m_progress.progress_monitor = OnProgress;
    }
    ~JpegReader() { jpeg_destroy_decompress(&m_jpeg); }
    JpegReader(const JpegReader&) = delete;
    JpegReader& operator=(const JpegReader&) = delete;

    // Reads the size and the format. `content` must outlive the reader.
    void ReadHeader(std::string_view content) {
        Run([&] {
            jpeg_create_decompress(&m_jpeg);
            m_jpeg.progress = &m_progress;
            jpeg_mem_src(&m_jpeg, reinterpret_cast<const uint8_t*>(content.data()), content.size());
            jpeg_read_header(&m_jpeg, TRUE);
        });
    }
    // Reads four bytes per pixel: red, green, blue and alpha, or the inks of a picture made for print.
    void ReadPixels(uint8_t* pixels) {
        Run([&] {
            m_jpeg.out_color_space = hasInks() ? JCS_CMYK : JCS_EXT_RGBA;
            jpeg_start_decompress(&m_jpeg);
            while (m_jpeg.output_scanline < m_jpeg.output_height) {
                uint8_t* row = pixels + size_t{m_jpeg.output_scanline} * m_jpeg.output_width * 4;
                jpeg_read_scanlines(&m_jpeg, &row, 1);
            }
        });
    }

    int64_t width() const { return m_jpeg.image_width; }
    int64_t height() const { return m_jpeg.image_height; }
    // True if the pixels are in cyan, magenta, yellow and black. 255 means no ink: Adobe's programs began to store them
    // so, and others do the same.
    bool hasInks() const { return m_jpeg.num_components == 4; }

private:
    template <typename Step>
    void Run(Step step) {
        if (setjmp(m_beforeStep) != 0) ThrowBroken(m_reason);
        step();
    }

    static void OnError(j_common_ptr jpeg) {
        auto& reader = *static_cast<JpegReader*>(jpeg->client_data);
        jpeg->err->format_message(jpeg, reader.m_reason);
        longjmp(reader.m_beforeStep, 1);
    }
    // If the data ends early, libjpeg only warns, and leaves the rest of the picture grey. That is harmless if only the
    // last row of blocks is incomplete, and the file isn't cut off. Its other warnings are harmless, too.
    static void OnWarning(j_common_ptr jpeg, int) {
        const jpeg_decompress_struct& picture = static_cast<JpegReader*>(jpeg->client_data)->m_jpeg;
        const bool isLastRow = picture.input_iMCU_row + 1 >= picture.total_iMCU_rows;
        const int code = jpeg->err->msg_code;
        if (code == JWRN_JPEG_EOF || (code == JWRN_HIT_MARKER && !isLastRow)) OnError(jpeg);
    }
    // A scan may refine the whole picture with only a few bytes. So without a limit, a small file could keep libjpeg
    // busy for minutes. Usual files have about ten scans.
    static void OnProgress(j_common_ptr jpeg) {
        constexpr int kMostScans = 100;
        auto& reader = *static_cast<JpegReader*>(jpeg->client_data);
        if (reader.m_jpeg.input_scan_number <= kMostScans) return;
        std::strcpy(reader.m_reason, "too many scans");
        longjmp(reader.m_beforeStep, 1);
    }

    jpeg_decompress_struct m_jpeg{};
    jpeg_error_mgr m_errors{};
    jpeg_progress_mgr m_progress{};
    jmp_buf m_beforeStep{};
    char m_reason[JMSG_LENGTH_MAX] = "";
};

Picture ReadJpeg(std::string_view content, bool withPixels) {
    JpegReader reader;
    reader.ReadHeader(content);
    Picture picture = Sized(reader.width(), reader.height());
    if (!withPixels) return picture;
    picture.pixels.resize(static_cast<size_t>(picture.width) * picture.height * 4);
    reader.ReadPixels(picture.pixels.data());
    if (!reader.hasInks()) return picture;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        uint8_t* const pixel = &picture.pixels[i];
        for (int colour = 0; colour < 3; ++colour) pixel[colour] = static_cast<uint8_t>(pixel[colour] * pixel[3] / 255);
        pixel[3] = 255;
    }
    return picture;
}

// Reads only the first frame of an animation.
Picture ReadGif(std::string_view content, bool withPixels) {
    const auto* const bytes = reinterpret_cast<const uint8_t*>(content.data());
    const auto size = static_cast<int>(content.size());
    int width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels)) ThrowBroken(stbi_failure_reason());
    Picture picture = Sized(width, height);
    if (!withPixels) return picture;
    uint8_t* const pixels = stbi_load_from_memory(bytes, size, &width, &height, &channels, 4);
    if (!pixels) ThrowBroken(stbi_failure_reason());
    picture.pixels.assign(pixels, pixels + static_cast<size_t>(width) * height * 4);
    stbi_image_free(pixels);
    return picture;
}

// stb could read more formats, JPEG among them. But some damaged files crash its decoders.
Picture Read(std::string_view content, bool withPixels) {
    if (content.starts_with("\x89PNG")) return ReadPng(content, withPixels);
    if (content.starts_with("\xFF\xD8")) return ReadJpeg(content, withPixels);
    if (content.starts_with("GIF87a") || content.starts_with("GIF89a")) return ReadGif(content, withPixels);
    throw FormatError("This isn't a picture, or its format is unknown.");
}

}  // namespace

Picture Picture::Decode(std::string_view content) {
    return Read(content, true);
}

Picture Picture::Measure(std::string_view content) {
    return Read(content, false);
}

std::string Picture::ToPng() const {
    std::string content;
    const auto append = [](void* to, void* bytes, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size);
    };
    stbi_write_png_to_func(append, &content, width, height, 4, pixels.data(), width * 4);
    return content;
}

Picture Picture::Part(int left, int top, int partWidth, int partHeight) const {
    const int right = std::clamp(left + partWidth, 0, width);
    const int bottom = std::clamp(top + partHeight, 0, height);
    left = std::clamp(left, 0, right);
    top = std::clamp(top, 0, bottom);
    Picture part;
    part.width = right - left;
    part.height = bottom - top;
    for (int y = top; y < bottom; ++y) {
        const auto row = pixels.begin() + (static_cast<ptrdiff_t>(y) * width + left) * 4;
        part.pixels.insert(part.pixels.end(), row, row + static_cast<ptrdiff_t>(part.width) * 4);
    }
    return part;
}

}  // namespace hc
