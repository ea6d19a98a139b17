// Raw bytes that are passed between native code and scripts. Scripts see them as a string.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

struct LuaStringBuffer {
    LuaStringBuffer() = default;
    LuaStringBuffer(const void* memory, int32_t length)
        : LuaStringBuffer(std::string(static_cast<const char*>(memory), static_cast<size_t>(length))) {}
    explicit LuaStringBuffer(std::string bytes)
        : Buffer(std::move(bytes)), Length(static_cast<int32_t>(Buffer.size())) {}
    LuaStringBuffer(std::string bytes, int32_t length) : Buffer(std::move(bytes)), Length(length) {}

    std::string_view bytes() const {
        return std::string_view(Buffer).substr(0, static_cast<size_t>(std::max(Length, 0)));
    }

    std::string Buffer;
    int32_t Length = 0;  // number of bytes that are used
};

}  // namespace hc
