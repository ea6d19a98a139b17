// Helpers for tools that prepare data: they keep a list of files with their digests, store plain objects as XML or
// binary files, and read pairs of keys and texts from an XML table. To read whole rows, use LoadXml<Row>
// (matchcore/config/LoadXml.h).
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/ClassInfo.h"
#include "base/OrderedMap.h"

namespace hc::XMLUtility {

// --- the list of files, which is stored in "folder/name.xml"
void CreatXml(const std::string& folder, const std::string& name);
void AddNodeToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5);
// Like AddNodeToXml(), but creates the list if it doesn't exist.
void AddItemToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5);

// --- storing an object whose class is registered for reflection. Only members with a text form are stored. Reading
// throws FormatError if the file is damaged or holds an object of another class.
struct Described {
    template <class T>
    Described(const T& object) : info(ClassInfoOf<T>()), self(const_cast<T*>(&object)) {}
    const ClassInfo* info;
    void* self;
};

void XmlSerialize(Described object, const std::filesystem::path& file);
void ReadXmlInto(Described object, const std::filesystem::path& file);
template <class T>
T XmlDeserialize(const std::filesystem::path& file) {
    T object;
    ReadXmlInto(object, file);
    return object;
}

// These use the binary object format MS-NRBF.
void BinSerialize(Described object, const std::filesystem::path& file);
void ReadBinInto(Described object, const std::filesystem::path& file);
template <class T>
T BinDeserialize(const std::filesystem::path& file) {
    T object;
    ReadBinInto(object, file);
    return object;
}

// Reads the texts in `valueTag` by their numeric keys in `keyTag`. A row without a number or without a text is logged
// and left out. If two rows have the same key, the first one counts.
OrderedMap<int32_t, std::string> LoadXml(std::string_view fileName, const char* keyTag, const char* valueTag,
                                         std::string_view xml);

}  // namespace hc::XMLUtility
