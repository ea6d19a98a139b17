// A comma-separated text from the resources, as rows of cells. Quoting isn't supported, and only a carriage return ends
// a row. So in a text with CR LF, each row but the first begins with a line feed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "schema/codec/Codec.h"

namespace hc {

class CSVUtility {
public:
    void ReadFile(std::string_view path);

    // These return "" if there is no such cell.
    std::string GetDataByRowAndCol(int row, int column) const;
    std::string GetDataByIdAndName(int id, std::string_view name) const;

    // Decodes each entry of ArrayByte as a message, and inserts the messages into `messages` with the keys 0, 1, 2...
    // The caller must store the messages in ArrayByte first, because ReadFile() stores rows there. Stops after as many
    // messages as the first row has cells.
    template <class T>
    void SetProtobufValue(OrderedMap<uint32_t, T>& messages) const {
        const size_t count = Array.empty() ? 0 : std::min(Array.front().size(), ArrayByte.size());
        for (uint32_t k = 0; k < count; ++k) messages.InsertUnique(k, Decode<T>(ArrayByte[k]));
    }

    std::vector<std::vector<std::string>> Array;
    std::vector<std::string> ArrayByte;  // set by ReadFile(): each row's cells, as BinaryText.h writes them
};

}  // namespace hc
