// Calls the phone's voice service, and passes each response to a handler. The service sends its responses to this
// object, as the operation's name, "|" and a text. A handler is called once. A new call replaces the handler of an
// older call of the same operation.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "client/common/ComponentSingleton.h"
#include "stage/device/PhoneBridge.h"

namespace hc {

class VoiceSdk : public ComponentSingleton<VoiceSdk> {
public:
    using Handler = std::function<void(const std::string& answer)>;

    PhoneValue Call(const std::string& operation, const std::vector<PhoneValue>& arguments = {}, Handler handler = {});
    // Registers a handler for a named response. Use this for a call that has several responses.
    void Await(const std::string& name, Handler handler) { m_handlers[name] = std::move(handler); }

    void Answer(const std::string& message);

protected:
    void OnCreated() override { object().staysAcrossScenes = true; }

private:
    std::map<std::string, Handler> m_handlers;
};

}  // namespace hc
