// The phone's voice service, as calls with a handler for their answer. The service sends each answer to this object as
// the name of what was asked, "|" and a text. A handler hears one answer, and a newer call takes an older one's place.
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
    // For a call that has several answers, each under a name of its own.
    void Await(const std::string& name, Handler handler) { m_handlers[name] = std::move(handler); }

    void Answer(const std::string& message);

protected:
    void OnCreated() override { object().staysAcrossScenes = true; }

private:
    std::map<std::string, Handler> m_handlers;
};

}  // namespace hc
