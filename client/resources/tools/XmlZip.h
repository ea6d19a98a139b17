// Makes an XML text smaller: a table numbers the paths of its elements and attributes, and the document follows as a
// stream of those numbers, with the values between them. Comments and the space between elements are not kept.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace pugi {
class xml_node;
}

namespace hc {

class ByteReader;
class ByteWriter;

struct XmlNodeItem {
    enum class Type : int32_t { Element, Attritube };

    std::string Xpath;  // "/shop/item/@price"
    std::string Text;   // "price"
    Type ItemType = Type::Element;
};

// Everything here throws FormatError: for a broken text, broken bytes, or a document that the form can't hold.
class XmlZip {
public:
    // Numbers the paths of this text. Those that XmlToBytes takes must have no others.
    void Init(std::string_view xml);
    std::string XmlToBytes(std::string_view xml) const;
    // Indented. The table comes with the bytes.
    std::string BytesToXml(std::string_view bytes);

    void SerializeMap(ByteWriter& out) const;
    void UnserializeMap(ByteReader& in);

private:
    void Number(const pugi::xml_node& element, const std::string& above);
    void Add(XmlNodeItem item);
    uint16_t KeyOf(const std::string& path) const;
    void Write(ByteWriter& out, const pugi::xml_node& element, const std::string& above) const;

    std::map<uint16_t, XmlNodeItem> _map;
    std::map<std::string, uint16_t> _map2;  // the last key of each path
};

}  // namespace hc
