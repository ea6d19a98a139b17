/*
 * Encodes an XML document as 16-bit tokens and decodes it again. Init() walks a document and
 * numbers its paths; XmlToBytes() writes this table first and then the tokens. BytesToXml()
 * replaces the object's table with the one in the bytes. If an element a has the attribute b with
 * the value x and the text hi, /a gets 1 and /a/@b gets 2. The tokens are then 1, 2 with x, 0 with
 * hi, and 0xFFFF.
 */
#include "client/resources/tools/XmlZip.h"

#include "client/resources/tools/BinaryText.h"
#include "client/resources/tools/XmlText.h"

namespace hc {

namespace {

// Both tokens share the number range of the paths, so Add() must never assign either of them.
constexpr uint16_t kText = 0;
constexpr uint16_t kEnd = 0xFFFF;

// The length is stored in 16 bits, so 65535 bytes fit, and one more throws instead of being cut
// off.
void WriteValue(ByteWriter& out, uint16_t token, std::string_view value) {
    if (value.size() > UINT16_MAX) throw FormatError("A value of the document is too long.");
    out.Value(token);
    out.Value(static_cast<uint16_t>(value.size()));
    WriteRaw(out, value);
}

std::string ReadValue(ByteReader& in) {
    return ReadRaw(in, in.Value<uint16_t>());
}

}  // namespace

void XmlZip::Init(std::string_view xml) {
    _map.clear();
    _map2.clear();
    Number(ReadXml(xml, "The document").document_element(), "");
}

void XmlZip::Number(const pugi::xml_node& element, const std::string& above) {
    const std::string path = above + "/" + element.name();
    Add({path, element.name(), XmlNodeItem::Type::Element});
    for (const pugi::xml_attribute attribute : element.attributes()) {
        Add({path + "/@" + attribute.name(), attribute.name(), XmlNodeItem::Type::Attritube});
    }
    for (const pugi::xml_node child : element.children()) {
        if (child.type() == pugi::node_element) Number(child, path);
    }
}

// Repeated elements each take a number. With two item elements in shop, /shop gets 1 and the items
// 2 and 3, and KeyOf() then returns 3 for both.
void XmlZip::Add(XmlNodeItem item) {
    const auto key = static_cast<uint16_t>(_map.size() + 1);
    // Keys start at 1 because 0 marks a text. Stopping at 0xFFFF allows 65534 entries and keeps
    // the cast from wrapping around.
    if (key == kEnd) throw FormatError("The document has too many elements and attributes.");
    // Must come before the next line, which moves the path out of `item`.
    _map2[item.Xpath] = key;
    _map[key] = std::move(item);
}

uint16_t XmlZip::KeyOf(const std::string& path) const {
    const auto known = _map2.find(path);
    if (known == _map2.end()) throw FormatError(Format("The path {0} has no number.", path));
    return known->second;
}

std::string XmlZip::XmlToBytes(std::string_view xml) const {
    ByteWriter out;
    SerializeMap(out);
    Write(out, ReadXml(xml, "The document").document_element(), "");
    return out.Take();
}

void XmlZip::Write(ByteWriter& out, const pugi::xml_node& element, const std::string& above) const {
    const std::string path = above + "/" + element.name();
    out.Value(KeyOf(path));
    for (const pugi::xml_attribute attribute : element.attributes()) {
        const auto known = _map2.find(path + "/@" + attribute.name());
        if (known != _map2.end()) WriteValue(out, known->second, attribute.value());
    }
    for (const pugi::xml_node child : element.children()) {
        if (child.type() == pugi::node_element) Write(out, child, path);
        if (child.type() == pugi::node_pcdata) WriteValue(out, kText, child.value());
    }
    out.Value(kEnd);
}

std::string XmlZip::BytesToXml(std::string_view bytes) {
    ByteReader in(bytes);
    UnserializeMap(in);
    pugi::xml_document document;
    // The element that receives the next token's content. It starts as the document itself, which
    // has no parent, so a surplus end token makes it null and is detected.
    pugi::xml_node open = document;
    while (!in.atEnd()) {
        const auto token = in.Value<uint16_t>();
        const auto item = _map.find(token);
        // The two reserved tokens are tested before the table's entry, so they keep their meaning
        // whatever keys the bytes define.
        if (token == kEnd) {
            open = open.parent();
            if (!open) throw FormatError("An element ends that has never begun.");
        } else if (token == kText) {
            open.append_child(pugi::node_pcdata).set_value(ReadValue(in).c_str());
        } else if (item != _map.end() && item->second.ItemType == XmlNodeItem::Type::Element) {
            open = open.append_child(item->second.Text.c_str());
        } else if (item != _map.end()) {
            open.append_attribute(item->second.Text.c_str()).set_value(ReadValue(in).c_str());
        }
    }
    return XmlText(document);
}

// The map is sorted, so entries are written by ascending key. When UnserializeMap() reads a path
// with several keys, the highest again wins in _map2, as it did in Add().
void XmlZip::SerializeMap(ByteWriter& out) const {
    out.Value(static_cast<int32_t>(_map.size()));
    for (const auto& [key, item] : _map) {
        out.Value(key);
        WriteCountedText(out, item.Xpath);
        WriteCountedText(out, item.Text);
        out.Value(item.ItemType);
    }
}

// Discards the previous table and fills both maps, so XmlToBytes() can afterwards encode with the
// table just read. A count of zero or less leaves the table empty.
void XmlZip::UnserializeMap(ByteReader& in) {
    _map.clear();
    _map2.clear();
    for (auto left = in.Value<int32_t>(); left > 0; --left) {
        const auto key = in.Value<uint16_t>();
        XmlNodeItem& item = _map[key];
        item.Xpath = ReadCountedText(in);
        item.Text = ReadCountedText(in);
        item.ItemType = in.Value<XmlNodeItem::Type>();
        _map2[item.Xpath] = key;
    }
}

}  // namespace hc
