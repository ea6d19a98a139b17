// Stands between a client and its scripted phone: it notes every call, and may answer some in the phone's place.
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

// Make it after the client.
class TestPhone : public IPhoneServices {
public:
    using Calls = std::vector<std::string>;
    using Answer = std::function<PhoneValue()>;

    TestPhone() { Attach(); }
    ~TestPhone() override;
    // Again after each start of the client.
    void Attach();

    // An empty answer gives the function back to the phone.
    void Replace(const std::string& function, Answer answer) { m_answers[function] = std::move(answer); }
    void Silence(const std::string& function) {
        Replace(function, [] { return PhoneValue(); });
    }
    // For all functions that have no other.
    Answer otherwise;
    // The arguments of each call, with ", " between them.
    const Calls& Heard(const std::string& function) { return m_heard[function]; }

    PhoneValue Call(std::string_view service, std::string_view function,
                    const std::vector<PhoneValue>& arguments) override;

private:
    IPhoneServices* m_phone = nullptr;
    std::map<std::string, Answer> m_answers;
    std::map<std::string, Calls> m_heard;
};

}  // namespace hc
