// Stands between a client and its simulated phone. It records every call, and can answer in place of the phone.
//
//     TestPhone phone;
//     phone.Silence("Adverts.showRewardAd");
//     ...
//     EXPECT_EQ(phone.Heard("Adverts.showRewardAd"), Calls{"0, halfcourt.gold"});
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "stage/device/PhoneBridge.h"

namespace hc {

// Create this object after the client.
class TestPhone : public IPhoneServices {
public:
    using Calls = std::vector<std::string>;
    using Answer = std::function<PhoneValue()>;

    TestPhone() { Attach(); }
    ~TestPhone() override;
    // Takes the phone's place in the client, as the constructor does. Call this again after each start of the client.
    void Attach();

    // Answers a function in place of the phone. With an empty `answer`, the phone answers it again.
    void Replace(const std::string& function, Answer answer) { m_answers[function] = std::move(answer); }
    void Silence(const std::string& function) {
        Replace(function, [] { return PhoneValue(); });
    }
    // Answers all functions for which there is no other answer. If empty, the phone answers them.
    Answer otherwise;
    // Returns the arguments of each call of a function, separated by ", ".
    const Calls& Heard(const std::string& function) { return m_heard[function]; }

    PhoneValue Call(std::string_view service, std::string_view function,
                    const std::vector<PhoneValue>& arguments) override;

private:
    IPhoneServices* m_phone = nullptr;
    std::map<std::string, Answer> m_answers;
    std::map<std::string, Calls> m_heard;
};

}  // namespace hc
