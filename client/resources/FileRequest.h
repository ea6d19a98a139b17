// Reads a file on the device in the manner of a download: by an address, with or without "file://", and with an
// answer in the next frame.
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
    // The bytes as a picture. None when they are none, and `error` then says so.
    Loaded<Texture> ReadTexture();

    std::string url;
    std::string error;  // empty when all went well
    std::string bytes;
};

std::filesystem::path FileOfAddress(std::string_view address);
// Throws FormatError when the bytes are no picture.
std::shared_ptr<Texture> DecodeTexture(std::string name, std::string_view bytes);

}  // namespace hc
