// How a person or an item looks: an element of people.xml. It inherits attributes from the elements around it.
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

    // Returns the element's name. An outfit has none, and is named after its owner: "needle_outfit".
    std::string name() const;
    // Returns an attribute's value. Throws MissingError if neither this element nor one around it has the attribute.
    std::string operator[](const char* attribute) const;

    const Physique& physique() const { return PhysiqueNamed((*this)["build"]); }
    std::vector<const Garment*> garments() const;

    // Returns the drawing with each {attribute} replaced by its value. Throws MissingError if the drawing then refers
    // to a part that it doesn't contain.
    std::string FillIn(std::string_view drawing) const;

private:
    pugi::xml_node m_element;
};

}  // namespace hc
