// The bar across which the platform's notices scroll. It is visible only in the hall.
#pragma once

#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class UIAnnoucement : public Component {
public:
    bool isRunning = false;

    // Scrolls the text once from right to left, and then calls AnnouncementManager::OnScrolled().
    void PlayTween(const std::string& text);

protected:
    void OnCreated() override;

private:
    void ShowOrNot();

    Subscription m_states;
    Subscription m_scrolled;
};

}  // namespace hc
