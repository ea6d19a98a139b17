/*
 * Opens popups in three steps: it finds an open box or instantiates a template under the parent,
 * settles its depth, and hands message, labels and handlers to its script in Fill(). The helpers
 * throw MissingError if a parent or template is missing. The functions that build a popup
 * therefore run them inside CatchAndLog(), directly or through ShowPopupMsg(). The update tip is
 * filled without a script, and the wait functions only pass the call on to UIWait.
 */
#include "client/ui/Popups.h"

#include "client/common/TagDef.h"
#include "client/common/Texts.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/script/LuaComponent.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/NativePopups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc::CommonFunction {

namespace {

constexpr std::string_view kTweenTip = "TipWithTween";
constexpr float kBoxZ = -700;
constexpr float kUpdateTipZ = -500;
constexpr int kShortMessage = 12;
// Higher than the 15,000 to which SceneLoading::CoverPopups() raises a loading screen, so this
// message stays visible above it.
constexpr int kAccountSwitchDepth = 20000;
constexpr float kWaitSeconds = 5;

struct Answers {
    ClickHandler onOKClick;
    ClickHandler onCancelClick;
    ButtonLabel okLabel;
    ButtonLabel cancelLabel;

    // Fills in only labels that are nullopt; an empty string from the caller stays empty. Without
    // a cancel handler, the cancel label becomes empty and the other label is BUTTON_OK; with one,
    // they are BUTTON_CANCEL and BUTTON_CONFIRM.
    Answers& WithUsualLabels() {
        if (!okLabel) okLabel = GetConstString(onCancelClick ? "BUTTON_CONFIRM" : "BUTTON_OK");
        if (!cancelLabel) cancelLabel = onCancelClick ? GetConstString("BUTTON_CANCEL") : "";
        return *this;
    }
};

SceneObject& OrBasePanel(SceneObject* parent) {
    if (parent) return *parent;
    UIManager* const manager = UIManager::Current();
    if (!manager) throw MissingError("A popup needs a parent while there is no manager of screens.");
    return manager->BasePanel();
}

SceneObject& MakePopup(std::string_view name, SceneObject* parent, ResourceTag tag = ResourceTag::etDefault) {
    const std::string path = "Prefab/GUI/" + std::string(name);
    SceneObject* const original = ResourceLoadManager::Instance().LoadPrefab(path, true, tag);
    if (!original) throw MissingError(Format("There is no popup {0}.", path));
    return *InstantiateObject(original, &OrBasePanel(parent));
}

// If `isUnique`, returns the open popup of the template `name`. Otherwise, or if none is open, creates one.
// Never reuses an inactive popup, because it is closing, nor a popup with the tag CrossScene, because it tells the
// player why something has ended, and must stay.
SceneObject& FindOrMakePopup(std::string_view name, SceneObject* parent, bool isUnique) {
    // Only direct children of the parent are searched, so a box that is open under another parent
    // isn't reused.
    for (SceneObject* open : OrBasePanel(parent).children()) {
        const bool isHeld = open->tag.name() == TagDef::CrossScene;
        if (isUnique && open->name == name && open->activeSelf() && !isHeld) return *open;
    }
    SceneObject& box = MakePopup(name, parent);
    // The search above compares names, so the copy must bear exactly the template's name to be
    // found by the next call.
    box.name = name;
    return box;
}

// Converts a handler for a popup's script. A script may call it without a clicked object, for example when a timer or a
// key closes the popup. The handler then gets the base panel.
LuaValue ForScript(ClickHandler handler) {
    // An empty handler becomes an empty script value. Wrapped in a function, it would look
    // callable to the script, and calling it would throw std::bad_function_call.
    if (!handler) return {};
    return [handler](SceneObject* clicked) { handler(OrBasePanel(clicked)); };
}

void MoveToZ(SceneObject& popup, float z) {
    const Vector3 place = popup.transform.localPosition();
    popup.transform.set_localPosition({place.x, place.y, z});
}

// Returns the popup's script. A tip may have none; then returns nullptr.
LuaComponent* Fill(SceneObject& box, std::string_view message, const Answers& answers) {
    MoveToZ(box, kBoxZ);
    TipWithTween* const tip = box.GetComponent<TipWithTween>();
    // A tip without a script has no buttons to fill, so the answers are dropped here. If the popup
    // has both components, the script is used.
    if (tip && !box.GetComponent<LuaComponent>()) {
        tip->set_message(std::string(message));
        return nullptr;
    }
    LuaComponent& script = PartOf<LuaComponent>(box, ".");
    // The second argument tells the script whether the message is long: false for a length of 12,
    // true for 13.
    script.CallMethod("SetMessage", message, GameUtils::GetStringLength(message) > kShortMessage);
    // Handlers and labels are set even when they are empty. Otherwise a reused box would keep
    // those of its previous message.
    script.Set("onOKClick", ForScript(answers.onOKClick));
    script.Set("onCancelClick", ForScript(answers.onCancelClick));
    script.Set("okLabel", answers.okLabel);
    script.Set("cancelLabel", answers.cancelLabel);
    return &script;
}

}  // namespace

LuaComponent* ShowPopupMsg(std::string_view message, SceneObject* parent, ClickHandler onOKClick,
                           ClickHandler onCancelClick, ButtonLabel okLabel, ButtonLabel cancelLabel, bool isUnique) {
    return CatchAndLog([&] {
        // A tip is created anew for each message, so several can fade at the same time. Boxes with
        // one and with two buttons have different templates, so a question never reuses an open
        // box that has only one button.
        SceneObject& box = message.starts_with('[')
                               ? MakePopup(kTweenTip, parent)
                               : FindOrMakePopup(onCancelClick ? "PopupMessage1" : "PopupMessage", parent, isUnique);
        BringForward(box);
        return Fill(box, message, Answers{onOKClick, onCancelClick, okLabel, cancelLabel}.WithUsualLabels());
    });
}

LuaComponent* ShowPopupMsgWithClose(std::string_view message, SceneObject* parent, ClickHandler onOKClick,
                                    ClickHandler onCancelClick, ButtonLabel okLabel, ButtonLabel cancelLabel) {
    return CatchAndLog([&] {
        LuaComponent* const box = ShowPopupMsg(message, parent, onOKClick, onCancelClick, okLabel, cancelLabel);
        // There is no script if the popup failed, which ShowPopupMsg() has already logged, or if
        // the message became a tip without a script.
        if (box) box->CallMethod("SetCanClose", true);
        return box;
    });
}

LuaComponent* ShowTip(std::string_view message, SceneObject* parent) {
    return ShowPopupMsg(message, parent);
}

LuaComponent* ShowErrorMsg(msg::ErrorID code, SceneObject* parent, ClickHandler onOKClick) {
    // Looks for the parent here, because ShowPopupMsg() would log an error if there were no
    // manager. An error code that arrives before the UI exists is thus dropped silently.
    if (!parent && UIManager::Current()) parent = UIManager::Current()->m_uiRootBasePanel.get();
    return parent ? ShowPopupMsg(GetErrorMessage(code), parent, std::move(onOKClick)) : nullptr;
}

LuaComponent* ShowRitchTip(std::string_view message, SceneObject* parent, ClickHandler onOKClick,
                           ClickHandler onCancelClick, ButtonLabel okLabel, ButtonLabel cancelLabel,
                           bool isAccountSwitch) {
    return CatchAndLog([&] {
        // Here the marker "[-]" may stand anywhere in the message, whereas ShowPopupMsg() looks
        // only for "[" at the start.
        SceneObject& box = message.find("[-]") != message.npos
                               ? MakePopup(kTweenTip, parent)
                               : FindOrMakePopup(isAccountSwitch ? "PopupMessage6" : "PopupMessage5", parent, true);
        Answers answers = {onOKClick, onCancelClick, okLabel, cancelLabel};
        // The account message gets a fixed depth instead of being brought forward. Its labels are
        // passed on as they are, so the script receives nullopt for those that the caller left
        // out.
        if (isAccountSwitch) {
            PartOf<Panel>(box, ".").depth = kAccountSwitchDepth;
        } else {
            answers.WithUsualLabels();
            BringForward(box);
        }
        return Fill(box, message, answers);
    });
}

LuaComponent* ShowInviteMsg(std::string_view accountId, std::string_view icon, std::string_view name,
                            std::string_view message, SceneObject* parent, ClickHandler onOKClick,
                            ClickHandler onCancelClick, ButtonLabel okLabel, ButtonLabel cancelLabel) {
    return CatchAndLog([&] {
        // Reuses an open invitation: a second one replaces the message, the handlers and the
        // account id in the same box.
        LuaComponent* const box = Fill(FindOrMakePopup("PopupMessage3", parent, true), message,
                                       Answers{onOKClick, onCancelClick, okLabel, cancelLabel}.WithUsualLabels());
        box->Set("acc_id", accountId);
        return box;
    });
}

void ShowUpdateTip(std::string_view message, SceneObject* parent, ClickHandler onOKClick, ClickHandler onCancelClick,
                   ButtonLabel okLabel, ButtonLabel cancelLabel) {
    CatchAndLog([&] {
        SceneObject& tip = MakePopup("PopupUpdateTip", parent, ResourceTag::etHotFix);
        MoveToZ(tip, kUpdateTipZ);
        BringForward(tip);
        PartOf<Label>(tip, "Window/Message").set_text(std::string(message));
        // Each button gets two click handlers: one that closes the tip, and the caller's. The
        // captured `tip` refers to the popup itself and not to a local variable, so it remains
        // usable after this function has returned.
        const auto answer = [&tip](std::string_view button, const ClickHandler& handler) {
            AddClick(PartOf(tip, button), [&tip](SceneObject&) { tip.Destroy(); });
            AddClick(PartOf(tip, button), handler);
        };
        answer("Window/ButtonOK", onOKClick);
        answer("Window/ButtonCancel", onCancelClick);
    });
}

LuaComponent* PopPauseDlg(SceneObject* parent, ClickHandler outClicked, ClickHandler continueClicked) {
    return CatchAndLog([&] {
        // Always creates a new dialog and, unlike the message boxes, doesn't look for one that is
        // already open.
        LuaComponent& dialog = PartOf<LuaComponent>(MakePopup("UIPause", parent, ResourceTag::etGameMatch), ".");
        dialog.Set("outClicked", ForScript(outClicked));
        dialog.Set("continueClicked", ForScript(continueClicked));
        return &dialog;
    });
}

void ShowWaitUI() {
    // Does nothing if there is no UIWait; the caller needn't check.
    if (UIWait* const wait = UIWait::Current()) wait->ShowWait(false, -1, kWaitSeconds);
}

void StopWaitUI() {
    if (UIWait* const wait = UIWait::Current()) wait->StopWait();
}

}  // namespace hc::CommonFunction
