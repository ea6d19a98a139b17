/*
 * Keeps all settings as text in a map, and numbers are parsed again on each read. Open() fills the
 * map from the file. Each later change goes through MarkChanged() to the AutosavedFile, which gets
 * the text to write from the map through a callback.
 */
#include "stage/play/Preferences.h"

#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

namespace {

// The file's lines have the form "key TAB value", so tabs and line ends in a key or value are escaped.
std::string Escape(std::string_view text) {
    std::string line;
    for (const char letter : text) {
        switch (letter) {
            // The backslash is escaped too, so that a backslash followed by "t" in a value isn't
            // read back as a tab.
            case '\\':
                line += "\\\\";
                break;
            case '\t':
                line += "\\t";
                break;
            case '\n':
                line += "\\n";
                break;
            case '\r':
                line += "\\r";
                break;
            default:
                line += letter;
        }
    }
    return line;
}

std::string Unescape(std::string_view line) {
    std::string text;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] != '\\' || i + 1 == line.size()) {
            text += line[i];
            continue;
        }
        // Skips the letter as well, so the second backslash of a pair can't begin another escape.
        // Letters other than t, n and r stand for themselves, which also turns the pair into one
        // backslash.
        const char letter = line[++i];
        text += letter == 't' ? '\t' : letter == 'n' ? '\n' : letter == 'r' ? '\r' : letter;
    }
    return text;
}

std::string TextOf(const OrderedMap<std::string, std::string>& values) {
    std::string content;
    for (const auto& [key, value] : values) content += Escape(key) + '\t' + Escape(value) + '\n';
    return content;
}

}  // namespace

void Preferences::Open(const std::filesystem::path& file) {
    // The callback holds `this` and reads the map when it is called, so it sees the values of that
    // moment.
    m_file.emplace(file, "The settings", [this] { return TextOf(m_values); });
    // Values set before Open() are dropped, not merged with those of the file.
    m_values.Clear();
    const std::string content = m_file->Read().value_or("");
    for (const std::string_view line : Split(content, '\n')) {
        const size_t tab = line.find('\t');
        // The first tab is the separator, since Escape() leaves none in a key. Lines without a tab
        // are skipped, and of two lines with the same key the later one counts. Writing to the map
        // directly avoids marking freshly read values as changed.
        if (tab != line.npos) m_values.InsertOrAssign(Unescape(line.substr(0, tab)), Unescape(line.substr(tab + 1)));
    }
}

int Preferences::GetInt(std::string_view key, int fallback) const {
    const std::string* const value = m_values.Find(key);
    return value ? ParseOr<int>(*value, fallback) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const std::string* const value = m_values.Find(key);
    return value ? ParseOr<float>(*value, fallback) : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
    const std::string* const value = m_values.Find(key);
    return value ? *value : std::string(fallback);
}

void Preferences::SetInt(std::string_view key, int value) {
    SetText(key, Format("{0}", value));
}

void Preferences::SetFloat(std::string_view key, float value) {
    SetText(key, Format("{0}", value));
}

void Preferences::SetText(std::string_view key, std::string_view value) {
    // Setting the same value again doesn't mark the file as changed, so callers may do it often.
    // SetInt() and SetFloat() profit too, as they end up here.
    if (const std::string* const held = m_values.Find(key); held && *held == value) return;
    m_values.InsertOrAssign(std::string(key), std::string(value));
    MarkChanged();
}

void Preferences::Delete(std::string_view key) {
    if (m_values.Erase(key)) MarkChanged();
}

void Preferences::DeleteAll() {
    m_values.Clear();
    MarkChanged();
}

void Preferences::MarkChanged() {
    // Before Open() there is no file to mark, and the change stays in the map alone.
    if (m_file) m_file->MarkChanged();
}

void Preferences::Save() {
    if (m_file) m_file->Save();
}

}  // namespace hc
