/*
 * Splits a text resource into rows and cells, and finds a cell by position, or by an id in the
 * first column and a title in the first row. Both lookups need an earlier ReadFile() and use only
 * Array.
 */
#include "client/resources/tools/CSVUtility.h"

#include <algorithm>

#include "base/Text.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/tools/BinaryText.h"

namespace hc {

void CSVUtility::ReadFile(std::string_view path) {
    Array.clear();
    ArrayByte.clear();
    const auto file = ResourceLoadManager::Instance().GetResources(path).As<TextAsset>();
    if (!file) return;
    for (const std::string_view row : Split(file->text, '\r')) {
        const auto cells = Split(row, ',');
        Array.emplace_back(cells.begin(), cells.end());
        ByteWriter bytes;
        for (const std::string_view cell : cells) WriteCountedText(bytes, cell);
        ArrayByte.push_back(bytes.Take());
    }
}

std::string CSVUtility::GetDataByRowAndCol(int row, int column) const {
    if (row < 0 || row >= std::ssize(Array) || column < 0) return {};
    // The column must exist in the title row too, so surplus cells of a longer row count as
    // missing.
    return column < std::min(std::ssize(Array.front()), std::ssize(Array[row])) ? Array[row][column] : std::string();
}

std::string CSVUtility::GetDataByIdAndName(int id, std::string_view name) const {
    const std::string firstCell = "\n" + std::to_string(id);
    for (int row = 1; row < std::ssize(Array); ++row) {
        if (Array[row].front() != firstCell) continue;
        const auto& titles = Array.front();
        // For an unknown name, the column equals the number of titles, which yields an empty text.
        return GetDataByRowAndCol(row, static_cast<int>(std::ranges::find(titles, name) - titles.begin()));
    }
    return {};
}

}  // namespace hc
