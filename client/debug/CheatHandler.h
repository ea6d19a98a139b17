// The GM panel: a developer chooses a command, types up to two numbers, and the platform does that to his account, if it
// knows him as a game master. The panel also switches the console on and off. Only for a developer: whoever else makes
// it, it ends at once.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class CheatHandler : public Component {
public:
    // In front of all screens, unless it is open already.
    static void Open();

    void OnConfirmClick() const;
    void OnCloseClick();
    static void AddAllGoods();

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    template <class T>
    T& Part(std::string_view path) const;

    std::string _cmdStr;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
