// Small components that prepare the labels of a screen.
#pragma once

#include <string>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;

// A label whose child "Shadow" says the same, in the same way, just behind it.
class MultiLabel : public Component {
public:
    void SetText(const std::string& text);
    // The shadow keeps its own.
    void SetColor(const Colour& colour);

    bool IsConstString = false;  // the template's text is a key

protected:
    void OnStarted() override;

private:
    Label& mainBody() const;
    Label* shadow() const;
};

// Takes its label's text for a key, also while the version is checked.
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
