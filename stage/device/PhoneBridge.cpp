/*
 * Passes calls to the installed phone and brings its later answers back to scene objects. Call
 * runs at once in the caller's thread, whereas Send only stores a message, which waits until
 * Deliver looks up its object by name. The mutex protects just this queue, not the pointer to the
 * phone.
 */
#include "stage/device/PhoneBridge.h"

#include "base/Debug.h"
#include "stage/objects/World.h"

namespace hc {

std::string PhoneText(const PhoneValue& value) {
    return std::visit(
        [](const auto& held) -> std::string {
            using T = std::decay_t<decltype(held)>;
            if constexpr (std::is_same_v<T, std::monostate>) {
                return {};
            } else if constexpr (std::is_same_v<T, bool>) {
                return held ? "true" : "false";
            } else {
                return Format("{0}", held);
            }
        },
        value);
}

PhoneValue PhoneBridge::Call(std::string_view service, std::string_view function,
                             const std::vector<PhoneValue>& arguments) {
    return phone ? phone->Call(service, function, arguments) : PhoneValue();
}

void PhoneBridge::Send(std::string object, std::string function, std::string text) {
    const std::lock_guard lock(m_mutex);
    m_messages.push_back({std::move(object), std::move(function), std::move(text)});
}

void PhoneBridge::Deliver() {
    std::vector<Message> messages;
    {
        // Holds the lock only for the swap. A receiver may thus call Send without a deadlock, and
        // its message waits for the next Deliver.
        const std::lock_guard lock(m_mutex);
        messages.swap(m_messages);
    }
    for (const Message& message : messages) {
        // Caught for each message, so that one failing receiver doesn't cost the others theirs.
        try {
            SceneObject* const object = World::Instance().Find(message.object);
            if (!object || object->CallAll(message.function, {message.text}) == 0)
                Debug::LogWarningFormat("The phone's message for {0}.{1} has no receiver.", message.object,
                                        message.function);
        } catch (const std::exception& exception) {
            Debug::LogException(exception);
        }
    }
}

}  // namespace hc
