// Calls the phone's voice service, and passes each response to a handler. The service sends its responses to this
// object, as a name, "|" and a text. The name is usually that of the called operation. A handler is called for one
// response only. A new handler replaces an older one for the same name.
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
    // Registers a handler for the response with this name. Use this for a call that has several responses, each with a
    // name of its own.
    void RegisterHandler(const std::string& name, Handler handler) { m_handlers[name] = std::move(handler); }

    void Answer(const std::string& message);

protected:
    void OnCreated() override { object().staysAcrossScenes = true; }

private:
    std::map<std::string, Handler> m_handlers;
};

}  // namespace hc
