/*
 * Keeps the defined layer and tag names in two tables and checks each label made from a name
 * against them. A name must be defined before a label is made from it. A layer stores its position
 * in the table, so entries are only appended, never moved.
 */
#include "stage/objects/LayerAndTag.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace {

std::vector<std::string>& LayerNames() {
    // Never deleted, so it can still be used while static objects are destroyed.
    static auto& names = *new std::vector<std::string>{"Default"};
    return names;
}

std::vector<Name>& Tags() {
    static auto& tags = *new std::vector<Name>{Name()};
    return tags;
}

}  // namespace

Layer::Layer(std::string_view name) {
    const auto& names = Names();
    const auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) throw MissingError(Format("There is no layer \"{0}\".", name));
    m_index = static_cast<uint8_t>(found - names.begin());
}

void Layer::Define(std::string_view name) {
    auto& names = LayerNames();
    if (std::find(names.begin(), names.end(), name) != names.end()) return;
    // mask() shifts a 32-bit 1 by the index, so 31 is the highest index that works.
    if (names.size() == 32) throw RangeError("There are only 32 layers.");
    names.emplace_back(name);
}

const std::vector<std::string>& Layer::Names() {
    return LayerNames();
}

Tag::Tag(std::string_view name) : m_name(name) {
    if (std::find(Tags().begin(), Tags().end(), m_name) == Tags().end()) {
        throw MissingError(Format("There is no tag \"{0}\".", name));
    }
}

void Tag::Define(std::string_view name) {
    if (std::find(Tags().begin(), Tags().end(), Name(name)) == Tags().end()) Tags().push_back(Name(name));
}

}  // namespace hc
