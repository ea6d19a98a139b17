// The HUD's booking button, and the box that it opens. A booking is another player's request for a match together after
// this one. The button shows the number of requests. In the box, the player answers the oldest one, or switches
// bookings off. Apart from the switch itself, nothing shows his choice until the platform server has confirmed it.
// Belongs to the XML template "Prefab/GUI/AppointNode".
#pragma once

#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "schema/Namespaces.h"
#include "stage/objects/Component.h"

namespace zarn::proto::msg {
enum class AppointmentOperationType : int32_t;
}

namespace hc {

class Label;
class Toggle;
struct AppointMsgData;

class UIAppointment : public Component {
public:
    void CloseDlg();
    // Sets whether other people play in this match. If not, the button is hidden until a friend sends a request.
    void set_hasOtherPeople(bool hasOtherPeople);

    bool canAppoint = true;
    Event<> onOpened;  // raised when the box is opened

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnAppointBtn();
    void OnToggle() const;
    static void Answer(msg::AppointmentOperationType answer);
    void AppointBtnHandler();
    void OnCloseAppointBox(const AppointMsgData& request, bool isAccepted);
    void OnAppointedBan(uint32_t state);
    void RefreshAppointContent() const;
    void RefreshCount() const;

    bool m_hasOtherPeople = true;
    Ref<SceneObject> m_appointBox;
    Ref<SceneObject> m_ban;
    Ref<SceneObject> m_countBadge;
    Ref<Label> m_count;
    Ref<Toggle> m_appointSwitch;  // switched on while the player refuses all bookings
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
