#include "base/Name.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace hc {

namespace {

struct NameTable {
    std::mutex lock;
    std::deque<std::string> texts{std::string()};  // a deque, because it never moves its elements
    std::unordered_map<std::string_view, uint32_t> ids{{std::string_view(), 0}};
};

// Never destroyed: constants of other files may be read while the program ends.
NameTable& Table() {
    static NameTable& table = *new NameTable;
    return table;
}

}  // namespace

Name::Name(std::string_view text) {
    NameTable& table = Table();
    const std::lock_guard guard(table.lock);
    const auto known = table.ids.find(text);
    if (known != table.ids.end()) {
        m_id = known->second;
        return;
    }
    m_id = static_cast<uint32_t>(table.texts.size());
    table.ids.emplace(table.texts.emplace_back(text), m_id);
}

const std::string& Name::text() const {
    NameTable& table = Table();
    const std::lock_guard guard(table.lock);
    return table.texts[m_id];
}

}  // namespace hc
