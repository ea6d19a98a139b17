// Functions that return a pointer to the first matching element of a list, or nullptr if there is none.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>

namespace hc {

template <class List, class Fits>
auto* FindIf(List& list, Fits fits) {
    const auto at = std::ranges::find_if(list, fits);
    return at == std::ranges::end(list) ? nullptr : std::addressof(*at);
}

// Example: FindBy(mails, &MailInfo::id, 7)
template <class List, class Member, class Value>
auto* FindBy(List& list, Member member, const Value& value) {
    return FindIf(list, [&](const auto& element) { return std::invoke(member, element) == value; });
}

}  // namespace hc
