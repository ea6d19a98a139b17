/*
 * Loads XML tables and reads typed values from their elements and attributes. The Require
 * functions throw if something is missing, while the XmlGetAttr functions share one template that
 * falls back to a default. RequireText and RequireAttribute also tell the TableCursor which column
 * is being read, so that a later error can name it.
 */
#include "matchcore/config/XmlUtils.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"

namespace hc {

pugi::xml_document LoadXmlConfig(std::string_view text) {
    pugi::xml_document document;
    // load_buffer makes its own copy, so the document doesn't depend on `text` afterwards.
    const auto result = document.load_buffer(text.data(), text.size(),
                                             pugi::parse_default | pugi::parse_comments | pugi::parse_declaration);
    if (!result) {
        const auto offset = std::min(text.size(), static_cast<size_t>(std::max<ptrdiff_t>(0, result.offset)));
        const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(offset), '\n');
        throw FormatError(Format("Not valid XML: {0}, line {1}", result.description(), line));
    }
    return document;
}

size_t LineOf(std::string_view text, pugi::xml_node node) {
    const ptrdiff_t offset = node.offset_debug();
    // 0 can't be a real line, so it marks an unknown position. `text` must be the one the document
    // was parsed from, or the offset means nothing.
    if (offset < 0 || static_cast<size_t>(offset) > text.size()) return 0;
    return 1 + static_cast<size_t>(std::count(text.begin(), text.begin() + offset, '\n'));
}

bool IsCommented(pugi::xml_node row) {
    // Without a "switch" child, pugixml returns an empty text here, so the row counts as active.
    return std::string_view(row.child("switch").text().get()) == "#";
}

pugi::xml_node RequireChild(pugi::xml_node parent, const char* name) {
    const pugi::xml_node child = parent.child(name);
    if (!child) throw MissingError(Format("There is no element \"{0}\".", name));
    return child;
}

std::string_view RequireText(pugi::xml_node parent, const char* name) {
    // Set before the lookup, so that the column is already known if RequireChild throws. The
    // returned view points into the document and must not outlive it.
    TableCursor::SetColumn(name);
    return RequireChild(parent, name).text().get();
}

std::string_view RequireAttribute(pugi::xml_node element, const char* name) {
    TableCursor::SetColumn(name);
    const pugi::xml_attribute attribute = element.attribute(name);
    // Only a missing attribute throws. An empty one is returned as an empty text.
    if (!attribute) throw MissingError(Format("\"{0}\" has no attribute \"{1}\".", element.name(), name));
    return attribute.value();
}

bool ReadBool(pugi::xml_node element) {
    const char* text = element.text().get();
    const auto value = ParseBool(text);
    if (!value) throw FormatError(Format("Neither True nor False: \"{0}\"", text));
    return *value;
}

namespace {

template <class T, class Read>
T Attribute(pugi::xml_node element, const char* name, const T& fallback, Read read) {
    // pugixml returns "" for a missing attribute, so missing and empty take the same path, and
    // `read` never gets an empty text.
    const std::string_view text = element.attribute(name).value();
    return text.empty() ? fallback : read(text);
}

}  // namespace

int32_t XmlGetAttr_Int(pugi::xml_node element, const char* name, int32_t fallback) {
    return Attribute(element, name, fallback, ParseStrict<int32_t>);
}

std::string XmlGetAttr_String(pugi::xml_node element, const char* name, std::string_view fallback) {
    // Returns an owned copy, unlike RequireAttribute, so the result may outlive the document.
    return Attribute(element, name, std::string(fallback), [](std::string_view text) { return std::string(text); });
}

float XmlGetAttr_Float(pugi::xml_node element, const char* name, float fallback) {
    return Attribute(element, name, fallback, ParseStrict<float>);
}

IM::Number XmlGetAttr_Number(pugi::xml_node element, const char* name, IM::Number fallback) {
    return Attribute(element, name, fallback, IM::Number::Parse);
}

IM::Vector2 XmlGetAttr_Vec2(pugi::xml_node element) {
    // Each coordinate falls back on its own: with only x="2", y gets the default.
    return {XmlGetAttr_Number(element, "x"), XmlGetAttr_Number(element, "y")};
}

IM::Vector3 XmlGetAttr_Vec3(pugi::xml_node element) {
    return {XmlGetAttr_Number(element, "x"), XmlGetAttr_Number(element, "y"), XmlGetAttr_Number(element, "z")};
}

bool IsValidID(std::string_view text) {
    // Compares the text, not a number, so "00" counts as an id.
    return !text.empty() && text != "0";
}

}  // namespace hc
