// Two marks on a scene object. Its layer (one of 32) decides which cameras draw it; its tag finds it. Both are
// known by name, and the program defines its names once when it starts. A name that nobody defined throws
// MissingError, so that a misspelt one is noticed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Name.h"

namespace hc {

class Layer {
public:
    constexpr Layer() = default;  // "Default"
    explicit Layer(std::string_view name);

    static void Define(std::string_view name);
    static const std::vector<std::string>& Names();  // by index

    const std::string& name() const { return Names()[m_index]; }
    int index() const { return m_index; }
    uint32_t mask() const { return 1u << m_index; }

    friend bool operator==(Layer, Layer) = default;

private:
    uint8_t m_index = 0;
};

class Tag {
public:
    constexpr Tag() = default;  // none
    explicit Tag(std::string_view name);

    static void Define(std::string_view name);

    const std::string& name() const { return m_name.text(); }

    friend bool operator==(Tag, Tag) = default;

private:
    Name m_name;
};

}  // namespace hc
