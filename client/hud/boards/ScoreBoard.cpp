/*
 * Rebuilds the whole row of digits in each late update from the public fields, so whoever changes
 * a score needs no further call. SpriteSuffixes() decides which sprites the row needs and in which
 * order, SpriteAt() supplies them, and OnLateUpdate() places them outwards from the object's
 * position and then fits the board around them.
 */
#include "client/hud/boards/ScoreBoard.h"

#include <algorithm>

#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr int kMargin = 8;

}  // namespace

void ScoreBoard::OnStarted() {
    PartOf(object(), "BG").SetActive(bgVisible);
    PartOf<Widget>(object(), ".").set_pivot(isLeft ? Pivot::Right : Pivot::Left);
}

void ScoreBoard::OnLateUpdate(const StageTime& time) {
    Widget& board = PartOf<Widget>(object(), ".");
    const std::vector<std::string> suffixes = SpriteSuffixes();
    int width = kMargin, height = 0;
    for (size_t i = 0; i < suffixes.size(); ++i) {
        Sprite& sprite = SpriteAt(i);
        sprite.set_spriteName(spritePrefix + suffixes[i]);
        sprite.MakePixelPerfect();
        sprite.set_pivot(board.pivot());
        // The sprite has the board's pivot, so its near edge lies at the offset and the row grows
        // away from the object's position.
        sprite.transform().set_localPosition({static_cast<float>(isLeft ? -width : width), 0, 0});
        width += sprite.width() + gap;
        height = std::max(height, sprite.height());
    }
    for (size_t i = suffixes.size(); i < digitSprites.size(); ++i) digitSprites[i]->set_spriteName("");
    // The loop adds a gap after the last sprite too, so one gap is taken off: two sprites 20 wide
    // with a gap of 2 give 8 + 22 + 22 = 52, and 52 + 8 - 2 = 58.
    board.SetSize(std::abs(width + kMargin - gap), height + 2 * kMargin);
}

std::vector<std::string> ScoreBoard::SpriteSuffixes() const {
    std::vector<std::string> suffixes;  // suffixes of the sprites' names, from right to left
    const auto add = [&](int32_t number) {
        // A negative count would turn into a huge unsigned one.
        const auto count = static_cast<uint32_t>(std::max(digitCount, 0));
        for (const uint32_t digit : CommonFunction::GetDigits(static_cast<uint32_t>(number), count)) {
            suffixes.push_back(std::to_string(digit));
        }
    };
    if (winScore > 0) {
        add(winScore);
        suffixes.emplace_back("Sprit");
    }
    add(curScore);
    // For 12/21 the list is 1, 2, Sprit, 2, 1, which suits a row built leftwards.
    if (!isLeft) std::ranges::reverse(suffixes);
    return suffixes;
}

Sprite& ScoreBoard::SpriteAt(size_t index) {
    if (index < digitSprites.size()) return *digitSprites[index];
    const Sprite& ground = PartOf<Sprite>(object(), "BG");
    Sprite& sprite = SceneObject::Create("Digit", &object()).AddComponent<Sprite>();
    sprite.set_atlas(ground.atlas());
    sprite.set_depth(ground.depth() + 1);
    // New sprites go to the end, so indices must be requested in ascending order without gaps.
    digitSprites.emplace_back(sprite);
    return sprite;
}

}  // namespace hc
