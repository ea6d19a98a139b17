// The tools that `--developer` adds: the log's file and port, the console, and a menu that opens the other tools.
// Without the switch, this component isn't created. Scripts and XML templates can't create it or its windows either,
// since they aren't registered for reflection. The game master's panel is registered, but checks for the switch itself.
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
    // Draws a checkbox that creates and destroys the tool. Returns the tool if it has just been created, else nullptr.
    template <class Tool>
    Tool* Offer(const char* label);

    LoggerHandler m_file;
    std::optional<LoggerNet> m_port;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
