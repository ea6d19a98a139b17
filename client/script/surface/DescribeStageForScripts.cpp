// The stage module itself registers the properties that XML templates can set. This file adds what only scripts need:
// finding and creating objects, events, and animations.
#include <algorithm>

#include "base/Clock.h"
#include "client/common/ClientStatus.h"
#include "client/common/Hierarchy.h"
#include "client/script/DescribeScript.h"
#include "stage/device/Device.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Describe.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/Preferences.h"
#include "stage/play/Tweens.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/CentreOnChild.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/Toggle.h"
#include "stage/widgets/WrapContent.h"

namespace hc {

namespace {

using Text = std::string_view;

// Extend adds to a class that the stage has registered, while Describe, used for World and others
// below, makes the registration here. A Transform's C++ position is called worldPosition for
// scripts because the plain name is taken: under a parent at x = 10 with no rotation or scaling, a
// child whose position is x = 2 has a worldPosition of x = 12.
void DescribeTree() {
    using Object = SceneObject;
    // siblingIndex is signed for scripts but a size_t in C++, so the setter clamps before it
    // casts: -1 becomes 0, where a bare cast would wrap to a huge index. An index that is too high
    // is handed to SetSiblingIndex as it is. Instantiate and AddComponent return references, so
    // their lambdas pass on the address. ComponentsBelow, BringForward and AdjustDepth are defined
    // outside SceneObject but are registered as its methods; alsoInactive is false when a script
    // leaves it out.
    ClassInfo::Extend<Object>()
        .HC_MEMBERS(Object, transform)
        .HC_GETTERS(Object, activeSelf, activeInHierarchy, parent, children, path)
        .Property("childCount", [](Object& object) { return static_cast<int32_t>(object.childCount()); })
        .Property(
            "siblingIndex", [](Object& object) { return static_cast<int32_t>(object.siblingIndex()); },
            [](Object& object, int32_t index) { object.SetSiblingIndex(static_cast<size_t>(std::max(index, 0))); })
        .HC_FUNCTIONS(Object, Create, SetActive, Find, FindDeep, IsBelow, Destroy, DestroyAfter, DestroyNow)
        .Function("SetParent", [](Object& object, Object* parent) { object.SetParent(parent); })
        .Function("Instantiate", [](Object& original, Object* parent) { return &Instantiate(original, parent); })
        .Function("AddComponent", [](Object& object, Text className) { return &object.AddComponent(className); })
        .Function("GetComponent", [](Object& object, Text className) { return object.GetComponent(className); })
        .Function<&GameUtils::ComponentsBelow>("GetComponentsBelow", {"className", "alsoInactive=false"})
        .Function<&BringForward>("BringForward")
        .Function<&AdjustDepth>("AdjustDepth");
    // The properties "position", "rotation" and "scale" are registered by the stage, and are relative to the parent.
    ClassInfo::Extend<Transform>()
        .Property<&Transform::object>("gameObject")
        .Property<&Transform::position, &Transform::set_position>("worldPosition")
        .Property<&Transform::eulerAngles, &Transform::set_eulerAngles>("worldRotation")
        .HC_GETTERS(Transform, right, up, forward)
        .HC_FUNCTIONS(Transform, ToWorld, ToLocal);
    ClassInfo::Extend<Component>()
        .Property<&Component::object>("gameObject")
        .HC_GETTERS(Component, transform, isOn, className)
        .HC_FUNCTIONS(Component, Destroy);
}

void DescribeWorld() {
    // clock and arrival ignore the StageTime that they are read from: they ask Clock and the
    // ClientStatus singleton at the moment of access. Two reads of clock within a frame can
    // therefore differ, so a script that needs one moment throughout should keep the value or use
    // now.
    ClassInfo::Describe<StageTime>("StageTime")
        .HC_MEMBERS(StageTime, delta, realDelta, now, realNow)
        .Property("clock", [](StageTime&) { return Clock::Seconds(); })
        .Property("arrival", [](StageTime&) { return ClientStatus::Instance().messageArrival; });
    ClassInfo::Describe<World>("World")
        .HC_MEMBERS(World, timeScale, screenSize, wantsToQuit, paused)
        .HC_GETTERS(World, time)
        .HC_FUNCTIONS(World, Find, FindByTag);
    ClassInfo::DescribeEnum<NetworkKind>("NetworkKind");
    ClassInfo::Describe<Device>("Device").HC_GETTERS(Device, language, platform, model, memory, battery, network);
    // Text after the equals sign is a parameter's default: with "fallback=0", a script that calls
    // GetInt with a key alone gets 0 if nothing is stored under that key. The setters have no
    // defaults here.
    ClassInfo::Describe<Preferences>("Preferences")
        .Function<&Preferences::GetInt>("GetInt", {"key", "fallback=0"})
        .Function<&Preferences::GetFloat>("GetFloat", {"key", "fallback=0"})
        .Function<&Preferences::GetText>("GetText", {"key", "fallback="})
        .HC_FUNCTIONS(Preferences, SetInt, SetFloat, SetText, Has, Delete, Save);
    ClassInfo::Describe<Texture>("Texture").HC_MEMBERS(Texture, name, width, height);
    ClassInfo::Describe<AudioClip>("AudioClip").HC_MEMBERS(AudioClip, name).HC_GETTERS(AudioClip, length);
    // volume is registered as a property that can be set, unlike isPlaying on the AudioSource
    // below, which has a getter only.
    ClassInfo::Extend<AudioListener>().HC_PROPERTIES(AudioListener, volume);
    ClassInfo::Extend<AudioSource>().HC_GETTERS(AudioSource, isPlaying);
}

void DescribeInput() {
    ClassInfo::DescribeEnum<Key>("Key");
    ClassInfo::DescribeEnum<TouchPhase>("TouchPhase");
    ClassInfo::Describe<Touch>("Touch").HC_MEMBERS(Touch, finger, phase, position, delta);
    ClassInfo::Describe<TouchInput>("TouchInput")
        .HC_GETTERS(TouchInput, touches, pointer)
        .HC_FUNCTIONS(TouchInput, IsHeld, WentDown, WentUp);
}

// Events are registered as data members, not as functions, so a script reaches a slot such as
// onClick by its name on the widget.
void DescribeWidgetEvents() {
    // Get takes a SceneObject, not an EventListener, so a script can start from the object and
    // needn't have a listener already. EventListener::Get returns a reference, whose address is
    // passed on.
    ClassInfo::Extend<EventListener>()
        .HC_MEMBERS(EventListener, onClick, onPress, onDragStart, onDrag, onDragEnd, onDragOver, onDrop, onSelect)
        .Function("Get", [](SceneObject& object) { return &EventListener::Get(object); });
    ClassInfo::Extend<Button>().HC_MEMBERS(Button, onClick);
    ClassInfo::Extend<Toggle>().HC_MEMBERS(Toggle, onChange);
    ClassInfo::Extend<ProgressBar>().HC_MEMBERS(ProgressBar, onChange);
    ClassInfo::Extend<Slider>().HC_MEMBERS(Slider, onDragFinished);
    ClassInfo::Extend<Input>().HC_MEMBERS(Input, onChange, onSubmit).HC_FUNCTIONS(Input, Select, SelectAll);
    ClassInfo::Extend<ChildLayout>().HC_MEMBERS(ChildLayout, onLayOut).HC_FUNCTIONS(ChildLayout, LayOut, LayOutLater);
    ClassInfo::Extend<ScrollView>()
        .HC_MEMBERS(ScrollView, onDragStarted, onDragFinished, onStoppedMoving)
        .HC_FUNCTIONS(ScrollView, ResetPosition, MoveRelative, MoveToPart, SpringTo, InvalidateBounds);
    ClassInfo::Extend<CentreOnChild>()
        .HC_MEMBERS(CentreOnChild, onCentre, onFinished)
        .HC_GETTERS(CentreOnChild, centred)
        .HC_FUNCTIONS(CentreOnChild, CentreOn, CentreOnNearest);
    ClassInfo::Extend<WrapContent>().HC_MEMBERS(WrapContent, onInitializeItem).HC_FUNCTIONS(WrapContent, LayOut);
}

// The fold over the comma operator makes one Extend call for each class, from left to right.
// &Kinds::Begin is resolved anew for each, so every class can have its own parameters for Begin;
// one without a Begin, or with several overloads, won't compile. The word template is needed
// because the type that Extend returns depends on Kinds.
template <class... Kinds>
void DescribeBegin() {
    (ClassInfo::Extend<Kinds>().template Function<&Kinds::Begin>("Begin"), ...);
}

void DescribeMotion() {
    ClassInfo::DescribeEnum<Ease>("Ease");
    ClassInfo::DescribeEnum<TweenStyle>("TweenStyle");
    // What the kinds of tween share is registered once on Tween. Begin isn't among it, so a new
    // kind must be added to the list below before scripts can start it.
    ClassInfo::Extend<Tween>().HC_MEMBERS(Tween, onFinished).HC_PROPERTIES(Tween, progress);
    DescribeBegin<TweenPosition, TweenScale, TweenRotation, TweenAlpha, TweenColour, TweenWidth>();
    // CrossFade takes 0.3 seconds when a script names only the clip. Stop goes through a lambda
    // that passes no arguments, so scripts get just that form of it.
    ClassInfo::Extend<ClipPlayer>()
        .HC_GETTERS(ClipPlayer, isPlaying)
        .HC_FUNCTIONS(ClipPlayer, HasClip, Play, PlayFromStart)
        .Function<&ClipPlayer::CrossFade>("CrossFade", {"name", "seconds=0.3"})
        .Function("Stop", [](ClipPlayer& player) { player.Stop(); });
}

}  // namespace

// The helpers can be reached from other source files only through this function, so a new one must
// be called here to have an effect.
void DescribeStageForScripts() {
    DescribeTree();
    DescribeWorld();
    DescribeInput();
    DescribeWidgetEvents();
    DescribeMotion();
}

}  // namespace hc
