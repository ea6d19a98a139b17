// The way to the services of a phone: accounts, shops, adverts, sharing. We call their functions by name, with numbers
// and texts; what they have to say later comes back as a text for a named object and one of its functions.
//
//     PhoneBridge::Instance().Call("Shop", "buy", {"coins_60", 1});
//     ... some frames later, on the object "ShopListener": void Bought(const std::string& receipt)
//
// Who answers depends on the device; on a computer it is a script (ScriptedPhone.h).
#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Singleton.h"

namespace hc {

// What goes through the bridge, both ways; the first stands for nothing at all.
using PhoneValue = std::variant<std::monostate, bool, int, double, std::string>;
std::string PhoneText(const PhoneValue& value);

class IPhoneServices {
public:
    virtual ~IPhoneServices() = default;
    // Throws MissingError when it has no such function.
    virtual PhoneValue Call(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments) = 0;
};

class PhoneBridge : public Singleton<PhoneBridge> {
public:
    IPhoneServices* phone = nullptr;  // not owned; without one, calls do nothing

    PhoneValue Call(std::string_view service, std::string_view function, const std::vector<PhoneValue>& arguments = {});

    // For the phone, from any thread.
    void Send(std::string object, std::string function, std::string text);
    // Hands out what has come, on the main thread; the window does it before each frame. A message for an object that
    // is gone, or that has no such function, is logged and dropped.
    void Deliver();

private:
    struct Message {
        std::string object;
        std::string function;
        std::string text;
    };

    std::mutex m_mutex;
    std::vector<Message> m_messages;
};

}  // namespace hc
