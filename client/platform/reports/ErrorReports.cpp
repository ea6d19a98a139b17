#include "client/platform/reports/ErrorReports.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "client/platform/LoginManager.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

constexpr bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

constexpr bool IsPartOfName(char c) {
    return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// Returns the message without its numbers. So an error counts as the same if only a time, an id or a memory address
// differs. Keeps digits in names, and the line numbers of scripts.
std::string KeyOf(std::string_view message) {
    const std::string_view text = Trim(message);
    std::string kept;
    for (size_t i = 0; i < text.size();) {
        const bool isInName = i > 0 && IsPartOfName(text[i - 1]);
        if (!IsDigit(text[i]) || isInName || kept.ends_with(".lua:")) {
            kept += text[i++];
        } else {
            while (i < text.size() && (IsPartOfName(text[i]) || text[i] == '.')) ++i;
        }
    }
    return kept;
}

// Removes e-mail addresses, and from web addresses the part that may contain a login. Cuts the device's id, as the log
// does. Also removes the id with which the player has logged in, because some servers need nothing else.
std::string WithoutSecrets(std::string_view text) {
    std::string kept;
    while (!text.empty()) {
        const size_t length = std::min(text.find_first_of(" \t\r\n\""), text.size());
        std::string_view word = text.substr(0, length);
        if (word.find("://") != word.npos) word = word.substr(0, word.find_first_of("?#"));
        const bool hasMailAddress = word.find('@') != word.npos || word.find("%40") != word.npos;
        kept += hasMailAddress ? "*" : word;
        kept += text.substr(length, 1);
        text.remove_prefix(std::min(length + 1, text.size()));
    }
    kept = Device::Instance().WithoutId(kept);
    const SDKManager::LoginManager* const login = SDKManager::LoginManager::Existing();
    return login && !login->open_id.empty() ? ReplaceAll(kept, login->open_id, "*") : kept;
}

}  // namespace

void ErrorReports::Add(std::string_view name, std::string_view message) {
    const std::lock_guard guard(m_lock);
    m_known.insert(KeyOf(message));
    m_new.push_back({std::string(name), std::string(message)});
}

void ErrorReports::OnLog(std::string_view message, std::string_view stackTrace, LogType type) {
    if (!IsError(type)) return;
    const std::lock_guard guard(m_lock);
    if (m_known.size() >= kMost || !m_known.insert(KeyOf(message)).second) return;
    m_new.push_back(
        {std::string(EnumName(type)), Format(stackTrace.empty() ? "{0}" : "{0}\n{1}", message, stackTrace)});
}

std::vector<ErrorReports::Report> ErrorReports::Take() {
    std::unique_lock guard(m_lock);
    std::vector<Report> reports = std::exchange(m_new, {});
    guard.unlock();
    for (Report& report : reports) report.text = WithoutSecrets(report.text);
    return reports;
}

}  // namespace hc
