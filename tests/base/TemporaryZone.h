// Sets the process's time zone until this object is destroyed. The zone is given as a rule, such as "CST-8", because a
// name would need a package that not every machine has.
#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

namespace hc {

class TemporaryZone {
public:
    explicit TemporaryZone(const char* rule) {
        if (const char* const usual = std::getenv(kSetting)) m_usual = usual;
        setenv(kSetting, rule, 1);
        tzset();
    }
    ~TemporaryZone() {
        m_usual ? setenv(kSetting, m_usual->c_str(), 1) : unsetenv(kSetting);
        tzset();
    }
    TemporaryZone(const TemporaryZone&) = delete;
    TemporaryZone& operator=(const TemporaryZone&) = delete;

private:
    static constexpr const char* kSetting = "TZ";

    std::optional<std::string> m_usual;
};

}  // namespace hc
