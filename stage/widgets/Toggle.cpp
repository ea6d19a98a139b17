#include "stage/widgets/Toggle.h"

#include "stage/objects/World.h"
#include "stage/widgets/Widget.h"

namespace hc {

void Toggle::set_value(bool value) {
    if (m_value == value) return;
    m_value = value;
    if (!isOn()) return;
    ShowMark();
    if (value && group != 0) {
        for (Toggle* other : World::Instance().FindComponents<Toggle>()) {
            if (other != this && other->group == group) other->set_value(false);
        }
    }
    onChange(*this);
    changeCalls();
}

void Toggle::OnClick() {
    if (group != 0 && m_value && !canAllBeOff) return;
    set_value(!m_value);
}

void Toggle::ShowMark() {
    if (mark) mark->set_alpha(m_value ? 1 : 0);
}

}  // namespace hc
