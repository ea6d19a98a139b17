/*
 * Answers questions about an XML element by searching it and then its ancestors. Garment lists and
 * drawings are built on that same lookup, so an attribute set on an outer element serves all
 * elements inside it that don't override it.
 */
#include "tools/dataforge/people/Look.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"

namespace hc {

std::string Look::name() const {
    if (const pugi::xml_attribute own = m_element.attribute("name")) return own.value();
    return Format("{0}_{1}", std::string_view(m_element.parent().attribute("name").value()),
                  std::string_view(m_element.name()));
}

std::string Look::operator[](const char* attribute) const {
    // This value is computed from the tone that "skin" names, so an attribute called "skinColour"
    // in the XML would be ignored.
    if (std::string_view(attribute) == "skinColour") {
        const Colour32 skin = ToneNamed((*this)["skin"]).colour;
        return Format("rgb({0},{1},{2})", int{skin.r}, int{skin.g}, int{skin.b});
    }
    for (pugi::xml_node element = m_element; element; element = element.parent()) {
        if (const pugi::xml_attribute found = element.attribute(attribute)) return found.value();
    }
    throw MissingError(Format("{0} has no \"{1}\".", name(), std::string_view(attribute)));
}

std::vector<const Garment*> Look::garments() const {
    const std::string names = (*this)["wears"];
    std::vector<const Garment*> garments;
    // The order of "wears" is kept, and callers depend on it: WriteBodies, for example, takes the
    // first three as upper, lower and shoes.
    for (const std::string_view garment : Split(names, ' ')) garments.push_back(&GarmentNamed(garment));
    return garments;
}

std::string Look::FillIn(std::string_view drawing) const {
    std::string filled;
    for (size_t open = drawing.find('{'); open != drawing.npos; open = drawing.find('{')) {
        const size_t close = drawing.find('}', open);
        if (close == drawing.npos) throw FormatError("A \"}\" is missing in a drawing.");
        filled += drawing.substr(0, open);
        // Inserted values aren't searched for further braces, because only the rest of `drawing`
        // is scanned.
        filled += (*this)[std::string(drawing.substr(open + 1, close - open - 1)).c_str()];
        drawing.remove_prefix(close + 1);
    }
    filled += drawing;

    const std::vector<std::string_view> uses = Split(filled, "href=\"#");
    // Piece 0 precedes the first reference. Each later piece starts with an id, so `hat" x="3"`
    // yields "hat".
    for (size_t i = 1; i < uses.size(); ++i) {
        const std::string_view part = uses[i].substr(0, uses[i].find('"'));
        if (filled.find(Format("id=\"{0}\"", part)) == filled.npos) {
            throw MissingError(Format("{0} uses the drawing \"{1}\", which doesn't exist.", name(), part));
        }
    }
    return filled;
}

}  // namespace hc
