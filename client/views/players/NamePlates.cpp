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

constexpr float kBadge = 36, kBadgeBeside = -42, kNameBegin = -20, kPointerTop = 62;
constexpr float kReach = 66;  // further from its player a badge would be somebody else's

Rect Grown(const Rect& rect, float by) {
    return {rect.left - by, rect.bottom - by, rect.right + by, rect.top + by};
}

bool IsFree(const Rect& place, const std::vector<Rect>& taken) {
    return std::ranges::none_of(taken, [&place](const Rect& other) { return other.Overlaps(place); });
}

// The nearest free place for a badge, if there is one within reach. Over the balls, which come first, there is none: they
// rise.
std::optional<Vector2> FindRoom(const Rect& badge, Vector2 now, const std::vector<Rect>& taken, size_t balls) {
    std::vector<Vector2> shifts = {{}};
    for (size_t i = 0; i < taken.size(); ++i) {
        shifts.push_back({taken[i].left - badge.right, 0});
        shifts.push_back({taken[i].right - badge.left, 0});
        if (i >= balls) shifts.push_back({0, taken[i].top - badge.bottom});
    }
    std::optional<Vector2> best;
    // It rather stays where it is than hops from side to side.
    const auto cost = [now](Vector2 shift) { return Length(shift) + Distance(shift, now) / 2; };
    for (const Vector2 shift : shifts) {
        const bool isFree = IsFree(Grown(badge.Moved(shift), -0.1f), taken);
        if (isFree && Length(shift) <= kReach && (!best || cost(shift) < cost(*best))) best = shift;
    }
    return best;
}

}  // namespace

// --- one plate

float NamePlate::UnitOnScreen(const Camera& camera) const {
    constexpr float kSpan = 100;
    const Vector3 begin = camera.WorldToScreen(transform().ToWorld({}));
    const Vector3 end = camera.WorldToScreen(transform().ToWorld({kSpan, 0, 0}));
    return std::max(std::abs(end.x - begin.x) / kSpan, 0.01f);
}

Vector2 NamePlate::PlaceOnScreen(const Camera& camera) const {
    const Vector3 home = camera.WorldToScreen(object().parent()->transform.position());
    return Vector2{home.x, home.y} / UnitOnScreen(camera);
}

Rect NamePlate::RectOf(Form form) const {
    const float top = isMine ? kPointerTop : kBadge / 2;
    if (form == Form::Badge) return {-kBadge / 2, -kBadge / 2, kBadge / 2, top};
    const Label* const name = object().Find("Name")->GetComponent<Label>();
    const float length = std::min(name->PlaceOf(name->text().size()).x, static_cast<float>(name->width()));
    return {kBadgeBeside - kBadge / 2, -kBadge / 2, kNameBegin + length, top};
}

void NamePlate::Take(Form form, Vector2 shift, int depth) {
    m_form = form;
    if (form != Form::Gone) m_shift = shift;
    object().GetComponent<Panel>()->depth = depth;
}

void NamePlate::Fade::Follow(bool hasRoom, float seconds) {
    constexpr float kToGiveWay = 0.05f, kToWait = 0.3f, kToComeBack = 0.2f;
    wait = hasRoom ? std::max(wait - seconds, 0.0f) : kToWait;
    now = wait > 0 ? MoveTowards(now, 0, seconds / kToGiveWay) : MoveTowards(now, 1, seconds / kToComeBack);
}

void NamePlate::OnUpdate(const StageTime& time) {
    constexpr float kUnitsPerSecond = 2000;
    const auto before = std::tuple(m_name.now, m_badge.now, m_shiftNow);
    m_name.Follow(m_form == Form::Whole, time.seconds());
    m_badge.Follow(m_form != Form::Gone, time.seconds());
    m_shiftNow = MoveTowards(m_shiftNow, m_shift, kUnitsPerSecond * time.seconds());
    // Any touch would make its panel build the plate anew.
    if (before == std::tuple(m_name.now, m_badge.now, m_shiftNow)) return;

    transform().set_localPosition(Vector3{m_shiftNow.x, m_shiftNow.y, 0} * transform().localScale().x);
    object().Find("Position")->transform.set_localPosition({Lerp(0, kBadgeBeside, m_name.now), 0, 0});
    object().Find("Name")->GetComponent<Label>()->set_alpha(m_name.now);
    object().GetComponent<Panel>()->set_alpha(m_badge.now);
}

// --- all of them

namespace {

// As large as there is room for, beside those that came before.
void Settle(NamePlate& plate, int depth, const Camera& camera, std::vector<Rect>& taken, size_t balls) {
    using enum NamePlate::Form;
    // One that has folded up waits for a little more room, so that it doesn't flicker.
    const float gap = plate.form() == Whole ? 12 : 36;
    const Vector2 home = plate.PlaceOnScreen(camera);
    const Rect whole = plate.RectOf(Whole).Moved(home);
    if (IsFree(Grown(whole, gap), taken)) {
        taken.push_back(whole);
        return plate.Take(Whole, {}, depth);
    }
    const Rect badge = Grown(plate.RectOf(Badge), 4).Moved(home);
    const std::optional<Vector2> shift = FindRoom(badge, plate.shift(), taken, balls);
    if (shift) taken.push_back(badge.Moved(*shift));
    plate.Take(shift ? Badge : Gone, shift.value_or(Vector2()), depth);
}

// Each with the hand that may be on it.
std::vector<Rect> FindHighBalls(const MatchView& view, const Camera& camera, float unit) {
    constexpr float kOverHeads = 1.9f, kWithHand = 0.2f;  // metres
    std::vector<Rect> places;
    for (const auto& ball : view.match()->mCurScene->balls) {
        const BallView* const seen = view.sceneView()->GetBallView(ball->m_id);
        const SceneObject* const object = seen ? seen->sceneObject() : nullptr;
        if (!object || !object->activeInHierarchy() || object->transform.position().y < kOverHeads) continue;
        const Vector3 middle = object->transform.position(), edge = middle + camera.transform().right() * kWithHand;
        const Vector3 from = camera.WorldToScreen(middle), to = camera.WorldToScreen(edge);
        if (from.z <= 0) continue;
        const float size = 2 * (to.x - from.x) / unit;
        places.push_back(Rect::Around(Vector2{from.x, from.y} / unit, {size, size}));
    }
    return places;
}

}  // namespace

void NamePlates::OnLateUpdate(const StageTime& time) {
    const MatchView* const view = MatchView::Current();
    const Camera* const camera = view && view->m_cam ? view->m_cam->camera() : nullptr;
    if (!camera) return;

    std::vector<NamePlate*> order;
    for (const Ref<NamePlate>& plate : m_plates) {
        if (!plate || !plate->isOn() || !plate->player) continue;
        plate->isMine = plate->player == view->mainRole();
        order.push_back(plate.get());
    }
    std::ranges::stable_sort(order, std::ranges::greater(), [](const NamePlate* plate) {
        return std::pair(plate->isMine, plate->player->m_bWithBall());
    });
    if (order.empty()) return;

    const Player* const star = view->m_cam->star();
    std::vector<Rect> taken = FindHighBalls(*view, *camera, order.front()->UnitOnScreen(*camera));
    const size_t balls = taken.size();
    int depth = static_cast<int>(order.size());
    for (NamePlate* plate : order) {
        --depth;
        if ((star && plate->player != star) || view->GetPlayerView(plate->player->index)->isAside()) {
            plate->Take(NamePlate::Form::Gone, {}, depth);
        } else {
            Settle(*plate, depth, *camera, taken, balls);
        }
    }
}

}  // namespace hc
