/*
 * Edits one line of UTF-8 text and draws it through a label and a caret mark. Typed text arrives
 * in OnText(), keys in OnKey() and touches in OnPress(). They change m_value, m_caret and
 * m_isAllSelected, then call Show(), which rebuilds the label and the mark from this state. While
 * the field is selected, OnLateUpdate() follows the input method's unfinished word and blinks the
 * caret. OnEnabled() has to run first, as Show() does nothing without a label and a mark.
 */
#include "stage/widgets/Input.h"

#include <cmath>

#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"
#include "stage/text/Utf8.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

// A full cycle: the caret is visible for 0.53 seconds, then hidden for 0.53.
constexpr double kBlinkSeconds = 1.06;
constexpr std::string_view kDot = "•";

}  // namespace

// Doesn't apply characterLimit or Accepts(), which concern typed text. While the field is off, the
// value is only stored: no listener is called, and OnEnabled() shows it later.
void Input::set_value(const std::string& value) {
    if (m_value == value) return;
    m_value = value;
    m_caret = value.size();
    m_isAllSelected = false;
    if (!isOn()) return;
    Show();
    TellChange();
}

void Input::set_placeholder(const std::string& placeholder) {
    m_placeholder = placeholder;
    if (isOn()) Show();
}

// --- enabling and selection

void Input::OnEnabled() {
    if (!label) label = object().GetComponentBelow<Label>();
    if (!label) throw MissingError(Format("{0} needs a label.", *this));
    if (!m_caretMark) {
        // Must be read before Show(), which can give the label the placeholder's colour.
        m_textColour = label->colour();
        // A copied field already has a caret.
        SceneObject* mark = label->object().Find("Caret");
        if (!mark) {
            mark = &SceneObject::Create("Caret", &label->object());
            mark->layer = object().layer;
            mark->AddComponent<TextureWidget>();
        }
        m_caretMark = mark->GetComponent<TextureWidget>();
        m_caretMark->set_depth(label->depth() + 1);
    }
    // Typed brackets must not become colour marks.
    label->set_hasMarks(false);
    label->set_mostLines(1);
    label->set_overflow(Overflow::Clamp);
    Show();
}

// The component is already off here, so OnSelect(false) drops an unfinished word instead of
// inserting it.
void Input::OnDisabled() {
    if (!m_isSelected) return;
    OnSelect(false);  // UICamera doesn't call this, because the component is off now
    if (UICamera* const camera = UICamera::Current()) camera->Select(nullptr);
}

void Input::OnLateUpdate(const StageTime& time) {
    if (!m_isSelected || !m_caretMark) return;
    TouchInput& input = TouchInput::Instance();
    // Shows the word that the input method is composing, and later inserts it into the text. A password field does
    // neither: it shows only dots, so the player wouldn't notice that he is composing a Chinese word.
    if (kind == InputKind::Text && m_composition != input.compositionText) {
        m_composition = input.compositionText;
        // A word begun while all is selected replaces the old text, as a typed letter does.
        if (m_isAllSelected && !m_composition.empty()) Erase(0, m_value.size());
        Show();
    }
    const UICamera* const widgets = UICamera::Current();
    if (const Camera* const camera = widgets ? widgets->object().GetComponent<Camera>() : nullptr) {
        const Transform& mark = m_caretMark->transform();
        const Vector3 up = {0, static_cast<float>(m_caretMark->height()) / 2, 0};
        const Vector3 head = camera->WorldToScreen(mark.ToWorld(up)), foot = camera->WorldToScreen(mark.ToWorld(-up));
        input.caretHead = {head.x, head.y};
        input.caretFoot = {foot.x, foot.y};
    }
    m_blink = std::fmod(m_blink + time.realDelta, kBlinkSeconds);
    // While all is selected, the mark covers the text with a steady alpha, which blinking would
    // overwrite.
    if (!m_isAllSelected) m_caretMark->set_alpha(m_blink < kBlinkSeconds / 2 ? 1 : 0);
}

void Input::Select() {
    if (UICamera* const camera = UICamera::Current()) camera->Select(&object());
    m_isNewlySelected = false;  // OnPress ignores the touch that selects the field, but here there was none
}

void Input::SelectAll() {
    m_caret = m_value.size();
    m_isAllSelected = !m_value.empty();
    if (isOn()) Show();
}

void Input::OnSelect(bool isSelected) {
    TouchInput& input = TouchInput::Instance();
    m_isSelected = m_isNewlySelected = isSelected;
    if (!isSelected) m_isAllSelected = false;
    input.wantsText = isSelected;
    input.compositionText.clear();
    // Taken out of m_composition before OnText(), because Show() would otherwise draw the word a
    // second time next to the inserted one.
    const std::string unfinished = std::exchange(m_composition, {});
    Show();
    if (isOn()) OnText(unfinished);  // inserts the unfinished word into the text
}

// Moves the caret to the touched character.
void Input::OnPress(bool isDown) {
    const UICamera* const camera = UICamera::Current();
    if (!isDown || (std::exchange(m_isNewlySelected, false) && m_isAllSelected)) return;
    if (std::exchange(m_isAllSelected, false)) Show();
    if (!camera || !label || m_value.empty() || kind == InputKind::Password) return;
    if (!m_composition.empty()) return;  // the unfinished word is shown at the caret, which must stay
    const Transform& place = label->transform();
    const Vector3 point = place.ToLocal(camera->PointOnPlane(camera->lastTouchPosition(), place.position()));
    // OffsetAt() counts from the start of the shown part: if that begins at byte 4 and the touch
    // gives 3, the caret goes to 7.
    m_caret = std::min(m_shownFrom + label->OffsetAt({point.x, point.y}), m_value.size());
    Show();
}

// --- editing

void Input::TellChange() {
    onChange(*this);
    changeCalls();
}

bool Input::Accepts(char32_t character) const {
    if (character < ' ' || character == 0x7F) return false;
    return kind != InputKind::Number || (character >= '0' && character <= '9');
}

void Input::OnText(std::string_view typed) {
    std::string accepted;
    size_t room = characterLimit > 0 ? static_cast<size_t>(characterLimit) : static_cast<size_t>(-1);
    // Counts characters, not bytes: with a limit of 10 and 8 characters, there is room for 2.
    // min() keeps the subtraction from wrapping around if set_value() has stored more than the
    // limit. Selected text doesn't count, since it is about to be replaced.
    if (!m_isAllSelected) room -= std::min(room, CountCharacters(m_value));
    for (size_t offset = 0; offset < typed.size() && room > 0;) {
        const char32_t character = ReadCharacter(typed, offset);
        if (!Accepts(character)) continue;
        AppendCharacter(accepted, character);
        --room;
    }
    // Selected text survives if nothing was accepted, such as a letter in a Number field.
    if (accepted.empty()) return;
    if (std::exchange(m_isAllSelected, false)) {
        m_value.clear();
        m_caret = 0;
    }
    m_value.insert(m_caret, accepted);
    m_caret += accepted.size();
    Show();
    TellChange();
}

void Input::Erase(size_t from, size_t to) {
    // Delete at the end of the text arrives here with equal offsets and must not report a change.
    if (from == to) return;
    m_value.erase(from, to - from);
    m_caret = from;
    m_isAllSelected = false;
    Show();
    TellChange();
}

void Input::OnKey(Key key) {
    if (key == Key::SelectAll) return SelectAll();
    if (m_isAllSelected && (key == Key::Backspace || key == Key::Delete)) return Erase(0, m_value.size());
    size_t next = m_caret;
    // Moves `next` past the whole character at the caret. In "aé" with the caret at 1, it becomes
    // 3, since é takes two bytes.
    if (next < m_value.size()) ReadCharacter(m_value, next);
    switch (key) {
        case Key::Backspace:
            return Erase(PreviousCharacter(m_value, m_caret), m_caret);
        case Key::Delete:
            return Erase(m_caret, next);
        case Key::Return:
            onSubmit(*this);
            return submitCalls();
        case Key::Left:
            m_caret = PreviousCharacter(m_value, m_caret);
            break;
        case Key::Right:
            m_caret = next;
            break;
        case Key::Home:
            m_caret = 0;
            break;
        case Key::End:
            m_caret = m_value.size();
            break;
        default:
            return;
    }
    // SelectAll() has put the caret at the end, so Left then moves it before the last character.
    m_isAllSelected = false;
    Show();
}

// --- updating the label and the caret

void Input::Show() {
    if (!label || !m_caretMark) return;
    // Restarts the blinking, so that the caret is visible right after a change.
    m_blink = 0;
    m_caret = std::min(m_caret, m_value.size());
    std::string shown = m_value;
    shown.insert(m_caret, m_composition);
    size_t caret = m_caret + m_composition.size();
    const bool isEmpty = shown.empty();
    if (kind == InputKind::Password) {
        // The caret must count dots here, not the bytes of the hidden characters: after two
        // characters it stands behind two dots.
        caret = CountCharacters(std::string_view(m_value).substr(0, m_caret)) * kDot.size();
        shown.clear();
        for (size_t left = CountCharacters(m_value); left > 0; --left) shown += kDot;
    }
    // Leaves out the beginning of the text until the caret fits into the label.
    TextStyle style = label->style();
    if (!style.font) style.font = Fonts::Instance().standard();
    const auto room = static_cast<float>(label->width()) - 4;
    // ReadCharacter() moves the start on by a whole character in each round below, so no UTF-8
    // sequence is cut.
    m_shownFrom = 0;
    const auto placeOfCaret = [&] {
        return TextLayout(std::string_view(shown).substr(m_shownFrom, caret - m_shownFrom), style, 0).glyphs().back().x;
    };
    while (style.font && m_shownFrom < caret && placeOfCaret() > room) ReadCharacter(shown, m_shownFrom);
    shown.erase(0, m_shownFrom);
    caret -= m_shownFrom;
    // Leaves out the end that doesn't fit, too. The label would replace it with "...", and the caret could be there.
    const TextLayout line(shown, style, 0);
    for (const TextLayout::Glyph& glyph : line.glyphs()) {
        if (glyph.x + glyph.width <= static_cast<float>(label->width())) continue;
        shown.resize(glyph.offset);
        break;
    }

    label->set_text(isEmpty ? m_placeholder : shown);
    label->set_colour(isEmpty ? placeholderColour : m_textColour);
    m_caretMark->set_colour(m_textColour);
    m_caretMark->set_alpha(m_isAllSelected ? 0.25f : m_isSelected ? 1 : 0);
    // The label must have its new text before PlaceOf() is asked. If all is selected, the mark
    // spans from the start to the caret: from x 10 to 110 it is 103 wide. Otherwise both places
    // are equal and it is 3 wide.
    const Vector2 from = label->PlaceOf(m_isAllSelected ? 0 : caret), to = label->PlaceOf(caret);
    m_caretMark->SetSize(3 + static_cast<int>(to.x - from.x), static_cast<int>(style.size * 1.1f));
    const Vector2 place = (from + to) / 2;
    m_caretMark->transform().set_localPosition({std::round(place.x), std::round(place.y), 0});
}

}  // namespace hc
