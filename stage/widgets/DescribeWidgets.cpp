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
    DescribeComponent<UIRoot>("UIRoot").Property<&UIRoot::designHeight, &UIRoot::set_designHeight>("designHeight");
    DescribeComponent<Panel>("Panel")
        .Member<&Panel::depth>("depth")
        .Member<&Panel::sortingOrder>("sortingOrder")
        .Member<&Panel::renderQueue>("renderQueue")
        .Property<&Panel::alpha, &Panel::set_alpha>("alpha")
        .Property<&Panel::isClipping, &Panel::set_isClipping>("isClipping")
        .Property<&Panel::clipRegion, &Panel::set_clipRegion>("clipRegion")
        .Property<&Panel::clipOffset, &Panel::set_clipOffset>("clipOffset")
        .Member<&Panel::clipSoftness>("clipSoftness");
    DescribeComponent<Anchor>("Anchor")
        .Member<&Anchor::left>("left")
        .Member<&Anchor::right>("right")
        .Member<&Anchor::bottom>("bottom")
        .Member<&Anchor::top>("top");
}

void DescribeSeen() {
    DescribeComponent<Widget>("Widget")
        .Property<&Widget::width, &Widget::set_width>("width")
        .Property<&Widget::height, &Widget::set_height>("height")
        .Property<&Widget::aspectRatio, &Widget::set_aspectRatio>("aspectRatio")
        .Property<&Widget::keepAspect, &Widget::set_keepAspect>("keepAspect")
        .Property<&Widget::pivot, &Widget::set_pivot>("pivot")
        .Property<&Widget::depth, &Widget::set_depth>("depth")
        .Property<&Widget::colour, &Widget::set_colour>("colour")
        .Property<&Widget::alpha, &Widget::set_alpha>("alpha")
        .Property<&Widget::shade, &Widget::set_shade>("shade")
        .Property<&Widget::drawRegion, &Widget::set_drawRegion>("drawRegion")
        .Function<&Widget::MakePixelPerfect>("MakePixelPerfect");
    DescribeComponent<Sprite, Widget>("Sprite")
        .Property<&Sprite::atlas, &Sprite::set_atlas>("atlas")
        .Property<&Sprite::spriteName, &Sprite::set_spriteName>("spriteName")
        .Property<&Sprite::type, &Sprite::set_type>("type")
        .Property<&Sprite::flip, &Sprite::set_flip>("flip")
        .Property<&Sprite::fillDirection, &Sprite::set_fillDirection>("fillDirection")
        .Property<&Sprite::fillAmount, &Sprite::set_fillAmount>("fillAmount")
        .Property<&Sprite::isFillInverted, &Sprite::set_isFillInverted>("isFillInverted");
    DescribeComponent<TextureWidget, Widget>("TextureWidget")
        .Property<&TextureWidget::texture, &TextureWidget::set_texture>("texture")
        .Property<&TextureWidget::uvRect, &TextureWidget::set_uvRect>("uvRect")
        .Property<&TextureWidget::flip, &TextureWidget::set_flip>("flip");
    DescribeComponent<Label, Widget>("Label")
        .Property<&Label::text, &Label::set_text>("text")
        .Property<&Label::hasMarks, &Label::set_hasMarks>("hasMarks")
        .Property<&Label::font, &Label::set_font>("font")
        .Property<&Label::fontSize, &Label::set_fontSize>("fontSize")
        .Property<&Label::fontStyle, &Label::set_fontStyle>("fontStyle")
        .Property<&Label::spacing, &Label::set_spacing>("spacing")
        .Property<&Label::mostLines, &Label::set_mostLines>("mostLines")
        .Property<&Label::overflow, &Label::set_overflow>("overflow")
        .Property<&Label::alignment, &Label::set_alignment>("alignment")
        .Property<&Label::effect, &Label::set_effect>("effect")
        .Property<&Label::effectColour, &Label::set_effectColour>("effectColour")
        .Property<&Label::effectDistance, &Label::set_effectDistance>("effectDistance")
        .Property<&Label::hasGradient, &Label::set_hasGradient>("hasGradient")
        .Property<&Label::gradientTop, &Label::set_gradientTop>("gradientTop")
        .Property<&Label::gradientBottom, &Label::set_gradientBottom>("gradientBottom");
}

void DescribeTouched() {
    DescribeComponent<UICamera>("UICamera")
        .Member<&UICamera::multiTouch>("multiTouch")
        .Member<&UICamera::dragDistance>("dragDistance");
    DescribeComponent<BoxCollider>("BoxCollider")
        .Member<&BoxCollider::centre>("centre")
        .Member<&BoxCollider::size>("size")
        .Member<&BoxCollider::followsWidget>("followsWidget");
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
        .Property<&Toggle::value, &Toggle::set_value>("value")
        .Member<&Toggle::changeCalls>("changeCalls");
    DescribeComponent<ProgressBar>("ProgressBar")
        .Member<&ProgressBar::fill>("fill")
        .Member<&ProgressBar::thumb>("thumb")
        .Member<&ProgressBar::direction>("direction")
        .Member<&ProgressBar::steps>("steps")
        .Property<&ProgressBar::value, &ProgressBar::set_value>("value")
        .Member<&ProgressBar::changeCalls>("changeCalls");
    DescribeComponent<Slider, ProgressBar>("Slider");
    DescribeComponent<ScrollBar, Slider>("ScrollBar").Property<&ScrollBar::barSize, &ScrollBar::set_barSize>("barSize");
    DescribeComponent<Input>("Input")
        .Member<&Input::label>("label")
        .Member<&Input::kind>("kind")
        .Member<&Input::characterLimit>("characterLimit")
        .Member<&Input::placeholderColour>("placeholderColour")
        .Property<&Input::placeholder, &Input::set_placeholder>("placeholder")
        .Property<&Input::value, &Input::set_value>("value")
        .Member<&Input::changeCalls>("changeCalls")
        .Member<&Input::submitCalls>("submitCalls");
    DescribeComponent<DragDropItem>("DragDropItem").Member<&DragDropItem::cloneOnDrag>("cloneOnDrag");
    DescribeComponent<DropSurface>("DropSurface").Member<&DropSurface::holder>("holder");
}

void DescribeLists() {
    DescribeComponent<ChildLayout>("ChildLayout")
        .Member<&ChildLayout::pivot>("pivot")
        .Member<&ChildLayout::hidesInactive>("hidesInactive");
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
    if (std::exchange(isDone, true)) return;
    DescribeFrames();
    DescribeSeen();
    DescribeTouched();
    DescribeLists();
}

}  // namespace hc
