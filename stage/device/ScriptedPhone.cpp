#include "stage/device/ScriptedPhone.h"

#include <pugixml.hpp>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

namespace {

PhoneValue ReadValue(const pugi::xml_attribute& attribute) {
    const std::string_view text = attribute.value();
    if (!attribute) return {};
    if (text == "true" || text == "false") return text == "true";
    if (const auto whole = ParseNumber<int>(text)) return *whole;
    return std::string(text);
}

}  // namespace

ScriptedPhone::ScriptedPhone(const std::string& script) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_string(script.c_str());
    if (!result) throw FormatError(Format("The phone's script can't be read: {0}", result.description()));
    for (const pugi::xml_node call : document.child("phone").children("call")) {
        Line& line = m_lines.emplace_back();
        line.service = call.attribute("service").value();
        line.function = call.attribute("function").value();
        line.with = call.attribute("with").value();
        line.result = ReadValue(call.attribute("returns"));
        for (const pugi::xml_node answer : call.children("answer"))
            line.answers.push_back(
                {answer.attribute("object").value(), answer.attribute("function").value(), answer.child_value()});
    }
}

PhoneValue ScriptedPhone::Call(std::string_view service, std::string_view function,
                               const std::vector<PhoneValue>& arguments) {
    const std::string first = arguments.empty() ? std::string() : PhoneText(arguments.front());
    for (const Line& line : m_lines) {
        if (line.service != service || line.function != function) continue;
        if (!line.with.empty() && line.with != first) continue;
        for (const Answer& answer : line.answers) {
            std::string text = answer.text;
            for (size_t i = 0; i < arguments.size(); ++i)
                text = ReplaceAll(text, Format("{{{0}}}", i), PhoneText(arguments[i]));
            PhoneBridge::Instance().Send(answer.object, answer.function, text);
        }
        return line.result;
    }
    throw MissingError(Format("The phone has no {0}.{1} that takes this.", service, function));
}

}  // namespace hc
