// Calls the services of a phone: accounts, shops, adverts, sharing. We call their functions by name, with numbers and
// texts. An answer that comes later is a text, which is passed to a function of a named scene object:
//
//     PhoneBridge::Instance().Call("Shop", "buy", {"coins_60", 1});
//     ... some frames later, on the object "ShopListener": void Bought(const std::string& receipt)
//
// For a real phone, implement IPhoneServices, and install that before the class Game is created. Otherwise, Game
// installs a script that simulates these services (ScriptedPhone.h), and purchases cost nothing. The end of a Game
// removes the phone. So if the same process creates another Game, install the phone again before that.
#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Singleton.h"

namespace hc {

// An argument or a result of a call. std::monostate means that there is none.
using PhoneValue = std::variant<std::monostate, bool, int, double, std::string>;
// Returns a value as text, which is empty for std::monostate.
std::string PhoneText(const PhoneValue& value);

class IPhoneServices {
public:
    virtual ~IPhoneServices() = default;
    // Throws MissingError if the phone has no such function.
    virtual PhoneValue Call(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments) = 0;
};

class PhoneBridge : public Singleton<PhoneBridge> {
public:
    IPhoneServices* phone = nullptr;  // not owned; without one, calls do nothing

    PhoneValue Call(std::string_view service, std::string_view function, const std::vector<PhoneValue>& arguments = {});

    // Queues a message from the phone until Deliver(). Can be called from any thread.
    void Send(std::string object, std::string function, std::string text);
    // Passes the queued messages to their objects. Main thread only; the window calls this before each frame. A message
    // is logged and dropped if there is no active object of that name, or if none of its components has the function.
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
