/*
 * Builds the reflection entries for the components through chained calls on DescribeComponent.
 * DescribeWidgets() is the entry point and runs four helpers: frames, drawn widgets, touchable
 * components and list layouts. A static flag lets this happen once. A second template argument
 * names the base type, and each such base is described before the types that name it. Data members
 * are passed as pointers with a separate name string, while HC_PROPERTIES takes bare identifiers.
 */
#include "stage/widgets/DescribeWidgets.h"

#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/KeyFinger.h"
#include "stage/touch/KeyStick.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/CentreOnChild.h"
#include "stage/widgets/DragDropItem.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/TextureWidget.h"
#include "stage/widgets/Toggle.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/WrapContent.h"

namespace hc {

namespace {

void DescribeFrames() {
    DescribeComponent<UIRoot>("UIRoot").HC_PROPERTIES(UIRoot, designHeight);
    // The string given to Member() is independent of the C++ name. If a member is renamed, the
    // string can stay, and text that uses the old name still works.
    DescribeComponent<Panel>("Panel")
        .Member<&Panel::depth>("depth")
        .Member<&Panel::sortingOrder>("sortingOrder")
        .Member<&Panel::renderQueue>("renderQueue")
        .Member<&Panel::isSubstitute>("isSubstitute")
        .HC_PROPERTIES(Panel, alpha, isClipping, clipRegion, clipOffset)
        .Member<&Panel::clipSoftness>("clipSoftness");
    DescribeComponent<Anchor>("Anchor")
        .Member<&Anchor::left>("left")
        .Member<&Anchor::right>("right")
        .Member<&Anchor::bottom>("bottom")
        .Member<&Anchor::top>("top");
}

void DescribeSeen() {
    // The types below that name Widget as their base list only what they add. What they share,
    // such as depth, pivot and colour, is described here once.
    DescribeComponent<Widget>("Widget")
        .HC_PROPERTIES(Widget, width, height, aspectRatio, keepAspect, pivot, depth, colour, alpha, shade, drawRegion)
        .Function<&Widget::MakePixelPerfect>("MakePixelPerfect");
    DescribeComponent<Sprite, Widget>("Sprite").HC_PROPERTIES(Sprite, atlas, spriteName, type, flip, fillDirection,
                                                              fillAmount, isFillInverted);
    // `flip` is listed both here and for Sprite, because Widget's list doesn't have it.
    DescribeComponent<TextureWidget, Widget>("TextureWidget").HC_PROPERTIES(TextureWidget, texture, uvRect, flip);
    // The plain text colour isn't in this list, because `colour` is already described for Widget.
    // The colours here belong to the effect and the gradient.
    DescribeComponent<Label, Widget>("Label").HC_PROPERTIES(Label, text, hasMarks, font, fontSize, fontStyle, spacing,
                                                            mostLines, overflow, alignment, effect, effectColour,
                                                            effectDistance, hasGradient, gradientTop, gradientBottom);
}

void DescribeTouched() {
    DescribeComponent<UICamera>("UICamera")
        .Member<&UICamera::multiTouch>("multiTouch")
        .Member<&UICamera::dragDistance>("dragDistance");
    DescribeComponent<BoxCollider>("BoxCollider")
        .Member<&BoxCollider::centre>("centre")
        .Member<&BoxCollider::size>("size")
        .Member<&BoxCollider::followsWidget>("followsWidget");
    // Described without members, so only the name of the component is registered.
    DescribeComponent<EventListener>("EventListener");
    DescribeComponent<KeyFinger>("KeyFinger").Member<&KeyFinger::key>("key");
    DescribeComponent<KeyStick>("KeyStick").Member<&KeyStick::reach>("reach").Member<&KeyStick::sectors>("sectors");
    DescribeComponent<Button>("Button")
        .Member<&Button::target>("target")
        .Member<&Button::pressedShade>("pressedShade")
        .Member<&Button::disabledShade>("disabledShade")
        .Member<&Button::pressedSprite>("pressedSprite")
        .Member<&Button::disabledSprite>("disabledSprite")
        .Member<&Button::fadeSeconds>("fadeSeconds")
        .Member<&Button::clickCalls>("clickCalls");
    DescribeComponent<PressScale>("PressScale")
        .Member<&PressScale::pressedScale>("pressedScale")
        .Member<&PressScale::seconds>("seconds");
    DescribeComponent<ClickSound>("ClickSound").Member<&ClickSound::clip>("clip").Member<&ClickSound::volume>("volume");
    DescribeComponent<Toggle>("Toggle")
        .Member<&Toggle::mark>("mark")
        .Member<&Toggle::group>("group")
        .Member<&Toggle::canAllBeOff>("canAllBeOff")
        .HC_PROPERTIES(Toggle, value)
        .Member<&Toggle::changeCalls>("changeCalls");
    DescribeComponent<ProgressBar>("ProgressBar")
        .Member<&ProgressBar::fill>("fill")
        .Member<&ProgressBar::thumb>("thumb")
        .Member<&ProgressBar::direction>("direction")
        .Member<&ProgressBar::steps>("steps")
        .HC_PROPERTIES(ProgressBar, value)
        .Member<&ProgressBar::changeCalls>("changeCalls");
    // Slider adds no members to those of ProgressBar. It is still described, because it needs its
    // own name and ScrollBar names it as its base.
    DescribeComponent<Slider, ProgressBar>("Slider");
    DescribeComponent<ScrollBar, Slider>("ScrollBar").HC_PROPERTIES(ScrollBar, barSize);
    // `value` and `placeholder` are private in Input and reached through a getter and a set_
    // function, so they can't be passed as member pointers like the others.
    DescribeComponent<Input>("Input")
        .Member<&Input::label>("label")
        .Member<&Input::kind>("kind")
        .Member<&Input::characterLimit>("characterLimit")
        .Member<&Input::placeholderColour>("placeholderColour")
        .HC_PROPERTIES(Input, placeholder, value)
        .Member<&Input::changeCalls>("changeCalls")
        .Member<&Input::submitCalls>("submitCalls");
    // source() is left out: OnDragStart() sets it on a copy, so it is no setting.
    DescribeComponent<DragDropItem>("DragDropItem").Member<&DragDropItem::cloneOnDrag>("cloneOnDrag");
    // An unset `holder` is valid: dropped items then become children of the object that has the
    // DropSurface.
    DescribeComponent<DropSurface>("DropSurface").Member<&DropSurface::holder>("holder");
}

void DescribeLists() {
    // Serves mainly as the base of Grid and Table. Its own Place() is empty, so a bare ChildLayout
    // leaves its children where they are.
    DescribeComponent<ChildLayout>("ChildLayout")
        .Member<&ChildLayout::pivot>("pivot")
        .Member<&ChildLayout::hidesInactive>("hidesInactive");
    // `reservedCells` isn't in this list. It stays 0 unless code sets it, so a grid set up by
    // these names alone counts its actual children.
    DescribeComponent<Grid, ChildLayout>("Grid")
        .Member<&Grid::arrangement>("arrangement")
        .Member<&Grid::cellWidth>("cellWidth")
        .Member<&Grid::cellHeight>("cellHeight")
        .Member<&Grid::cellsPerLine>("cellsPerLine");
    DescribeComponent<Table, ChildLayout>("Table")
        .Member<&Table::columns>("columns")
        .Member<&Table::padding>("padding")
        .Member<&Table::growsUp>("growsUp");
    DescribeComponent<ScrollView>("ScrollView")
        .Member<&ScrollView::movement>("movement")
        .Member<&ScrollView::dragEffect>("dragEffect")
        .Member<&ScrollView::restrictsWithinPanel>("restrictsWithinPanel")
        .Member<&ScrollView::horizontalBar>("horizontalBar")
        .Member<&ScrollView::verticalBar>("verticalBar");
    DescribeComponent<DragToScroll>("DragToScroll").Member<&DragToScroll::scrollView>("scrollView");
    DescribeComponent<CentreOnChild>("CentreOnChild");
    DescribeComponent<WrapContent>("WrapContent")
        .Member<&WrapContent::itemSize>("itemSize")
        .Member<&WrapContent::firstRow>("firstRow")
        .Member<&WrapContent::lastRow>("lastRow");
}

}  // namespace

void DescribeWidgets() {
    static bool isDone = false;
    // exchange() returns the old value: the first call sees false and goes on, later ones see true
    // and return. The flag is set before the helpers run, so a call from within one of them would
    // return too, instead of describing the types twice.
    if (std::exchange(isDone, true)) return;
    // Each derived type here has its base in the same helper, so the bases don't force an order on
    // these four calls.
    DescribeFrames();
    DescribeSeen();
    DescribeTouched();
    DescribeLists();
}

}  // namespace hc
