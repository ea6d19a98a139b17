/*
 * Fills an atlas's table of sprites from text, one line at a time, and skips blank lines.
 */
#include "stage/widgets/Atlas.h"

#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

void Atlas::ReadSprites(std::string_view text) {
    for (const std::string_view line : Split(text, '\n')) {
        if (Trim(line).empty()) continue;
        const size_t tab = line.find('\t');
        // Without a tab, `tab` is npos, and substr would throw its own exception before the
        // FormatError below.
        const auto numbers = Split(Trim(line.substr(std::min(tab, line.size()))), ' ');
        if (tab == line.npos || (numbers.size() != 4 && numbers.size() != 8)) {
            throw FormatError(Format("Atlas {0}: \"{1}\" doesn't describe a sprite.", name, Trim(line)));
        }
        AtlasSprite sprite;
        int* const fields[] = {&sprite.x,    &sprite.y,     &sprite.width, &sprite.height,
                               &sprite.left, &sprite.right, &sprite.top,   &sprite.bottom};
        // With four numbers, the borders stay 0.
        for (size_t i = 0; i < numbers.size(); ++i) *fields[i] = ParseStrict<int>(numbers[i]);
        sprites.InsertOrAssign(std::string(line.substr(0, tab)), sprite);
    }
}

}  // namespace hc
