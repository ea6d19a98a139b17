// The game master's panel, for testing. A developer chooses a command and types up to two numbers. The platform server
// applies the command to his account, if that belongs to a game master. The panel also switches the console on and off.
// The panel destroys itself unless the program was started with `--developer`.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class CheatHandler : public Component {
public:
    // Opens the panel in front of all screens, unless it is open already.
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
