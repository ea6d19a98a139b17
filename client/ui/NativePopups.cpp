/*
 * Runs the small popups: message windows, queued notices and short tips. They find their labels
 * and buttons by path below their own scene object, so the paths here must match the templates.
 * PopupMessage and UITips keep one current instance in a static reference, while UIPopuQueue
 * objects take turns through a shared queue. Most popups end by destroying their object, at once
 * or when a tween finishes; UIMessageBox instead shows its next message or hides its form.
 */
#include "client/ui/NativePopups.h"

#include "client/common/Texts.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/objects/World.h"
#include "stage/play/Tweens.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

// OnClose() looks for a tween of this group and skips the others.
constexpr int kClosingGroup = 2;

// Objects with a UIPopuQueue in the order they started; the front one has its turn. An entry tests
// false once its object is gone.
struct PopupQueue : Singleton<PopupQueue> {
    std::deque<Ref<SceneObject>> waiting;

    // Clears the front only. A destroyed entry further back stays until it gets there.
    void PopDestroyed() {
        while (!waiting.empty() && !waiting.front()) waiting.pop_front();
    }
};

// The rewind lets a tween that has already run play from its beginning again.
void PlayFromStart(Tween& tween) {
    tween.PlayForward();
    tween.ResetToBeginning();
}

}  // namespace

// --- PopupMessage

void PopupMessage::OnCreated() {
    // A new message replaces the one on show, so two are never current together.
    if (_instance) _instance->object().Destroy();
    _instance = this;
    // All three buttons close the window even if no handler is set. The handlers from
    // set_onOKClick() and set_onCancelClick() come in addition.
    for (const char* button : {"Window/OK", "Window/Cancel", "Window/Close"}) {
        AddClick(PartOf(object(), button), [this](SceneObject&) { OnClose(); });
    }
}

const std::string& PopupMessage::message() const {
    return PartOf<Label>(object(), "Window/Message").text();
}

void PopupMessage::set_message(const std::string& message) {
    PartOf<Label>(object(), "Window/Message").set_text(message);
}

void PopupMessage::set_onOKClick(ClickHandler handler) {
    AddClick(PartOf(object(), "Window/OK"), std::move(handler));
}

// The Close button counts as a cancel, so both get the same handler. It is copied rather than
// moved because it is needed twice.
void PopupMessage::set_onCancelClick(ClickHandler handler) {
    AddClick(PartOf(object(), "Window/Cancel"), handler);
    AddClick(PartOf(object(), "Window/Close"), handler);
}

void PopupMessage::set_okLabel(const std::string& label) {
    PartOf<Label>(object(), "Window/OK/Text").set_text(label);
}

// An empty label means a message with nothing to choose: Cancel and Close disappear, and OK moves
// to the middle.
void PopupMessage::set_cancelLabel(const std::string& label) {
    if (label.empty()) HideCancelButton();
    PartOf<Label>(object(), "Window/Cancel/Text").set_text(label);
}

void PopupMessage::HideCancelButton() {
    PartOf(object(), "Window/Cancel").SetActive(false);
    PartOf(object(), "Window/Close").SetActive(false);
    SceneObject& ok = PartOf(object(), "Window/OK");
    // Clears the horizontal anchoring first, so that it doesn't compete with the position set
    // below.
    if (Anchor* const anchor = ok.GetComponent<Anchor>()) anchor->left = anchor->right = {};
    const Vector3 place = ok.transform.localPosition();
    // Only x changes: a button at (120, -80, 0) moves to (0, -80, 0).
    ok.transform.set_localPosition({0, place.y, place.z});
}

void PopupMessage::OnClose() {
    PartOf(object(), "Mask").SetActive(false);
    for (Tween* tween : object().GetComponentsBelow<Tween>()) {
        if (tween->group != kClosingGroup) continue;
        // The object lives until the tween ends, so that the closing animation can be seen. The
        // first tween of the group decides the end, and the loop stops there.
        m_closed = tween->onFinished.Add([this] { object().Destroy(); });
        tween->PlayForward();
        return;
    }
}

// --- UIMessageBox

void UIMessageBox::_ShowOneMsg() {
    if (qMsg.empty()) return;
    // The message leaves the queue but stays in mCurMsg, where Answer() needs it.
    mCurMsg = std::move(qMsg.front());
    qMsg.pop_front();
    txtMsg->set_text(mCurMsg->txt);
}

void UIMessageBox::Answer(eResult result) {
    if (mCurMsg) {
        // The result is stored before the call, so the receiver can already read it from the
        // message.
        mCurMsg->result = result;
        if (mCurMsg->goEventObj) mCurMsg->goEventObj->CallAll(mCurMsg->func);
    }
    // Checked after the call, so a message that the receiver adds to qMsg is shown next instead of
    // the form being hidden.
    if (!qMsg.empty()) {
        _ShowOneMsg();
    } else if (mInstance && UIManager::Current()) {
        UIManager::Current()->HideUIForm(*mInstance);
    }
}

// --- UITips

void UITips::OnStarted() {
    if (tip) tip->object().Destroy();
    tip = this;
}

void UITips::OnUpdate(const StageTime& time) {
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    if (tip && !touches.empty() && touches.front().phase == TouchPhase::Ended) {
        // The exchange clears tip before the destruction, so OnDisabled() no longer sees this tip
        // as the current one and doesn't destroy it again.
        std::exchange(tip, nullptr)->object().Destroy();
    }
}

void UITips::OnDisabled() {
    if (tip.get() == this) object().Destroy();
}

// --- UIPopuQueue

void UIPopuQueue::OnStarted() {
    PopupQueue& queue = PopupQueue::Instance();
    // Without this, a newcomer could wait behind an object that no longer exists.
    queue.PopDestroyed();
    // A waiting object is switched off before mark is set. If OnDisabled() runs during this call,
    // it returns early and leaves the head of the queue alone.
    if (!queue.waiting.empty()) object().SetActive(false);
    queue.waiting.push_back(object());
    mark = true;
}

void UIPopuQueue::OnDisabled() {
    // Existing() can return null, in which case there is no queue to advance.
    PopupQueue* const queue = PopupQueue::Existing();
    if (!mark || !queue || queue->waiting.empty()) return;
    const Ref<SceneObject> head = queue->waiting.front();
    // A live head other than this object means that this one was still waiting, so the turn
    // doesn't pass on.
    if (head && head.get() != &object()) return;
    queue->waiting.pop_front();
    // With A, a destroyed B and C in the queue, disabling A removes A and B and switches on C.
    queue->PopDestroyed();
    if (!queue->waiting.empty()) queue->waiting.front()->SetActive(true);
}

// --- tips

void Tip::Show(const std::string& text, SceneObject* parent) {
    // This object serves as the template: the text, the fade and the destruction concern only the
    // copy.
    SceneObject& copy = *CommonFunction::InstantiateObject(&object(), parent);
    SceneObject& line = PartOf(copy, "TipLabel");
    PartOf<Label>(line, ".").set_text(text);
    line.SetActive(true);
    TweenAlpha& fade = PartOf<TweenAlpha>(line, ".");
    PlayFromStart(fade);
    // The copy keeps the listener itself, so a later Show() on the template doesn't overwrite it.
    PartOf<Tip>(copy, ".").m_faded = fade.onFinished.Add([&copy] { copy.Destroy(); });
}

void TipWithTween::OnCreated() {
    // Real time here and ignoresTimeScale below let the tip fade and disappear even while the
    // game's time is slowed or stopped.
    m_end = World::Instance().time().realNow + kSeconds;
    // A default text, which stays until someone calls set_message().
    set_message(CommonFunction::GetConstString("STORE_BUY_GOODS_GOLD_NOT_ENOUGH"));
    TweenAlpha& fade = PartOf<TweenAlpha>(object(), ".");
    fade.ignoresTimeScale = true;
    PlayFromStart(fade);
}

void TipWithTween::OnUpdate(const StageTime& time) {
    if (time.realNow >= m_end) object().Destroy();
}

const std::string& TipWithTween::message() const {
    return PartOf<Label>(object(), "Info").text();
}

void TipWithTween::set_message(const std::string& message) {
    PartOf<Label>(object(), "Info").set_text(message);
}

// --- UnlockRadiance

void UnlockRadiance::Show(const std::string& text) {
    UIManager* const manager = UIManager::Current();
    SceneObject* const original = ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/UnlockRadiance", true,
                                                                             ResourceTag::etPrefabNotConfirmed);
    // Thrown before anything is created, so a failure leaves no half-built notice behind.
    if (!manager || !original) throw MissingError("The notice \"Prefab/GUI/UnlockRadiance\" can't be shown.");
    SceneObject& notice = *CommonFunction::InstantiateObject(original, &manager->BasePanel());
    PartOf<UnlockRadiance>(notice, ".").set_text(text);
    manager->BringPanelForward(&notice);
}

void UnlockRadiance::OnCreated() {
    // The handler uses the object passed to it, so it needn't capture this.
    AddClick(object(), [](SceneObject& notice) { notice.Destroy(); });
}

void UnlockRadiance::set_text(const std::string& text) {
    PartOf<Label>(object(), "Window/Box/Label").set_text(text);
}

}  // namespace hc
