// A compact binary form of XML. A table numbers the paths of all elements and attributes. The document follows as a
// sequence of these numbers, with the values between them. Comments and white space between elements are lost.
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

// All functions throw FormatError for malformed XML, malformed bytes, or a document that the binary form can't
// represent.
class XmlZip {
public:
    // Creates the table of element and attribute paths from the document `xml`. Call this before XmlToBytes(), which
    // throws FormatError for an element whose path isn't in the table, and omits an attribute whose path isn't.
    void Init(std::string_view xml);
    std::string XmlToBytes(std::string_view xml) const;
    // Returns the document as indented XML. The bytes contain the table of paths, so Init() isn't needed.
    std::string BytesToXml(std::string_view bytes);

    void SerializeMap(ByteWriter& out) const;
    void UnserializeMap(ByteReader& in);

private:
    void Number(const pugi::xml_node& element, const std::string& above);
    void Add(XmlNodeItem item);
    uint16_t KeyOf(const std::string& path) const;
    void Write(ByteWriter& out, const pugi::xml_node& element, const std::string& above) const;

    std::map<uint16_t, XmlNodeItem> _map;
    std::map<std::string, uint16_t> _map2;  // the key in _map for each path; the last one if there are several
};

}  // namespace hc
