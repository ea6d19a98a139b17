// Helpers for XML tables.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "matchcore/config/TableCursor.h"
#include "matchcore/fixmath/Vector3.h"

namespace hc {

// Parses a text. Throws FormatError if it isn't XML. Comments and the declaration are kept as nodes, so the document's
// first node may not be the root element: look up the root by its name.
pugi::xml_document LoadXmlConfig(std::string_view text);
// Returns the line of the text on which a node begins, counted from 1.
size_t LineOf(std::string_view text, pugi::xml_node node);
// Returns whether a row is switched off: it has a child "switch" with the text "#".
bool IsCommented(pugi::xml_node row);

// Returns the child element with that name. Throws MissingError if there is none.
pugi::xml_node RequireChild(pugi::xml_node parent, const char* name);
// Returns the text of a child element. Throws MissingError if there is none.
std::string_view RequireText(pugi::xml_node parent, const char* name);
// Returns the value of an attribute. Throws MissingError if there is none.
std::string_view RequireAttribute(pugi::xml_node element, const char* name);
// Reads "True" or "False" in any letter case. Throws FormatError for anything else.
bool ReadBool(pugi::xml_node element);

// Calls `read` for the child elements that aren't switched off. Sets the TableCursor, so that errors name the line.
template <class F>
void ForEachRow(std::string_view text, pugi::xml_node parent, F read) {
    for (const pugi::xml_node row : parent.children()) {
        if (row.type() != pugi::node_element || IsCommented(row)) continue;
        TableCursor::SetRow(LineOf(text, row));
        read(row);
        TableCursor::CountRow();
    }
}

// These return an attribute's value, or `fallback` if it is missing or empty. Those for numbers throw if the
// value isn't a valid number.
int32_t XmlGetAttr_Int(pugi::xml_node element, const char* name, int32_t fallback = 0);
std::string XmlGetAttr_String(pugi::xml_node element, const char* name, std::string_view fallback = {});
float XmlGetAttr_Float(pugi::xml_node element, const char* name, float fallback = 0);
IM::Number XmlGetAttr_Number(pugi::xml_node element, const char* name, IM::Number fallback = {});
// These read a vector from the attributes x and y, and for a Vector3 also z.
IM::Vector2 XmlGetAttr_Vec2(pugi::xml_node element);
IM::Vector3 XmlGetAttr_Vec3(pugi::xml_node element);

// Returns whether a text is an id: it isn't empty, and isn't "0".
bool IsValidID(std::string_view text);

}  // namespace hc
