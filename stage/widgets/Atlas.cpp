#include "stage/widgets/Atlas.h"

#include "base/Text.h"

namespace hc {

void Atlas::ReadSprites(std::string_view text) {
    for (const std::string_view line : Split(text, '\n')) {
        if (Trim(line).empty()) continue;
        const size_t tab = line.find('\t');
        const auto numbers = Split(Trim(line.substr(std::min(tab, line.size()))), ' ');
        if (tab == line.npos || (numbers.size() != 4 && numbers.size() != 8)) {
            throw FormatError(Format("Atlas {0}: \"{1}\" describes no sprite.", name, Trim(line)));
        }
        AtlasSprite sprite;
        int* const fields[] = {&sprite.x,    &sprite.y,     &sprite.width, &sprite.height,
                               &sprite.left, &sprite.right, &sprite.top,   &sprite.bottom};
        for (size_t i = 0; i < numbers.size(); ++i) *fields[i] = ParseStrict<int>(numbers[i]);
        sprites.InsertLast(std::string(line.substr(0, tab)), sprite);
    }
}

void Atlases::Add(std::shared_ptr<const Atlas> atlas) {
    const std::string name = atlas->name;
    m_atlases.InsertLast(name, std::move(atlas));
}

std::shared_ptr<const Atlas> Atlases::Find(std::string_view name) const {
    const auto* const atlas = m_atlases.Find(name);
    if (!atlas) throw MissingError(Format("There is no atlas \"{0}\".", name));
    return *atlas;
}

}  // namespace hc
