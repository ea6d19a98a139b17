// Answers in a phone's place, as a script says, so that logins, shops and adverts can be tried on a computer:
//
//     <phone>
//         <call service="Shop" function="price" returns="60"/>
//         <call service="Shop" function="buy" with="coins_60">
//             <answer object="ShopListener" function="Bought">receipt for {0}, {1} times</answer>
//         </call>
//     </phone>
//
// The first call that fits is taken; "with" asks for a certain first argument. {0} and so on stand for the arguments.
#pragma once

#include <string>
#include <vector>

#include "stage/device/PhoneBridge.h"

namespace hc {

class ScriptedPhone : public IPhone {
public:
    // Throws FormatError.
    explicit ScriptedPhone(const std::string& script);

    PhoneValue Call(std::string_view service, std::string_view function,
                    const std::vector<PhoneValue>& arguments) override;

private:
    struct Answer {
        std::string object;
        std::string function;
        std::string text;
    };
    struct Line {
        std::string service;
        std::string function;
        std::string with;  // empty: whatever comes
        PhoneValue result;
        std::vector<Answer> answers;
    };

    std::vector<Line> m_lines;
};

}  // namespace hc
