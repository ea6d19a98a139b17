// How somebody or something looks: an element of people.xml. What it doesn't say itself, the elements around it say.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "tools/dataforge/figures/Wardrobe.h"

namespace hc {

class Look {
public:
    explicit Look(pugi::xml_node element) : m_element(element) {}

    // An outfit is called after its owner.
    std::string name() const;
    // Throws MissingError when nobody says.
    std::string operator[](const char* attribute) const;

    const Physique& physique() const { return PhysiqueNamed((*this)["build"]); }
    std::vector<const Garment*> garments() const;

    // The drawing with what this says in place of each {attribute}. Throws MissingError when it then uses a part that
    // it doesn't have.
    std::string FillIn(std::string_view drawing) const;

private:
    pugi::xml_node m_element;
};

}  // namespace hc
