// Popups and tips that need no script: templates define their appearance, and these classes their behaviour. The
// message boxes that the client itself opens are in Popups.h.
#pragma once

#include <any>
#include <deque>
#include <string>

#include "base/Event.h"
#include "client/ui/Popups.h"
#include "client/ui/UIForm.h"

namespace hc {

class Label;

// A message with one or two buttons. Only one exists at a time: a new one destroys the previous one. When the message
// is closed, it first plays its tween of group 2, and is then destroyed.
class PopupMessage : public Component {
public:
    const std::string& message() const;
    void set_message(const std::string& message);
    void set_onOKClick(ClickHandler handler);
    void set_onCancelClick(ClickHandler handler);  // also for the close button
    void set_okLabel(const std::string& label);
    void set_cancelLabel(const std::string& label);  // an empty label hides the cancel and close buttons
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
    // When the player answers the message, the function `func` is called by name on the object `goEventObj`. It finds
    // the message in `mCurMsg`.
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

// A tip that is destroyed when a finger leaves the screen, or when the next tip appears.
class UITips : public Component {
protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override;

private:
    static inline Ref<UITips> tip;
};

// Queues all objects that have this component: only the oldest is active, and the others wait.
class UIPopuQueue : public Component {
protected:
    void OnStarted() override;
    void OnDisabled() override;

private:
    bool mark = false;  // whether this object has joined the queue
};

// Shows a text in a copy of its own object. The copy fades out, and is then destroyed.
class Tip : public Component {
public:
    void Show(const std::string& text, SceneObject* parent);

private:
    Subscription m_faded;
};

// A text that fades, and is destroyed after two seconds, also in a paused match.
class TipWithTween : public Component {
public:
    static constexpr double kSeconds = 2;

    const std::string& message() const;
    void set_message(const std::string& message);

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    double m_end = 0;  // in StageTime::realNow
};

// A notice that a click closes.
class UnlockRadiance : public Component {
public:
    static void Show(const std::string& text);
    void set_text(const std::string& text);

protected:
    void OnCreated() override;
};

}  // namespace hc
