/*
 * Shows the requests that AppointMsgHandle holds, and sends the player's choices out. It keeps no
 * queue of its own: OnToggle() and Answer() only send, and the handler's events later cause the
 * redrawing. RefreshCount() redraws the button and RefreshAppointContent() the box, both from the
 * queue as it is at that moment. OnCreated() has to find the parts before either can run.
 */
#include "client/hud/boards/UIAppointment.h"

#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "schema/msg/Rooms.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Toggle.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;
using enum msg::AppointmentOperationType;

// Positions of the text: in the middle of the box, or above the buttons.
constexpr Vector3 kTextAlone = {-6, -3.66f, 0};
constexpr Vector3 kTextAboveButtons = {-6, 18.29f, 0};

// Returned by reference, so each call sees the handler's current queue and not a copy.
const std::deque<AppointMsgData>& Requests() {
    return AppointMsgHandle::Instance().appointorQueue;
}

}  // namespace

void UIAppointment::OnCreated() {
    m_appointBox = PartOf(object(), "AppointBox");
    m_appointSwitch = PartOf<Toggle>(*m_appointBox, "Open");
    // The switch stands for refusing, so "off" matches the initial value of `canAppoint`.
    m_appointSwitch->set_value(false);
    // Not AddClick: a button in the template may get the tap before the toggle has changed.
    m_subscriptions.push_back(
        EventListener::Get(m_appointSwitch->object()).onClick.Add([this](SceneObject&) { OnToggle(); }));
    AddClick(PartOf(*m_appointBox, "ButtonOK"), [](SceneObject&) { Answer(AOT_ACCEPT_APPOINTMENT); });
    AddClick(PartOf(*m_appointBox, "ButtonNO"), [](SceneObject&) { Answer(AOT_REFURE_APPOINTMENT); });

    SceneObject& button = PartOf(object(), "AppointBtn");
    AddClick(button, [this](SceneObject&) { OnAppointBtn(); });
    m_ban = PartOf(button, "banIcon");
    m_ban->SetActive(false);
    m_countBadge = PartOf(button, "countSpr");
    m_count = PartOf<Label>(button, "countSpr/count");
    RefreshCount();

    AppointMsgHandle& bookings = AppointMsgHandle::Instance();
    m_subscriptions.push_back(bookings.onMatchUiMsgResq.Set([this] { AppointBtnHandler(); }));
    m_subscriptions.push_back(bookings.onAppointedOver.Set(
        [this](const AppointMsgData& request, bool isAccepted) { OnCloseAppointBox(request, isAccepted); }));
    m_subscriptions.push_back(bookings.onAppointedBan.Set([this](uint32_t state) { OnAppointedBan(state); }));
}

void UIAppointment::OnDestroyed() {
    // The callbacks given to AppointMsgHandle capture this object, so they must not outlast it.
    m_subscriptions.clear();
}

void UIAppointment::CloseDlg() {
    // The box is unset until OnCreated() has run, and other classes may call this method.
    if (m_appointBox) m_appointBox->SetActive(false);
}

void UIAppointment::set_hasOtherPeople(bool hasOtherPeople) {
    m_hasOtherPeople = hasOtherPeople;
    RefreshCount();
}

// ---- clicks

void UIAppointment::OnAppointBtn() {
    m_appointBox->SetActive(!m_appointBox->activeSelf());
    RefreshAppointContent();
    // The state is read again after the change above, so a tap that closes the box raises no
    // event.
    if (m_appointBox->activeSelf()) onOpened();
}

void UIAppointment::OnToggle() const {
    // A switch that is on sends state 0. OnAppointedBan() receives the state in the same coding,
    // where 0 means that bookings are refused.
    Links::Instance().SendToPlatform(
        msg::MsgID::AppointmentOperationReqID,
        msg::AppointmentOperationReq{.type = AOT_SET_APPOINTMENT, .state = m_appointSwitch->value() ? 0u : 1u});
}

void UIAppointment::Answer(msg::AppointmentOperationType answer) {
    Debug::Log(answer == AOT_ACCEPT_APPOINTMENT ? "touch appoint ok btn!" : "touch appoint no btn!");
    AppointMsgHandle::Instance().Answer(answer);
}

// ---- messages from the platform server

void UIAppointment::AppointBtnHandler() {
    RefreshCount();
    RefreshAppointContent();
}

void UIAppointment::OnCloseAppointBox(const AppointMsgData& request, bool isAccepted) {
    Debug::Log("关闭一个预约对话");
    // While other requests wait, the box stays as it is and the refresh below shows the next one.
    if (Requests().empty()) CloseDlg();
    AppointBtnHandler();
    CommonFunction::ShowPopupMsg(Format(GetConstString(isAccepted ? "APPOINTER_ACCEPT_TIPS" : "APPOINTER_REPULSE_TIPS"),
                                        AppointMsgHandle::Quoted(request.userInfo.name)));
}

void UIAppointment::OnAppointedBan(uint32_t state) {
    canAppoint = state != 0;
    // The switch already moved with the tap. Setting it here makes it agree with the server even
    // if the confirmed state differs from that tap.
    m_appointSwitch->set_value(!canAppoint);
    m_ban->SetActive(!canAppoint);
    RefreshCount();
}

// ---- display

void UIAppointment::RefreshAppointContent() const {
    const bool hasRequest = !Requests().empty();
    Label& text = PartOf<Label>(*m_appointBox, "Text1");
    if (hasRequest) {
        const AppointMsgData& oldest = Requests().front();
        text.set_text(Format(GetConstString("STR_APPOINT_POP_TIPS"), AppointMsgHandle::Quoted(oldest.userInfo.name),
                             AppointMsgHandle::Quoted(AppointMsgHandle::GetLeagueText(oldest.leagueType))));
    } else {
        text.set_text(GetConstString("STR_Text_BookingTeam1"));
    }
    // The position is set in both cases, because the same box is reused as the queue fills and
    // empties.
    text.object().transform.set_localPosition(hasRequest ? kTextAboveButtons : kTextAlone);
    PartOf(*m_appointBox, "ButtonOK").SetActive(hasRequest);
    PartOf(*m_appointBox, "ButtonNO").SetActive(hasRequest);
}

void UIAppointment::RefreshCount() const {
    // With other people in the match the button stays even without requests, so that the player
    // can still reach the switch in the box.
    PartOf(object(), "AppointBtn").SetActive(m_hasOtherPeople || !Requests().empty());
    m_countBadge->SetActive(!Requests().empty());
    m_count->set_text(Requests().empty() ? "" : std::to_string(Requests().size()));
}

}  // namespace hc
