// Simulates a phone's services with a script, so that logins, shops and adverts can be tried on a computer:
//
//     <phone>
//         <call service="Shop" function="price" returns="60"/>
//         <call service="Shop" function="buy" with="coins_60">
//             <answer object="ShopListener" function="Bought">receipt for {0}, {1} times</answer>
//         </call>
//     </phone>
//
// The first <call> that matches is used; "with" requires a certain first argument. {0}, {1} and so on stand for the
// arguments, and {unique} for a text that is different each time.
//
// A real phone sends a receipt again until the game has saved it. So an answer with kept="true" is also written to a
// file. A call with repeatsKept="true" sends all kept answers again. A call with releases="true" deletes the kept answer
// whose text equals the call's first argument.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "base/AutosavedFile.h"
#include "stage/device/PhoneBridge.h"

namespace hc {

class ScriptedPhone : public IPhoneServices {
public:
    // Throws FormatError if the script can't be read. Without a file, kept answers last as long as this object.
    explicit ScriptedPhone(const std::string& script, const std::filesystem::path& keptFile = {});

    PhoneValue Call(std::string_view service, std::string_view function,
                    const std::vector<PhoneValue>& arguments) override;

private:
    struct Answer {
        std::string object;
        std::string function;
        std::string text;
        bool isKept = false;
    };
    struct Line {
        std::string service;
        std::string function;
        std::string with;  // the required first argument; empty: any
        PhoneValue result;
        std::vector<Answer> answers;
        bool repeatsKept = false;
        bool releases = false;
    };

    std::string KeptText() const;
    void SaveKept();

    std::vector<Line> m_lines;
    std::vector<Answer> m_kept;
    std::optional<AutosavedFile> m_keptFile;
};

}  // namespace hc
