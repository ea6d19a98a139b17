/*
 * Forwards operations to the phone's voice service, and finds the handler for each response by its
 * name.
 */
#include "client/platform/voice/VoiceSdk.h"

#include "client/common/PhoneServices.h"

namespace hc {

PhoneValue VoiceSdk::Call(const std::string& operation, const std::vector<PhoneValue>& arguments, Handler handler) {
    // Registered before the call, so that even an immediate response finds its handler.
    if (handler) RegisterHandler(operation, std::move(handler));
    return CallPhoneService("Voice", operation, arguments);
}

void VoiceSdk::Answer(const std::string& message) {
    const size_t bar = message.find('|');
    if (bar == std::string::npos) return;
    // The handler is taken out before it runs, so it can register a successor under the same name.
    if (const auto waiting = m_handlers.extract(message.substr(0, bar))) waiting.mapped()(message.substr(bar + 1));
}

}  // namespace hc
