// Two labels of a scene object. Its layer (one of 32) decides which cameras draw it. Its tag is for searches. The
// program defines the names of both when it starts. An undefined name throws MissingError, so that a spelling mistake
// is noticed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Name.h"

namespace hc {

class Layer {
public:
    constexpr Layer() = default;  // the layer "Default"
    explicit Layer(std::string_view name);

    static void Define(std::string_view name);
    static const std::vector<std::string>& Names();  // indexed by index()

    const std::string& name() const { return Names()[m_index]; }
    int index() const { return m_index; }
    uint32_t mask() const { return 1u << m_index; }

    friend bool operator==(Layer, Layer) = default;

private:
    uint8_t m_index = 0;
};

class Tag {
public:
    constexpr Tag() = default;  // no tag
    explicit Tag(std::string_view name);

    static void Define(std::string_view name);

    const std::string& name() const { return m_name.text(); }

    friend bool operator==(Tag, Tag) = default;

private:
    Name m_name;
};

}  // namespace hc
