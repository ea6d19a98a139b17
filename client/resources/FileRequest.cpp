/*
 * Reads a file in the manner of a download and decodes pictures. Send() leaves either `bytes` or
 * `error` behind, and ReadTexture() continues from there.
 */
#include "client/resources/FileRequest.h"

#include "base/Errors.h"
#include "base/Files.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"

namespace hc {

Routine FileRequest::Send() {
    // The file is read one frame after the start, so the FileRequest must outlive this routine.
    co_await NextFrame();
    std::optional<std::string> content = ReadFile(FileOfAddress(url));
    if (content) {
        bytes = std::move(*content);
    } else {
        error = "The file can't be read.";
    }
}

Loaded<Texture> FileRequest::ReadTexture() {
    // Keeps the message of a failed read.
    if (!error.empty()) return nullptr;
    try {
        return DecodeTexture(url, bytes);
    } catch (const FormatError& broken) {
        error = broken.what();
        return nullptr;
    }
}

std::filesystem::path FileOfAddress(std::string_view address) {
    constexpr std::string_view kScheme = "file://";
    if (address.starts_with(kScheme)) address.remove_prefix(kScheme.size());
    return address;
}

std::shared_ptr<Texture> DecodeTexture(std::string name, std::string_view bytes) {
    Picture picture = Picture::Decode(bytes);
    auto texture = std::make_shared<Texture>(std::move(name), picture.width, picture.height);
    texture->EditPixels() = std::move(picture.pixels);
    return texture;
}

}  // namespace hc
