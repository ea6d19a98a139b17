// The HUD's booking button and its box: shows how many players ask for a match together after this one, and lets the
// player answer the oldest request or switch bookings off. It changes nothing until the platform has confirmed it.
// Stands on the template "Prefab/GUI/AppointNode".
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
    // Against computers nobody asks: so its button only comes once a friend from elsewhere does.
    void set_isAmongPeople(bool isAmongPeople);

    bool canAppoint = true;
    Event<> onOpened;  // its box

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

    bool m_isAmongPeople = true;
    Ref<SceneObject> m_appointBox;
    Ref<SceneObject> m_ban;
    Ref<SceneObject> m_countBadge;
    Ref<Label> m_count;
    Ref<Toggle> m_appointSwitch;  // on while bookings are off
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
