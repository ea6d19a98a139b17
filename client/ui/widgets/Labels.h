// Small components that prepare the labels of a screen.
#pragma once

#include <string>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;

// A label with a shadow: its child "Shadow" shows the same text in the same style, just behind it.
class MultiLabel : public Component {
public:
    void SetText(const std::string& text);
    // Sets the label's colour. The shadow keeps its own.
    void SetColor(const Colour& colour);

    bool IsConstString = false;  // whether the template's text is the key of a translated text

protected:
    void OnStarted() override;

private:
    Label& mainBody() const;
    Label* shadow() const;
};

// Translates its label: the text in the template is a key, and is replaced by the text for that key.
class LabelReplace : public Component {
protected:
    void OnCreated() override;
};

// For translators: writes all texts below an object into the log.
class CheckUILabelText : public Component {
public:
    void checkText() const;

    Ref<SceneObject> runGameObj;
};

}  // namespace hc
