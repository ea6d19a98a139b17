// All that `--developer` brings: the log's file and port, the console, and a menu that opens the other windows. Without
// the switch nobody makes it; and since neither it nor its windows are described, no script or template can.
#pragma once

#include <optional>
#include <vector>

#include "base/Event.h"
#include "client/debug/LoggerHandler.h"
#include "client/debug/log/LoggerNet.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class DeveloperTools : public DeveloperWindow {
protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override { m_file.TraceWaitingErrors(); }
    void OnWindow() override;
    void OnDestroyed() override;

private:
    void MakeConsole();
    // A tick that makes the component, and ends it. Returns one that it has just made.
    template <class Tool>
    Tool* Offer(const char* label);

    LoggerHandler m_file;
    std::optional<LoggerNet> m_port;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
