// An interned text, for the names by which a match looks things up: animation clips, key frames, attributes, skill
// parameters. Each text is stored once and has a number, so comparing and looking up cost no more than with an int.
// Creating a Name from a text takes a lock and a search: do it while loading, or keep the Name as a constant, but never
// do it during a turn.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace hc {

class Name {
public:
    constexpr Name() = default;  // the empty text
    explicit Name(std::string_view text);

    const std::string& text() const;
    std::string ToString() const { return text(); }
    constexpr bool empty() const { return m_id == 0; }
    // For hashing and arrays. Depends on the order in which texts were first used, so a match must never sort by it.
    constexpr uint32_t id() const { return m_id; }

    friend constexpr bool operator==(Name, Name) = default;

private:
    uint32_t m_id = 0;
};

}  // namespace hc

template <>
struct std::hash<hc::Name> {
    size_t operator()(hc::Name name) const noexcept { return name.id(); }
};
