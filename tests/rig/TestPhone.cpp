/*
 * Takes the place of the phone in the bridge, notes the arguments of each call, and passes on the
 * calls for which the test has no answer.
 */
#include "tests/rig/TestPhone.h"

#include <utility>

#include "base/Format.h"

namespace hc {

TestPhone::~TestPhone() {
    PhoneBridge* const bridge = PhoneBridge::Existing();
    if (bridge && bridge->phone == this) bridge->phone = m_phone;
}

void TestPhone::Attach() {
    // If it is attached already, it must not store itself as the phone, or Call() would call
    // itself without end.
    if (PhoneBridge::Instance().phone != this) m_phone = std::exchange(PhoneBridge::Instance().phone, this);
}

PhoneValue TestPhone::Call(std::string_view service, std::string_view function,
                           const std::vector<PhoneValue>& arguments) {
    const std::string name = Format("{0}.{1}", service, function);
    std::string& heard = m_heard[name].emplace_back();
    for (size_t i = 0; i < arguments.size(); ++i) heard += (i == 0 ? "" : ", ") + PhoneText(arguments[i]);
    if (const Answer& answer = m_answers[name] ? m_answers[name] : otherwise) return answer();
    return m_phone->Call(service, function, arguments);
}

}  // namespace hc
