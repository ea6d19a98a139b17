// What the readers of structured XML tables share. Documents keep their comments and their declaration, because
// some files are read by "the first node"; whoever looks for elements asks for them by name.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "matchcore/config/TableCursor.h"
#include "matchcore/fixmath/Vector3.h"

namespace hc {

// Throws FormatError for a text that is no XML.
pugi::xml_document LoadXmlConfig(std::string_view text);
// The line of the text on which a node stands, as an editor counts.
size_t LineOf(std::string_view text, pugi::xml_node node);
// Whether an element has a child "switch" that holds "#".
bool IsCommented(pugi::xml_node row);

// The child element of that name; throws MissingError when there is none.
pugi::xml_node RequireChild(pugi::xml_node parent, const char* name);
// The text of such a child element, or of an attribute. Throws MissingError when there is none.
std::string_view RequireText(pugi::xml_node parent, const char* name);
std::string_view RequireAttribute(pugi::xml_node element, const char* name);
// What an element says, "True" or "False" in any letter case; throws for anything else.
bool ReadBool(pugi::xml_node element);

// Calls `read` for the elements below a node, but for those that are switched off, with the place set for errors.
template <class F>
void ForEachRow(std::string_view text, pugi::xml_node parent, F read) {
    for (const pugi::xml_node row : parent.children()) {
        if (row.type() != pugi::node_element || IsCommented(row)) continue;
        TableCursor::SetRow(LineOf(text, row));
        read(row);
        TableCursor::CountRow();
    }
}

// An attribute's value; the default when it is missing or empty. A text that is no number throws.
int32_t XmlGetAttr_Int(pugi::xml_node element, const char* name, int32_t fallback = 0);
std::string XmlGetAttr_String(pugi::xml_node element, const char* name, std::string_view fallback = {});
float XmlGetAttr_Float(pugi::xml_node element, const char* name, float fallback = 0);
IM::Number XmlGetAttr_Number(pugi::xml_node element, const char* name, IM::Number fallback = {});
// From the attributes x, y and z.
IM::Vector2 XmlGetAttr_Vec2(pugi::xml_node element);
IM::Vector3 XmlGetAttr_Vec3(pugi::xml_node element);

// False for an empty text and for "0".
bool IsValidID(std::string_view text);

}  // namespace hc
