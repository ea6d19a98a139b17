/*
 * Draws the score and the target as one row of digit sprites. The setters only store a number and
 * mark the row as stale; OnLateUpdate() then rebuilds it at most once per frame, however often the
 * numbers changed. MakeRow() has to run before the sprites get their names, since it creates them.
 */
#include "client/hud/boards/UIMatchBlockStorm.h"

#include "base/Format.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/ui/Screens.h"
#include "stage/objects/Instantiate.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr size_t kLeastScorePlaces = 3;
constexpr uint32_t kStars = 3;

// Returns the tile behind a digit of the score.
Sprite& TileOf(const Sprite& digit) {
    return PartOf<Sprite>(*digit.object().children().at(0), ".");
}

}  // namespace

void UIMatchBlockStorm::set_score(int32_t score) {
    // Uses |= so that setting the same score again doesn't clear a mark that still waits for
    // OnLateUpdate().
    digitInvalidate |= std::exchange(_score, score) != score;
}

void UIMatchBlockStorm::set_maxScore(int32_t maxScore) {
    digitInvalidate |= std::exchange(_maxScore, maxScore) != maxScore;
}

void UIMatchBlockStorm::set_starNum(uint32_t count) {
    for (uint32_t star = 1; star <= std::min(count, kStars); ++star)
        ShowPart(object(), Format("Star3/star{0}", star), true);
}

void UIMatchBlockStorm::OnLateUpdate(const StageTime& time) {
    if (!std::exchange(digitInvalidate, false)) return;
    const std::vector<uint32_t> ofScore = CommonFunction::GetDigits(static_cast<uint32_t>(_score), 1);
    const std::vector<uint32_t> ofTarget = CommonFunction::GetDigits(static_cast<uint32_t>(_maxScore), 1);
    const size_t scorePlaces = std::max(ofScore.size(), kLeastScorePlaces);
    MakeRow(scorePlaces, scorePlaces + 1 + ofTarget.size());

    // Fills the row from its right end, as GetDigits() gives the units first. With a score of 123
    // and a target of 30 there are 3 + 1 + 2 = 6 places: 5 and 4 take the target, 3 the separator,
    // and 2 to 0 the score.
    size_t place = digits.size();
    for (const uint32_t digit : ofTarget) digits[--place]->set_spriteName(Format("t_{0}", digit));
    digits[--place]->set_spriteName("gameInterface_figure_blackSprit");
    for (const uint32_t digit : ofScore) digits[--place]->set_spriteName(Format("s_{0}", digit));
}

void UIMatchBlockStorm::MakeRow(size_t scorePlaces, size_t places) {
    for (size_t i = 1; i < digits.size(); ++i) digits[i]->object().DestroyNow();
    Sprite& first = PartOf<Sprite>(object(), "Digit");
    digits = {first};
    Vector3 position = first.transform().localPosition();
    for (size_t i = 1; i < places; ++i) {
        // Score digits stand on tiles and are spaced by the tile's width. The separator and the
        // target have their tiles turned off and use the digit's own width.
        position.x += static_cast<float>(i < scorePlaces ? TileOf(first).width() : first.width());
        Sprite& digit = PartOf<Sprite>(Instantiate(first.object(), &object()), ".");
        digit.transform().set_localPosition(position);
        TileOf(digit).set_enabled(i < scorePlaces);
        digits.emplace_back(digit);
    }
}

}  // namespace hc
