// A text field. Touching it selects it and opens the phone's keyboard; Return submits. Its label shows the part of the
// text around the caret.
#pragma once

#include <string>

#include "base/Event.h"
#include "stage/maths/Colour.h"
#include "stage/objects/BoundCalls.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class Label;
class TextureWidget;

enum class InputKind { Text, Number, Password };
HC_ENUM_NAMES(InputKind, Text, Number, Password)

class Input : public Component, public TouchTarget {
public:
    Event<Input&> onChange;
    Event<Input&> onSubmit;
    BoundCalls changeCalls, submitCalls;

    Ref<Label> label;
    InputKind kind = InputKind::Text;
    int characterLimit = 0;  // 0: no limit
    Colour placeholderColour = {0.6f, 0.6f, 0.65f, 1};

    const std::string& value() const { return m_value; }
    void set_value(const std::string& value);
    const std::string& placeholder() const { return m_placeholder; }  // shown while it is empty
    void set_placeholder(const std::string& placeholder);

    bool isSelected() const { return m_isSelected; }
    void Select();  // gives the field the focus, as a touch does
    // Selects the whole text, as Ctrl+A does: what is typed next replaces it. The touch that gives the field the focus
    // keeps the selection; the next one sets the caret.
    void SelectAll();

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnPress(bool isDown) override;
    void OnSelect(bool isSelected) override;
    void OnKey(Key key) override;
    void OnText(std::string_view typed) override;

private:
    bool Accepts(char32_t character) const;
    void Erase(size_t from, size_t to);
    void Show();
    void TellChange();

    std::string m_value;
    std::string m_composition;  // the input method's unfinished word, shown at the caret
    std::string m_placeholder;
    Colour m_textColour;
    bool m_isSelected = false;
    bool m_isNewlySelected = false;
    bool m_isAllSelected = false;
    size_t m_caret = 0;              // byte offset in m_value
    size_t m_shownFrom = 0;          // byte offset of the first character that is shown
    Ref<TextureWidget> m_caretMark;  // the caret, or what covers the selected text
    double m_blink = 0;
};

}  // namespace hc
