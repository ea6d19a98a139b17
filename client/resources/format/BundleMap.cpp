/*
 * Reads and writes the bundle map line by line. Lines hands out the lines in order, and each count
 * tells how many names or bundles follow, so Read() must ask for the parts in the same order in
 * which Write() puts them.
 */
#include "client/resources/format/BundleMap.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace Loader {

using namespace hc;

namespace {

// Holds views into the text, which must therefore outlive this object.
class Lines {
public:
    explicit Lines(std::string_view text) : m_lines(Split(text, '\n')) {}

    std::string_view Next() {
        if (m_next == m_lines.size()) throw FormatError("The bundle map ends too early.");
        return m_lines[m_next++];
    }
    // For "Asset:2", removing the title leaves "2", which is parsed as the number 2.
    uint32_t Count(std::string_view title) { return ParseStrict<uint32_t>(ReplaceAll(Next(), title, "")); }
    std::vector<std::string> List(std::string_view title) {
        std::vector<std::string> list;
        for (uint32_t left = Count(title); left > 0; --left) {
            const std::string_view indented = Next();
            // Without this check, substr(1) would throw std::out_of_range for an empty line, which
            // a handler for FormatError wouldn't catch.
            if (indented.empty()) throw FormatError("The bundle map has an empty line in a list.");
            list.emplace_back(indented.substr(1));
        }
        return list;
    }

private:
    std::vector<std::string_view> m_lines;
    size_t m_next = 0;
};

void WriteList(std::string& text, std::string_view title, const std::vector<std::string>& list) {
    FormatTo(text, "{0}{1}\n", title, list.size());
    for (const std::string& name : list) FormatTo(text, "\t{0}\n", name);
}

}  // namespace

void BundleMap::Read(std::string_view text, const std::function<void(DynamicBundleItem)>& take) {
    Lines lines(text);
    for (uint32_t left = lines.Count("BundleCount:"); left > 0; --left) {
        DynamicBundleItem item;
        item.bundleName = lines.Next();
        item.allAssets = lines.List("Asset:");
        item.allDep = lines.List("Dep:");
        // Hands over each bundle as soon as it is complete, so those before a fault have already
        // reached the caller. An exception from `take` also ends the reading.
        take(std::move(item));
    }
}

std::string BundleMap::Write(const std::vector<DynamicBundleItem>& items) {
    std::string text = Format("BundleCount:{0}\n", items.size());
    for (const DynamicBundleItem& item : items) {
        text += item.bundleName + '\n';
        WriteList(text, "Asset:", item.allAssets);
        WriteList(text, "Dep:", item.allDep);
    }
    return text;
}

std::string BundleMap::KeyOf(std::string_view assetPath) {
    // Makes "prefab/gui/tip" of "assets/resources/prefab/gui/tip.xml". Only the last extension is
    // cut off, so "main.lua.bytes" becomes "main.lua".
    const std::string path = ReplaceAll(assetPath, kAssetPrefix, "");
    const size_t dot = path.rfind('.');
    if (dot == path.npos) throw FormatError(Format("{0} has no file extension.", assetPath));
    return path.substr(0, dot);
}

}  // namespace Loader
