#include "stage/touch/UICamera.h"

#include <algorithm>

#include "base/Debug.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/SimulatedTouch.h"
#include "stage/touch/TouchTarget.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// Calls one component. Logs an exception, so that the other components are still called.
template <class... Params, class... Args>
void TellOne(Component& component, void (TouchTarget::*event)(Params...), Args&&... args) {
    auto* const target = dynamic_cast<TouchTarget*>(&component);
    if (!target) return;
    try {
        (target->*event)(args...);
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("{0}, touched: {1}", component, exception.what());
    }
}

template <class... Params, class... Args>
void Tell(const Ref<SceneObject>& object, void (TouchTarget::*event)(Params...), Args&&... args) {
    if (!object) return;
    for (Component* component : object->GetComponents<Component>()) {
        if (component->isOn()) TellOne(*component, event, args...);
    }
}

// Calls OnClick on all components that are on now, even if the first of them closes the screen.
void TellClick(const SceneObject& object) {
    std::vector<Ref<Component>> hearing;
    for (Component* component : object.GetComponents<Component>()) {
        if (component->isOn()) hearing.emplace_back(component);
    }
    for (const Ref<Component>& component : hearing) {
        if (component) TellOne(*component, &TouchTarget::OnClick);
    }
}

// An object that fills a 16:9 screen leaves a margin on others, such as a tablet's. This counts as filled, too.
bool FillsScreen(const SceneObject& object) {
    const auto* const collider = object.GetComponent<BoxCollider>();
    const auto* const root = object.GetComponentAbove<UIRoot>();
    if (!collider || !root) return false;
    const Vector2 area = collider->rect().size(), screen = root->rect().size() * 0.75f;
    return area.x > screen.x && area.y > screen.y;
}

bool CanBeDragged(const SceneObject& object) {
    return std::ranges::any_of(object.GetComponents<Component>(), [](const Component* component) {
        const auto* const target = dynamic_cast<const TouchTarget*>(component);
        return target && component->isOn() && target->usesDrags();
    });
}

// Returns the widget whose depth counts for a touched object: the object's own widget, or else the one with the
// greatest depth among its descendants.
const Widget* WidgetOf(const SceneObject& object) {
    if (const Widget* const own = object.GetComponent<Widget>()) return own;
    const Widget* highest = nullptr;
    for (const Widget* widget : object.GetComponentsBelow<Widget>()) {
        if (!highest || widget->depth() > highest->depth()) highest = widget;
    }
    return highest;
}

// Converts a length in pixels of a screen 1080 pixels high to pixels of the current screen.
float PixelsOf(float length) {
    return length * World::Instance().screenSize.y / 1080;
}

// Returns the screen or popup that contains an object: a child of the outermost panel, which all screens share. It may
// have no panel of its own. The panels within it belong to its parts, such as the rows of a list. Returns nullptr if
// the object isn't in at least two panels.
const SceneObject* WindowOf(const SceneObject& object) {
    const SceneObject* window = nullptr;
    const SceneObject* child = nullptr;
    bool isInPanel = false;
    for (const SceneObject* at = &object; at; child = std::exchange(at, at->parent())) {
        if (at->GetComponent<Panel>() && std::exchange(isInPanel, true)) window = child;
    }
    return window;
}

constexpr double kSecondsToRead = 0.65;       // seconds in which a player can read a new button
constexpr double kLongestDoubleClick = 0.25;  // seconds; a slower second tap is a click of its own

bool IsSamePlace(Vector2 a, Vector2 b) {
    constexpr float kTrembling = 48;
    return Length(a - b) < PixelsOf(kTrembling);
}

}  // namespace

UICamera::Look UICamera::LookOf(const SceneObject& object) {
    constexpr std::string_view kInNumbers = "0123456789.,: ";
    Look look = {object.name, {}, {}};
    for (const Label* label : object.GetComponentsBelow<Label>(Inactive::Include)) {
        for (const char letter : label->text()) {
            (kInNumbers.find(letter) == kInNumbers.npos ? look.words : look.numbers) += letter;
        }
    }
    return look;
}

// --- hit tests

std::optional<UICamera::Hit> UICamera::Pick(Vector2 screenPosition) const {
    const Camera* const camera = object().GetComponent<Camera>();
    if (!camera) return std::nullopt;
    const Vector3 from = camera->ScreenToWorld({screenPosition.x, screenPosition.y, camera->nearZ});
    const Vector3 direction = camera->ScreenToWorld({screenPosition.x, screenPosition.y, camera->nearZ + 1}) - from;

    std::optional<Hit> best;
    for (BoxCollider* collider : BoxCollider::All()) {
        const SceneObject& touched = collider->object();
        // An object in a panel is drawn on the panel's layer.
        const Panel* const panel = touched.GetComponentAbove<Panel>();
        if (!camera->layers.Contains(panel ? panel->object().layer : touched.layer)) continue;
        const std::optional<float> distance = collider->Hit(from, direction);
        if (!distance) continue;
        Hit hit = {collider, {}, from + direction * *distance};
        hit.order.nearness = -*distance;  // orders objects outside panels
        if (panel) {
            const Vector3 inPanel = panel->transform().ToLocal(hit.point);
            const std::optional<Rect> clip = panel->finalClip();
            if (clip && !clip->Contains({inPanel.x, inPanel.y})) continue;
            const Widget* const widget = WidgetOf(touched);
            if (widget && widget->finalAlpha() < 0.001f) continue;
            hit.order = panel->OrderOf(widget);
        }
        if (!best || hit.order > best->order) best = hit;
    }
    return best;
}

SceneObject* UICamera::ObjectAt(Vector2 screenPosition) const {
    const std::optional<Hit> hit = Pick(screenPosition);
    return hit ? &hit->collider->object() : nullptr;
}

Vector3 UICamera::PointOnPlane(Vector2 screenPosition, const Vector3& point) const {
    const Camera* const camera = object().GetComponent<Camera>();
    if (!camera) throw MissingError("A UICamera needs a camera on the same object.");
    return camera->ScreenToWorld({screenPosition.x, screenPosition.y, camera->WorldToScreen(point).z});
}

// --- dispatching

void UICamera::Dispatch() {
    const uint64_t frame = World::Instance().time().frame;
    if (!isOn() || std::exchange(m_dispatchedFrame, frame) == frame) return;
    s_current = this;
    SimulatedTouch::MoveAll(*this);
    ReleaseLost();
    for (const Touch& touch : TouchInput::Instance().touches()) Follow(touch);
    TellKeys();
}

bool UICamera::IsHolding(const SceneObject& object) const {
    return std::ranges::any_of(m_touches, [&](const UITouch& touch) { return touch.pressed.get() == &object; });
}

bool UICamera::IsTapping(const SceneObject& object) const {
    return std::ranges::any_of(m_touches, [&](const UITouch& touch) {
        return touch.pressed.get() == &object && touch.current.get() == &object && !touch.isDragging;
    });
}

bool UICamera::IsDraggingCopyOf(const SceneObject& object) const {
    return std::ranges::any_of(m_touches, [&](const UITouch& touch) {
        return touch.pressed.get() == &object && touch.dragged && touch.dragged != touch.pressed;
    });
}

void UICamera::CancelTap(int finger) {
    for (UITouch& touch : m_touches) {
        if (touch.finger == finger) touch.isDragging = true;
    }
}

// Cancels all touches.
void UICamera::OnDisabled() {
    for (const UITouch& touch : std::exchange(m_touches, {})) {
        m_touch = touch;
        Release(true);
    }
}

// Cancels touches that TouchInput no longer reports. They ended in an earlier frame, but only after its dispatch. This
// happens to a simulated finger (SimulatedTouch.h) when the button that it presses is switched off.
void UICamera::ReleaseLost() {
    const auto isLost = [](const UITouch& known) {
        return std::ranges::none_of(TouchInput::Instance().touches(), [&](const Touch& touch) {
            return touch.finger == known.finger && touch.phase != TouchPhase::Began;
        });
    };
    for (auto lost = m_touches.end(); (lost = std::ranges::find_if(m_touches, isLost)) != m_touches.end();) {
        m_touch = *lost;
        m_touches.erase(lost);
        Release(true);
    }
}

void UICamera::Follow(const Touch& touch) {
    const auto isSame = [&touch](const UITouch& known) { return known.finger == touch.finger; };
    auto known = std::find_if(m_touches.begin(), m_touches.end(), isSame);
    const bool isNew = touch.phase == TouchPhase::Began;
    if (isNew && known == m_touches.end() && (multiTouch || m_touches.empty())) {
        m_touches.emplace_back().finger = touch.finger;
        known = m_touches.end() - 1;
    }
    if (known == m_touches.end()) return;

    m_touch = *known;
    // In a slow frame, the finger may have moved since it touched down. It presses the object on which it touched down.
    if (isNew) {
        PlaceAt(touch.position - touch.delta);
        Press();
    }
    m_touch.delta = touch.delta;
    m_touch.way += touch.delta;
    PlaceAt(touch.position);
    Drag();
    const bool isOver = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    if (isOver) Release(touch.phase == TouchPhase::Cancelled);

    // An event handler may have changed the list, by switching this camera off.
    known = std::find_if(m_touches.begin(), m_touches.end(), isSame);
    if (known == m_touches.end()) return;
    if (isOver) {
        m_touches.erase(known);
    } else {
        *known = m_touch;
    }
}

void UICamera::PlaceAt(Vector2 position) {
    m_touch.position = position;
    m_touch.last = m_touch.current;
    m_touch.current = ObjectAt(position);
    m_lastHit = m_touch.current;
}

void UICamera::Press() {
    m_touch.pressed = m_touch.current;
    m_touch.beganAt = World::Instance().time().realNow;
    m_touch.isBlind = IsUnseen(m_touch.position);
    if (!m_touch.isBlind) Select(m_touch.pressed.get());
    Tell(m_touch.pressed, &TouchTarget::OnPress, true);
}

bool UICamera::IsStillTap() const {
    constexpr float kButtonDragDistance = 22;
    const float way = Length(m_touch.way);
    if (way < PixelsOf(dragDistance)) return true;
    const SceneObject& pressed = *m_touch.pressed;
    if (!pressed.GetComponent<Button>() || FillsScreen(pressed)) return false;
    return way < PixelsOf(kButtonDragDistance) || !CanBeDragged(pressed);
}

void UICamera::Drag() {
    if (m_touch.delta == Vector2() || !m_touch.pressed) return;
    if (!m_touch.isDragging) {
        if (IsStillTap()) return;
        m_touch.isDragging = true;
        m_touch.dragged = m_touch.pressed;
        Tell(m_touch.pressed, &TouchTarget::OnDragStart);
    }
    if (!m_touch.dragged) return;
    const UIRoot* const root = m_touch.dragged->GetComponentAbove<UIRoot>();
    Tell(m_touch.dragged, &TouchTarget::OnDrag, m_touch.delta / (root ? root->pixelsPerUnit() : 1));
    if (m_touch.current != m_touch.last && m_touch.current && m_touch.dragged) {
        Tell(m_touch.current, &TouchTarget::OnDragOver, *m_touch.dragged);
    }
}

void UICamera::Release(bool isCancelled) {
    const UITouch ended = m_touch;
    // A tap may move a little, since thumbs tremble. A flick through a list moves further.
    const bool isTap = !isCancelled && IsSamePlace({}, ended.way);
    if (isTap && m_lastClick && IsSamePlace(m_lastClick->position, ended.position)) {
        m_lastClick->tappedAt = std::max(m_lastClick->tappedAt, ended.beganAt);
    }
    Tell(ended.pressed, &TouchTarget::OnPress, false);
    if (ended.isDragging) {
        if (!isCancelled && ended.current && ended.dragged && ended.current != ended.dragged) {
            Tell(ended.current, &TouchTarget::OnDrop, *ended.dragged);
        }
        Tell(ended.dragged, &TouchTarget::OnDragEnd);
    } else if (!isCancelled && !ended.isBlind && ended.pressed == ended.current) {
        Click(ended);
    }
}

void UICamera::Click(const UITouch& touch) {
    const Ref<SceneObject> object = touch.pressed;
    if (!object || !object->GetComponent<TouchTarget>()) return;
    Look look = LookOf(*object);
    const Ref<const SceneObject> window = WindowOf(*object);
    TellClick(*object);
    // Reads the name and the words again, because the click may have changed them: "Start" may have become "Stop". The
    // player expects that change, so his next tap on the button must count at once.
    if (object) look = LookOf(*object);
    const bool isCovered = ObjectAt(touch.position) != object.get();
    m_lastClick = {touch.position, object, window, std::move(look), isCovered, touch.beganAt, touch.beganAt};
}

bool UICamera::IsUnseen(Vector2 screenPosition) const {
    if (!m_lastClick || !IsSamePlace(m_lastClick->position, screenPosition)) return false;
    // The player may have tapped at any time since the last frame. In a slow frame, that is long before now.
    const StageTime& time = World::Instance().time();
    const double now = time.realNow - time.realDelta;
    const SceneObject* const object = ObjectAt(screenPosition);
    const bool isOther = object != m_lastClick->object.get();
    if (object && object->GetComponent<Button>()) {
        const auto& [name, words, numbers] = LookOf(*object);
        const Look& last = m_lastClick->look;
        const bool saysTheSame = words == last.words && numbers == last.numbers && !(words + numbers).empty() &&
                                 WindowOf(*object) == m_lastClick->window.get();
        const bool isOtherNumber = isOther && words.empty() && numbers != last.numbers;
        const bool looksNew = !saysTheSame && (name != last.name || words != last.words || isOtherNumber);
        if (looksNew) return now < m_lastClick->tappedAt + kSecondsToRead;
    }
    return (isOther || m_lastClick->wasCovered) && now < m_lastClick->clickedAt + kLongestDoubleClick;
}

void UICamera::Select(SceneObject* object) {
    if (m_selected.get() == object) return;
    const Ref<SceneObject> before = std::exchange(m_selected, object);
    Tell(before, &TouchTarget::OnSelect, false);
    Tell(m_selected, &TouchTarget::OnSelect, true);
}

// Returns whether something else, such as a popup, lies above the object. A covered object can't be touched, and
// receives no keys either.
bool UICamera::IsCovered(const SceneObject& target) const {
    const Camera* const camera = object().GetComponent<Camera>();
    if (!camera) return false;
    const Vector3 middle = camera->WorldToScreen(target.transform.position());
    const std::optional<Hit> hit = Pick({middle.x, middle.y});
    return hit && !hit->collider->object().IsBelow(target);
}

void UICamera::TellKeys() {
    const std::vector<TouchInput::Stroke> strokes = TouchInput::Instance().strokes();
    if (strokes.empty() || !m_selected || IsCovered(*m_selected)) return;
    for (const auto& [key, text] : strokes) {
        if (key == Key::None) {
            Tell(m_selected, &TouchTarget::OnText, text);
        } else {
            Tell(m_selected, &TouchTarget::OnKey, key);
        }
    }
}

}  // namespace hc
