#include "tools/datacheck/package/CheckTranslations.h"

#include <algorithm>
#include <regex>
#include <set>

#include "base/Text.h"
#include "tools/datacheck/checks/CheckSequence.h"
#include "tools/datacheck/package/Package.h"

namespace hc::datacheck {

namespace {

using Parts = std::set<std::string>;

Parts Matches(const std::string& text, const std::regex& pattern) {
    return {std::sregex_token_iterator(text.begin(), text.end(), pattern), std::sregex_token_iterator()};
}

// Returns the first placeholder of a text that its translation lacks; empty if there is none. A translation may leave
// out the player's name, and may write a number in another way, such as {0:D2} instead of {0}.
std::string MissingPlaceholder(const std::string& text, const std::string& translation) {
    // Some scripts format texts such as "%s%s" and "%d%%". These only seem to have a placeholder between percent signs.
    static const std::regex kCertain(R"(\{\d+(?=[,:}])|%[A-Za-z_]+%(?![A-Za-z%]|\.?\d))");
    static const std::regex kPossible(R"(\{\d+(?=[,:}])|%[A-Za-z_]+%)");
    const Parts kept = Matches(translation, kPossible);
    for (const std::string& part : Matches(text, kCertain)) {
        if (part != "%self%" && !kept.contains(part)) return part.starts_with('{') ? part + '}' : part;
    }
    return "";
}

// Returns the buttons in a hint such as "Move,90&Shoot,Tap now".
Parts ButtonsIn(std::string_view hint) {
    Parts buttons;
    for (const std::string_view piece : Split(hint, '&')) buttons.emplace(Trim(piece.substr(0, piece.find(','))));
    return buttons;
}

std::string MissingButton(const std::string& hint, const std::string& translation) {
    const Parts kept = ButtonsIn(translation);
    for (const std::string& button : ButtonsIn(hint)) {
        if (!kept.contains(button)) return button;
    }
    return "";
}

}  // namespace

void CheckTranslations(Package& package) {
    const auto& languages = package.languages();
    if (languages.empty()) return;
    auto original = std::ranges::find(languages, "conststring_en.txt", &std::pair<std::string, LanguageTexts>::first);
    if (original == languages.end()) original = languages.begin();

    const SourceTable steps = package.TableOf("PracticeStep"), ruleSteps = package.TableOf("PracticeRuleStep");
    std::set<std::string_view> hints = IdsIn(steps, {"hint"});
    hints.merge(IdsIn(ruleSteps, {"hint"}));

    for (const auto& [file, texts] : languages) {
        const SourceTable table = package.TableOf(file.substr(0, file.find('.')));
        for (const auto& [key, text] : texts) {
            const std::string* const source = original->second.Find(key);
            if (!source) continue;
            const auto missing = hints.contains(key) ? MissingButton : MissingPlaceholder;
            if (const std::string part = missing(*source, text); !part.empty()) {
                package.report.Add(table.At("name", key, {}), "The text {0} must contain \"{1}\", as in {2}.", key,
                                   part, original->first);
            } else if (const std::string extra = missing(text, *source); !extra.empty()) {
                package.report.Add(table.At("name", key, {}), "The text {0} contains \"{1}\", but not in {2}.", key,
                                   extra, original->first);
            }
        }
    }
}

}  // namespace hc::datacheck
