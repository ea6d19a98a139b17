// Converts XML documents to texts and back.
#pragma once

#include <pugixml.hpp>
#include <sstream>
#include <string>
#include <string_view>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

// Parses a text. Throws FormatError, with `origin` in the message, if it isn't XML.
inline pugi::xml_document ReadXml(std::string_view text, std::string_view origin) {
    pugi::xml_document document;
    const auto result = document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_declaration);
    if (!result) throw FormatError(Format("{0} is no XML text: {1}", origin, result.description()));
    return document;
}

inline pugi::xml_node Declare(pugi::xml_document& document, const char* encoding) {
    pugi::xml_node declaration = document.prepend_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = encoding;
    return declaration;
}

// Returns the document as indented text. Adds no declaration if the document has none.
inline std::string XmlText(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    return text.str();
}

}  // namespace hc
