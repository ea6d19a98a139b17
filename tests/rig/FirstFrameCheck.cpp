#include "tests/rig/FirstFrameCheck.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>
#include <utility>

#include "base/Format.h"
#include "client/hud/input/UController.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// The largest difference in metres that counts as the same place. It is a hundredth of the screen's height, because the
// widgets' camera sees two metres from top to bottom. Smaller differences are normal: widgets that follow a player lag
// behind by the camera's last movement.
constexpr float kSamePlace = 0.02f;
constexpr float kSamePaint = 0.02f;  // the largest difference that counts as the same colour; channels are from 0 to 1

bool AreAlike(const std::vector<float>& a, const std::vector<float>& b, float difference) {
    return std::ranges::equal(a, b, [=](float x, float y) { return std::abs(x - y) <= difference; });
}

void Add(std::vector<float>& numbers, const Matrix4& place) {
    for (int column = 0; column < 4; ++column) {
        const Vector3 axis = place.Column(column);
        numbers.insert(numbers.end(), {axis.x, axis.y, axis.z});
    }
}

constexpr std::string_view kBasePanel = "/BasePanel/";

// Returns the path of the screen that contains an object, such as "UIRoot/BasePanel/UIShop". If the object is on no
// screen, returns the topmost object above it.
std::string ScreenOf(const std::string& path) {
    const size_t panel = path.find(kBasePanel);
    return path.substr(0, path.find('/', panel == path.npos ? 0 : panel + kBasePanel.size()));
}

template <class Sights>
std::set<std::string> ScreensOf(const Sights& sights) {
    std::set<std::string> screens;
    for (const auto& [thing, sight] : sights) screens.insert(ScreenOf(sight.path));
    return screens;
}

bool IsCovered() {
    const auto isShown = [](const char* screen) { return World::Instance().Find(screen) != nullptr; };
    return std::ranges::any_of(
        std::array{"CheckVersion", "UILoading(Clone)", "UISwitchLoading(Clone)", "UIChallengeLoading_1(Clone)"},
        isShown);
}

// Returns whether an object is a button of the match. These buttons may change one frame late, because they are updated
// before the frame's turns are played.
bool IsMatchButton(const SceneObject& object) {
    const UController* const controller = object.GetComponentAbove<UController>();
    return controller && object.GetComponentAbove<Button>();
}

// Converts a pointer to a number, so that another texture or mesh counts as a change of appearance.
float NumberOf(const void* thing) {
    return static_cast<float>(reinterpret_cast<uintptr_t>(thing) / 16 % 100003);
}

}  // namespace

bool FirstFrameCheck::Order::operator()(const Ref<SceneObject>& a, const Ref<SceneObject>& b) const {
    return std::pair(a.id().slot, a.id().generation) < std::pair(b.id().slot, b.id().generation);
}

std::vector<std::string> FirstFrameCheck::Look() {
    Sights first = See();
    const auto isNew = [this](const auto& entry) { return !m_known.contains(entry.first); };
    if (IsCovered() || std::ranges::none_of(first, isNew)) {
        Remember(std::move(first));
        return {};
    }
    TouchInput::Instance().BeginFrame();
    World::Instance().Frame(0);
    Sights second = See();

    const std::set<std::string> known = ScreensOf(m_known), seen = ScreensOf(first), left = ScreensOf(second);
    std::vector<std::string> faults;
    for (const auto& [thing, sight] : first) {
        if (m_known.contains(thing)) continue;
        const auto again = second.find(thing);
        if (again == second.end()) {
            // It isn't a fault if a mesh has only moved out of the camera's view, or if the whole screen has closed.
            const bool isThere = thing && thing->activeInHierarchy() && !thing->GetComponent<Widget>();
            if (isThere || !left.contains(ScreenOf(sight.path))) continue;
            faults.push_back(Format("{0} was drawn for one frame only", sight.path));
        } else if (!AreAlike(sight.places, again->second.places, kSamePlace)) {
            faults.push_back(Format("{0} was in another place in its first frame", sight.path));
        } else if (!AreAlike(sight.paint, again->second.paint, kSamePaint)) {
            faults.push_back(Format("{0} looked different in its first frame", sight.path));
        }
    }
    for (const auto& [thing, sight] : second) {
        const std::string screen = ScreenOf(sight.path);
        // Only a screen must be complete in its first frame. On the court, players may appear at any time.
        const bool isOnScreen = screen.find(kBasePanel) != screen.npos;
        if (isOnScreen && !first.contains(thing) && seen.contains(screen) && !known.contains(screen))
            faults.push_back(Format("{0} appeared a frame later than its screen", sight.path));
    }
    Remember(std::move(second));
    return faults;
}

// Makes the objects in `sights` the known ones. Objects that were known before and are still active stay known, even if
// they weren't drawn this time. Otherwise they would count as new when they come back into view.
void FirstFrameCheck::Remember(Sights sights) {
    for (auto& [thing, sight] : m_known) {
        if (thing && thing->activeInHierarchy()) sights.emplace(thing, std::move(sight));
    }
    m_known = std::move(sights);
}

FirstFrameCheck::Sights FirstFrameCheck::See() {
    Sights sights;
    SeeWidgets(sights);
    SeeMeshes(sights);
    return sights;
}

void FirstFrameCheck::SeeWidgets(Sights& sights) {
    const std::vector<CameraView>& cameras = World::Instance().drawList().cameras();
    for (const Widget* widget : World::Instance().FindComponents<Widget>()) {
        if (widget->quads.empty() || !widget->isVisible() || IsMatchButton(widget->object())) continue;
        const uint32_t layer = widget->panel()->object().layer.mask();
        if (std::ranges::none_of(cameras, [=](const CameraView& camera) { return camera.layers & layer; })) continue;
        Sight& sight = sights[widget->object()];
        sight.path = widget->object().path();
        const Matrix4& place = widget->transform().localToWorld();
        for (const WidgetQuad& quad : widget->quads) {
            sight.paint.push_back(NumberOf(quad.texture));
            for (const WidgetQuad::Corner& corner : quad.corners) {
                const Vector3 point = place.Point({corner.position.x, corner.position.y, 0});
                sight.places.insert(sight.places.end(), {point.x, point.y});
                const Colour colour(corner.colour);
                sight.paint.insert(sight.paint.end(), {corner.uv.x, corner.uv.y, colour.r, colour.g, colour.b});
            }
        }
        sight.paint.push_back(widget->finalAlpha());
    }
}

void FirstFrameCheck::SeeMeshes(Sights& sights) {
    const DrawList& list = World::Instance().drawList();
    for (const CameraView& camera : list.cameras()) {
        for (const uint32_t place : camera.calls) {
            const DrawCall& call = list.calls()[place];
            // Skips widgets, because SeeWidgets() looks at them. Also skips shadows, which only follow their objects,
            // and billboards, which are particles that come and go.
            if (call.isWidget || call.shadow >= 0 || call.isBillboard) continue;
            Sight& sight = sights[*call.object];
            sight.path = call.object->path();
            Add(sight.places, call.toWorld);
            for (uint32_t bone = 0; bone < call.boneCount; ++bone)
                Add(sight.places, list.bones()[call.firstBone + bone]);
            sight.paint.insert(sight.paint.end(), {NumberOf(call.mesh), NumberOf(call.pages[0])});
        }
    }
}

}  // namespace hc
