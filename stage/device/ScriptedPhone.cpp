/*
 * Answers calls to a phone's services from an XML script. The constructor turns each call of the
 * script into a Line, and Call takes the first one that fits, fills in its answers' texts, sends
 * them through PhoneBridge and returns the line's fixed result. Kept answers live in m_kept, which
 * SaveKept stores as KeptText's XML and the constructor reads back.
 */
#include "stage/device/ScriptedPhone.h"

#include <pugixml.hpp>
#include <random>
#include <sstream>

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

// A template because Answer is a private type of ScriptedPhone, which this function can't name. It
// reads the script and the kept file alike, so KeptText must write the names that are read here.
template <class Answer>
std::vector<Answer> ReadAnswers(const pugi::xml_node& parent) {
    std::vector<Answer> answers;
    for (const pugi::xml_node answer : parent.children("answer")) {
        answers.push_back({answer.attribute("object").value(), answer.attribute("function").value(),
                           answer.child_value(), answer.attribute("kept").as_bool()});
    }
    return answers;
}

std::string Filled(std::string text, const std::vector<PhoneValue>& arguments) {
    for (size_t i = 0; i < arguments.size(); ++i)
        text = ReplaceAll(text, Format("{{{0}}}", i), PhoneText(arguments[i]));
    // {unique} is filled in once for the whole text, so it is the same everywhere within one
    // answer, but drawn anew for the next.
    std::random_device random;
    return ReplaceAll(text, "{unique}", Format("{0:x8}{1:x8}", uint32_t{random()}, uint32_t{random()}));
}

}  // namespace

ScriptedPhone::ScriptedPhone(const std::string& script, const std::filesystem::path& keptFile) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_string(script.c_str());
    if (!result) throw FormatError(Format("The phone's script can't be read: {0}", result.description()));
    for (const pugi::xml_node call : document.child("phone").children("call")) {
        Line& line = m_lines.emplace_back();
        line.service = call.attribute("service").value();
        line.function = call.attribute("function").value();
        line.with = call.attribute("with").value();
        line.result = ReadValue(call.attribute("returns"));
        line.answers = ReadAnswers<Answer>(call);
        line.repeatsKept = call.attribute("repeatsKept").as_bool();
        line.releases = call.attribute("releases").as_bool();
    }
    if (keptFile.empty()) return;
    m_keptFile.emplace(keptFile, "The phone's store", [this] { return KeptText(); });
    const std::string kept = m_keptFile->Read().value_or("");
    // A missing or unreadable file leaves m_kept empty. Loading frees the script's nodes, which
    // the lines no longer need, as they hold copies of the texts.
    if (document.load_string(kept.c_str())) m_kept = ReadAnswers<Answer>(document.child("kept"));
}

PhoneValue ScriptedPhone::Call(std::string_view service, std::string_view function,
                               const std::vector<PhoneValue>& arguments) {
    const std::string first = arguments.empty() ? std::string() : PhoneText(arguments.front());
    for (const Line& line : m_lines) {
        if (line.service != service || line.function != function) continue;
        if (!line.with.empty() && line.with != first) continue;
        if (line.releases && std::erase_if(m_kept, [&](const Answer& kept) { return kept.text == first; }) > 0)
            SaveKept();
        // Copied after the release and before the loop below adds new answers. So a released
        // answer isn't repeated, and a new one is sent once, not twice.
        std::vector<Answer> answers = line.repeatsKept ? m_kept : std::vector<Answer>();
        for (Answer answer : line.answers) {
            answer.text = Filled(answer.text, arguments);
            answers.push_back(answer);
            if (!answer.isKept) continue;
            m_kept.push_back(answer);
            SaveKept();
        }
        // Sent only after SaveKept has run, and from a local vector, so that a listener which
        // makes another call can't change what this loop reads.
        for (const Answer& answer : answers) PhoneBridge::Instance().Send(answer.object, answer.function, answer.text);
        return line.result;
    }
    throw MissingError(Format("The phone's script has no call {0}.{1} with this argument.", service, function));
}

void ScriptedPhone::SaveKept() {
    if (!m_keptFile) return;
    m_keptFile->MarkChanged();
    m_keptFile->Save();
}

std::string ScriptedPhone::KeptText() const {
    pugi::xml_document document;
    pugi::xml_node all = document.append_child("kept");
    // isKept isn't written, because Call checks it only for answers from the script.
    for (const Answer& kept : m_kept) {
        pugi::xml_node answer = all.append_child("answer");
        answer.append_attribute("object") = kept.object.c_str();
        answer.append_attribute("function") = kept.function.c_str();
        answer.text() = kept.text.c_str();
    }
    std::ostringstream text;
    document.save(text);
    return text.str();
}

}  // namespace hc
