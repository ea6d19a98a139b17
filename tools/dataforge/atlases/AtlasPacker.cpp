/*
 * Gathers sprites by folder, from rendered drawings, photos and a list of borrowed ones, and turns
 * each folder into one PNG and a text list of positions. WriteAtlases fills the map of folders,
 * lets AddBorrowed copy sprites between them, and hands each group to PackAtlas. That sorts the
 * sprites, tries widths until the rows of Shelve fit, and pastes each sprite at the place with the
 * same index. So the order of the sprites mustn't change between Shelve and the pasting.
 */
#include "tools/dataforge/atlases/AtlasPacker.h"

#include <algorithm>
#include <array>
#include <map>
#include <pugixml.hpp>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc {

namespace {

namespace fs = std::filesystem;

// Pixels around each sprite that repeat its edge, so that filtering doesn't mix in a neighbour.
constexpr int kMargin = 4;
constexpr int kLongestSide = 4096;  // greatest width or height of an atlas, in pixels

struct Place {
    int x, y;
};

// Pixels lie row by row, four bytes each with alpha last. In a picture 10 wide, pixel (3, 2)
// starts at 4 * (2 * 10 + 3) = 92.
size_t OffsetOf(const Picture& picture, int x, int y) {
    return 4 * static_cast<size_t>(y * picture.width + x);
}

void CheckBorders(const LooseSprite& sprite) {
    if (sprite.borders.empty()) return;
    std::vector<int> sides;
    // A side that isn't a number becomes -1, which the check for negative sides refuses. In a
    // sprite of 20x10, "12 8 5 5" just fits, but "12 9 5 5" throws, as 12 + 9 > 20.
    for (const std::string_view side : Split(sprite.borders, ' ')) sides.push_back(ParseOr(side, -1));
    if (sides.size() != 4 || std::ranges::min(sides) < 0 || sides[0] + sides[1] > sprite.picture.width ||
        sides[2] + sides[3] > sprite.picture.height) {
        throw FormatError(Format("The borders \"{0}\" don't fit the sprite {1}.", sprite.borders, sprite.name));
    }
}

// Places the sprites in rows, and returns the height of all rows. If a sprite is too wide, it returns more than
// kLongestSide.
int Shelve(const std::vector<LooseSprite>& sprites, int width, std::vector<Place>& places) {
    places.clear();
    int x = 0, top = 0, bottom = 0;
    for (const LooseSprite& sprite : sprites) {
        const int needed = sprite.picture.width + 2 * kMargin;
        if (needed > width) return kLongestSide + 1;
        // The next row starts below the tallest sprite of this one. With width 128, sprites of
        // 100x50 and 20x30 need 108 and 28 pixels. Their sum 136 is too much, so the second is
        // placed at x = 4, y = 58 + 4 = 62.
        if (x + needed > width) {
            x = 0;
            top = bottom;
        }
        places.push_back({x + kMargin, top + kMargin});
        x += needed;
        bottom = std::max(bottom, top + sprite.picture.height + 2 * kMargin);
    }
    return bottom;
}

// Gives each transparent pixel the colour of a visible neighbour. Otherwise, texture filtering would mix the black of
// transparent pixels into the sprite's edges.
void BleedColours(Picture& picture) {
    constexpr std::array<Place, 8> kAround = {{{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            uint8_t* const pixel = &picture.pixels[OffsetOf(picture, x, y)];
            // Alpha stays 0 below, so a pixel that got a colour here never passes it on to the
            // next one. A pixel without a visible neighbour keeps its colour.
            if (pixel[3] != 0) continue;
            uint8_t strongest = 0;
            for (const Place step : kAround) {
                const uint8_t* const near =
                    &picture.pixels[OffsetOf(picture, std::clamp(x + step.x, 0, picture.width - 1),
                                             std::clamp(y + step.y, 0, picture.height - 1))];
                // The most opaque neighbour wins. If several are equal, it is the first in
                // kAround, so direct neighbours come before diagonal ones.
                if (near[3] <= strongest) continue;
                strongest = near[3];
                std::copy_n(near, 3, pixel);
            }
        }
    }
}

// `at` is the sprite's corner without its margin. Shelve has already added kMargin to it, so the
// negative offsets stay inside the atlas.
void Paste(const Picture& sprite, Place at, Picture& atlas) {
    for (int y = -kMargin; y < sprite.height + kMargin; ++y) {
        for (int x = -kMargin; x < sprite.width + kMargin; ++x) {
            // Clamping makes the margin repeat the nearest edge pixel: in a sprite 20 wide, x = -4
            // reads column 0 and x = 23 reads column 19.
            const size_t from =
                OffsetOf(sprite, std::clamp(x, 0, sprite.width - 1), std::clamp(y, 0, sprite.height - 1));
            std::copy_n(&sprite.pixels[from], 4, &atlas.pixels[OffsetOf(atlas, at.x + x, at.y + y)]);
        }
    }
}

LooseSprite ReadSprite(const fs::path& drawing, const fs::path& picture) {
    pugi::xml_document document;
    const auto content = ReadFile(picture);
    if (!content || !document.load_file(drawing.c_str())) {
        throw MissingError(Format("{0} or its picture can't be read.", drawing.string()));
    }
    // Without the attribute, pugixml returns an empty text, which means that the sprite isn't
    // sliced.
    return {drawing.stem().string(), Picture::Decode(*content),
            document.child("svg").attribute("data-borders").value()};
}

using Folders = std::map<fs::path, std::vector<LooseSprite>>;

// Adds existing sprites to further atlases. Each line of `list` has three columns: the atlas, the sprite's name in this
// atlas, and the path of the sprite's drawing. With "*" as the name, the path is a folder, and all its sprites are
// added.
void AddBorrowed(Folders& folders, std::string_view list) {
    // Searching a copy keeps borrowed sprites from being borrowed again by a later line or "*", so
    // the order of lines doesn't matter for what is found. It also keeps the loop below valid
    // while `folders` grows.
    const Folders drawn = folders;
    for (const std::string_view line : Split(list, '\n')) {
        const std::vector<std::string_view> cells = Split(Trim(line), '\t');
        if (cells.size() != 3 || line.starts_with('#')) continue;
        const bool takesAll = cells[1] == "*";
        const fs::path source = cells[2];
        // For a single sprite, "shop/coin" is looked up as the sprite "coin" in the folder "shop".
        const auto folder = drawn.find(takesAll ? source : source.parent_path());
        const auto isNamed = [&](const LooseSprite& sprite) { return takesAll || sprite.name == source.filename(); };
        if (folder == drawn.end() || std::ranges::none_of(folder->second, isNamed))
            throw MissingError(Format("borrowed.txt names {0}, which doesn't exist.", cells[2]));
        for (LooseSprite sprite : folder->second) {
            if (!isNamed(sprite)) continue;
            if (!takesAll) sprite.name = cells[1];
            // The list names atlases with a leading "Atlas", but the keys are relative to it:
            // "Atlas/shop" becomes "shop". An atlas that has no drawings of its own is created
            // here.
            folders[fs::path(cells[0]).lexically_relative("Atlas")].push_back(std::move(sprite));
        }
    }
}

}  // namespace

PackedAtlas PackAtlas(std::vector<LooseSprite> sprites) {
    // Tall sprites come first, so that a row wastes little height on lower ones. The name decides
    // between equal heights, because the order in which a folder is listed isn't fixed.
    std::ranges::sort(sprites, [](const LooseSprite& a, const LooseSprite& b) {
        return a.picture.height != b.picture.height ? a.picture.height > b.picture.height : a.name < b.name;
    });
    std::vector<Place> places;
    PackedAtlas atlas;
    Picture& picture = atlas.picture;
    // Doubles the width until the rows are no higher than wide. A sprite that is too wide makes
    // Shelve return 4097, which exceeds every width allowed here, so the loop goes on to the next
    // width.
    for (picture.width = 64;; picture.width *= 2) {
        if (picture.width > kLongestSide) throw RangeError("The sprites don't fit into one texture.");
        picture.height = Shelve(sprites, picture.width, places);
        if (picture.height <= picture.width) break;
    }
    // The offset of the row after the last one is the size of the whole picture in bytes. The new
    // bytes are 0, so gaps between sprites are transparent.
    picture.pixels.resize(OffsetOf(picture, 0, picture.height));
    for (size_t i = 0; i < sprites.size(); ++i) {
        LooseSprite& sprite = sprites[i];
        CheckBorders(sprite);
        BleedColours(sprite.picture);
        Paste(sprite.picture, places[i], picture);
        // The position and size leave out the margin. A first sprite of 32x32 gives "coin", a tab
        // and "4 4 32 32", followed by its borders if it has any.
        FormatTo(atlas.list, "{0}\t{1} {2} {3} {4}{5}{6}\n", sprite.name, places[i].x, places[i].y,
                 sprite.picture.width, sprite.picture.height, sprite.borders.empty() ? "" : " ", sprite.borders);
    }
    return atlas;
}

void WriteAtlases(const fs::path& drawings, const fs::path& pictures, const fs::path& photos, const fs::path& atlases) {
    Folders folders;
    for (const auto& entry : fs::recursive_directory_iterator(drawings)) {
        if (entry.path().extension() != ".svg" || IsHidden(entry)) continue;
        const fs::path name = entry.path().lexically_relative(drawings);
        folders[name.parent_path()].push_back(ReadSprite(entry.path(), (pictures / name).replace_extension(".png")));
    }
    for (const auto& entry : fs::recursive_directory_iterator(photos)) {
        if (!entry.is_regular_file()) continue;
        const fs::path name = entry.path().lexically_relative(photos);
        folders[name.parent_path()].push_back(
            {name.stem().string(), Picture::Decode(ReadFile(entry.path()).value()), ""});
    }
    // Runs after both loops, so that photos can be borrowed too. Without the file, nothing is
    // borrowed.
    AddBorrowed(folders, ReadFile(drawings / "borrowed.txt").value_or(""));
    for (auto& [folder, sprites] : folders) {
        try {
            const PackedAtlas atlas = PackAtlas(std::move(sprites));
            // The extension is appended rather than replaced, so a folder "v1.2" gives "v1.2.png"
            // and not "v1.png".
            WriteFile((atlases / folder).lexically_normal() += ".png", atlas.picture.ToPng());
            WriteFile((atlases / folder).lexically_normal() += ".atlas", atlas.list);
        } catch (const Error& error) {
            throw Error(Format("Atlas {0}: {1}", folder.string(), error.what()));
        }
    }
}

}  // namespace hc
