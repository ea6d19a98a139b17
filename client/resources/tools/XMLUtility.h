// For tools that prepare data: a list of files with their digests, plain objects as XML or binary files, and pairs of
// keys and texts from an XML table. Whole rows are read by LoadXml<Row> (matchcore/config/LoadXml.h).
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/ClassInfo.h"
#include "base/OrderedMap.h"

namespace hc::XMLUtility {

// --- the list "folder/name.xml"
void CreatXml(const std::string& folder, const std::string& name);
void AddNodeToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5);
// The same, but it makes the list if there is none.
void AddItemToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5);

// --- an object of a described class, with those members that have a text form. The caller says which class it is:
// a file that holds another, or is broken, throws FormatError.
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

// In the binary object format MS-NRBF.
void BinSerialize(Described object, const std::filesystem::path& file);
void ReadBinInto(Described object, const std::filesystem::path& file);
template <class T>
T BinDeserialize(const std::filesystem::path& file) {
    T object;
    ReadBinInto(object, file);
    return object;
}

// A row without a number for its key, or without a value, is logged and left out; of two with one key the first counts.
OrderedMap<int32_t, std::string> LoadXml(std::string_view fileName, const char* keyTag, const char* valueTag,
                                         std::string_view xml);

}  // namespace hc::XMLUtility
