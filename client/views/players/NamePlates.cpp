/*
 * Lays out the name plates on the screen, one after another. In each late update, the plates are
 * sorted by rank, and each one chooses its form and offset around the areas that earlier plates
 * have taken, so the order decides who gives way. The layout only stores these choices as targets;
 * each plate then approaches them in its own OnUpdate. Areas are compared in plate units, after a
 * projection through the camera.
 */
#include "client/views/players/NamePlates.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr float kBadge = 36, kBadgeBeside = -42, kNameBegin = -20, kPointerWidth = 40, kPointerTop = 62;
constexpr float kReach = 66;  // largest offset; further away, a badge would seem to belong to another player

Rect Grown(const Rect& rect, float by) {
    return {rect.left - by, rect.bottom - by, rect.right + by, rect.top + by};
}

bool IsFree(const Rect& place, const std::vector<Rect>& taken) {
    return std::ranges::none_of(taken, [&place](const Rect& other) { return other.Overlaps(place); });
}

// Returns the offset to the nearest free place for a badge, or `nullopt` if none is within reach.
std::optional<Vector2> FindRoom(const Rect& badge, Vector2 now, const std::vector<Rect>& taken) {
    // Staying at home is the first candidate. Each taken area then adds three shifts that just
    // clear it: to its left, to its right and above it, but never below. For a badge from -22 to
    // 22 and an area from -10 to 30, the sideways shifts are -32 and 52.
    std::vector<Vector2> shifts = {{}};
    for (const Rect& other : taken) {
        shifts.push_back({other.left - badge.right, 0});
        shifts.push_back({other.right - badge.left, 0});
        shifts.push_back({0, other.top - badge.bottom});
    }
    std::optional<Vector2> best;
    // A change of the offset costs extra, so that a badge doesn't hop from side to side.
    const auto cost = [now](Vector2 shift) { return Length(shift) + Distance(shift, now) / 2; };
    for (const Vector2 shift : shifts) {
        // A shifted badge touches its neighbour's edge exactly. Shrinking it slightly keeps a
        // rounding error from counting as an overlap. The test covers all areas, because a shift
        // that clears one may run into another.
        const bool isFree = IsFree(Grown(badge.Moved(shift), -0.1f), taken);
        // A badge now at -32 stays there at a cost of 32, even if a place at 20 is free, since
        // that costs 20 + 52 / 2 = 46. Home would cost only 16, so the badge returns as soon as
        // home is free.
        if (isFree && Length(shift) <= kReach && (!best || cost(shift) < cost(*best))) best = shift;
    }
    return best;
}

}  // namespace

// --- one plate

Vector2 NamePlate::ScreenPositionOf(const Vector3& point, const Camera& camera) const {
    constexpr float kSpan = 100;
    const Vector3 begin = camera.WorldToScreen(transform().ToWorld({}));
    const Vector3 end = camera.WorldToScreen(transform().ToWorld({kSpan, 0, 0}));
    const Vector3 place = camera.WorldToScreen(point);
    // Measures the plate's scale from two projected points that are 100 units apart. The lower
    // limit prevents a division by zero when both fall on the same x.
    const float pixelsPerUnit = std::max(std::abs(end.x - begin.x) / kSpan, 0.01f);
    return Vector2{place.x, place.y} / pixelsPerUnit;
}

Rect NamePlate::RectOf(Form form) const {
    if (form == Form::Badge) return Rect::Around({}, {kBadge, kBadge});
    const Label* const name = nameLabel.get();  // nullptr if a script has removed the name
    // Uses the width of the text itself, but no more than the label's width, so a short name takes
    // up less room.
    const float length =
        name ? std::min(name->PlaceOf(name->text().size()).x, static_cast<float>(name->width())) : kPointerWidth;
    // For another player's plate with a name 80 units long, this gives -60 to 60 across and -18 to
    // 18 upwards. The own plate reaches up to 62, because of its pointer.
    return {kBadgeBeside - kBadge / 2, -kBadge / 2, kNameBegin + length, isMine ? kPointerTop : kBadge / 2};
}

bool NamePlate::Hides(const Vector3& ball, const Camera& camera) const {
    constexpr float kBallWithHand = 20;
    constexpr Rect kPointer = {-20, kBadge / 2, 20, kPointerTop};
    const Vector2 place = ScreenPositionOf(ball, camera) - ScreenPositionOf(transform().position(), camera);
    Rect plate = RectOf(m_form);
    // Cuts the pointer's height off the plate's area. The pointer is tested separately below,
    // because it is much narrower than the plate, and a ball beside it isn't hidden.
    plate.top = kBadge / 2;
    return Grown(plate, kBallWithHand).Contains(place) || (isMine && Grown(kPointer, kBallWithHand).Contains(place));
}

void NamePlate::Take(Form form, Vector2 shift, int depth) {
    m_form = form;
    // A plate that disappears keeps its offset, so it fades out where it is instead of sliding
    // home.
    if (form != Form::Gone) m_shift = shift;
    panel->depth = depth;
}

void NamePlate::OnUpdate(const StageTime& time) {
    // The plate folds and fades quickly, to make room for another plate or to show the ball. It unfolds and reappears
    // slowly.
    constexpr float kToGiveWay = 0.05f, kToComeBack = 0.2f, kUnitsPerSecond = 2000;
    const auto follow = [&time](float& now, float wanted) {
        now = MoveTowards(now, wanted, time.seconds() / (wanted > now ? kToComeBack : kToGiveWay));
    };
    const auto before = std::tuple(m_unfolded, m_alpha, m_shiftNow);
    follow(m_unfolded, m_form == Form::Whole ? 1.0f : 0.0f);
    follow(m_alpha, m_form == Form::Gone ? 0.0f : isTransparent ? 0.25f : 1.0f);
    m_shiftNow = MoveTowards(m_shiftNow, m_shift, kUnitsPerSecond * time.seconds());
    // Skips frames without a change, since each assignment would make the panel rebuild the plate's mesh.
    if (before == std::tuple(m_unfolded, m_alpha, m_shiftNow)) return;

    // The offset is in the plate's own units, but a local position is in the parent's, hence the
    // factor.
    transform().set_localPosition(Vector3{m_shiftNow.x, m_shiftNow.y, 0} * transform().localScale().x);
    badge->transform.set_localPosition({Lerp(0, kBadgeBeside, m_unfolded), 0, 0});
    if (nameLabel) nameLabel->set_alpha(m_unfolded);
    panel->set_alpha(m_alpha);
}

// --- layout of all plates

namespace {

// Gives a plate the largest form that doesn't overlap the earlier plates.
void Settle(NamePlate& plate, int depth, const Camera& camera, std::vector<Rect>& taken) {
    using enum NamePlate::Form;
    // A folded plate needs a little more room to unfold, so that it doesn't flicker.
    const float gap = plate.form() == Whole ? 12 : 36;
    // Projects the parent's position, not the plate's own. The plate's position already contains
    // its current offset, which would otherwise feed back into the next layout.
    const Vector2 home = plate.ScreenPositionOf(plate.object().parent()->transform.position(), camera);
    const Rect whole = plate.RectOf(Whole).Moved(home);
    if (IsFree(Grown(whole, gap), taken)) {
        // Stores the area without the gap, which matters only for this plate's own test. The first
        // plate finds the list empty, so it stays whole.
        taken.push_back(whole);
        return plate.Take(Whole, {}, depth);
    }
    const Rect badge = Grown(plate.RectOf(Badge), 4).Moved(home);
    const std::optional<Vector2> shift = FindRoom(badge, plate.shift(), taken);
    // A plate without room adds no area, so it doesn't push later plates aside.
    if (shift) taken.push_back(badge.Moved(*shift));
    plate.Take(shift ? Badge : Gone, shift.value_or(Vector2()), depth);
}

bool HidesHighBall(const NamePlate& plate, const MatchView& view, const Camera& camera) {
    constexpr float kOverHeads = 1.9f;  // metres
    return std::ranges::any_of(view.match()->mCurScene->balls, [&](const auto& ball) {
        const BallView* const seen = view.sceneView()->GetBallView(ball->m_id);
        const SceneObject* const object = seen ? seen->sceneObject() : nullptr;
        if (!object || !object->activeInHierarchy()) return false;
        const Vector3 place = object->transform.position();
        return place.y > kOverHeads && plate.Hides(place, camera);
    });
}

}  // namespace

void NamePlates::OnLateUpdate(const StageTime& time) {
    const MatchView* const view = MatchView::Current();
    const Camera* const camera = view ? view->CameraOfPlayers() : nullptr;
    if (!camera) return;

    std::vector<NamePlate*> order;
    for (const Ref<NamePlate>& plate : m_plates) {
        if (!plate || !plate->isOn() || !plate->player || !plate->panel) continue;
        // Must be set before the sorting, which uses it as a key, and before the layout, where
        // RectOf adds the pointer's height for it.
        plate->isMine = plate->player == view->mainRole();
        order.push_back(plate.get());
    }
    // Pairs compare the own plate first, then the ball. The stable sort keeps equal plates in the
    // order in which they were added, so they don't swap ranks from frame to frame.
    std::ranges::stable_sort(order, std::ranges::greater(), [](const NamePlate* plate) {
        return std::pair(plate->isMine, plate->player->m_bWithBall());
    });

    const Player* const star = view->m_cam->star();
    std::vector<Rect> taken;
    // Depths count down with the rank: of 6 plates, the first gets 5 and the last 0.
    int depth = static_cast<int>(order.size());
    for (NamePlate* plate : order) {
        --depth;
        // This runs before the plate takes its new form, so it tests the form chosen in the
        // previous layout.
        plate->isTransparent = HidesHighBall(*plate, *view, *camera);
        if ((star && plate->player != star) || view->GetPlayerView(plate->player->index)->isFadedOut()) {
            plate->Take(NamePlate::Form::Gone, {}, depth);
        } else {
            Settle(*plate, depth, *camera, taken);
        }
    }
}

}  // namespace hc
