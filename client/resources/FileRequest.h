// Reads a file on the device as if it were a download. The file is given by an address, with or without "file://", and
// its content is available in the next frame.
//
//     FileRequest request(address);
//     co_await request.Send();
//     if (request.error.empty()) Use(request.bytes);
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/Routine.h"
#include "client/resources/Asset.h"

namespace hc {

struct FileRequest {
    explicit FileRequest(std::string address) : url(std::move(address)) {}

    Routine Send();
    // Decodes the bytes as an image. If that fails, returns nullptr and sets `error`.
    Loaded<Texture> ReadTexture();

    std::string url;
    std::string error;  // empty if the file was read
    std::string bytes;
};

std::filesystem::path FileOfAddress(std::string_view address);
// Throws FormatError if the bytes aren't an image.
std::shared_ptr<Texture> DecodeTexture(std::string name, std::string_view bytes);

}  // namespace hc
