// Popups and tips that need no script. Each is a few lines beside its template; the boxes that the client itself
// opens are in Popups.h.
#pragma once

#include <any>
#include <deque>
#include <string>

#include "base/Event.h"
#include "client/ui/Popups.h"
#include "client/ui/UIForm.h"

namespace hc {

class Label;

// A message with one or two buttons. A new one destroys the one before; it closes by its tween of group 2.
class PopupMessage : public Component {
public:
    const std::string& message() const;
    void set_message(const std::string& message);
    void set_onOKClick(ClickHandler handler);
    void set_onCancelClick(ClickHandler handler);  // also for the close button
    void set_okLabel(const std::string& label);
    void set_cancelLabel(const std::string& label);  // an empty one hides the button
    void HideCancelButton();
    void OnClose();

protected:
    void OnCreated() override;

private:
    static inline Ref<PopupMessage> _instance;
    Subscription m_closed;
};

// A modal form that shows its queued messages one at a time.
class UIMessageBox : public UIForm {
public:
    enum class eResult { none, ok, cancel };
    // The described function `func` of `goEventObj` is called when the message is answered, and finds it in `mCurMsg`.
    struct Message {
        std::string txt;
        Ref<SceneObject> goEventObj;
        std::string func;
        std::any data;
        eResult result = eResult::none;
    };

    static inline Ref<UIMessageBox> mInstance;
    Ref<Label> txtMsg;
    Ref<Label> txtTitle;
    std::optional<Message> mCurMsg;
    std::deque<Message> qMsg;

    void _ShowOneMsg();
    void OnBtnOK() { Answer(eResult::ok); }
    void OnBtnCancel() { Answer(eResult::cancel); }

private:
    void Answer(eResult result);
};

// A tip that any lifted finger sends away, and so does the next tip.
class UITips : public Component {
protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override;

private:
    static inline Ref<UITips> tip;
};

// Of all objects that carry this, only the oldest is shown; the others wait, switched off.
class UIPopuQueue : public Component {
protected:
    void OnStarted() override;
    void OnDisabled() override;

private:
    bool mark = false;  // it has joined the queue
};

// Shows a text in a copy of its own object, which fades and goes.
class Tip : public Component {
public:
    void Show(const std::string& text, SceneObject* parent);

private:
    Subscription m_faded;
};

// A line that fades, and is gone after two seconds.
class TipWithTween : public Component {
public:
    const std::string& message() const;
    void set_message(const std::string& message);

protected:
    void OnCreated() override;
};

// A notice that a click sends away.
class UnlockRadiance : public Component {
public:
    static void Show(const std::string& text);
    void set_text(const std::string& text);

protected:
    void OnCreated() override;
};

}  // namespace hc
