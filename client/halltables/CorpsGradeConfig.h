// The grades of clubs, and the awards of each grade: for the club's parties, for its tasks, and for its members'
// sign-ins.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct CorpsGrade {
    uint32_t grade = 0;
    Amounts party_awards_num, task_awards_num, sign_awards_num;
};

class CorpsGradeConfig : public ConfigBase {
public:
    CorpsGradeConfig();

    // These return nullptr, and log a warning, for a grade without a row.
    const Amounts* GetCorpsPartyAwardsByGrade(uint32_t grade) const {
        return Awards(grade, &CorpsGrade::party_awards_num);
    }
    const Amounts* GetCorpsTaskAwardsByGrade(uint32_t grade) const {
        return Awards(grade, &CorpsGrade::task_awards_num);
    }
    const Amounts* GetCorpsSignAwardsByGrade(uint32_t grade) const {
        return Awards(grade, &CorpsGrade::sign_awards_num);
    }

    std::vector<CorpsGrade> CorpsGradeInfos;

private:
    void Read(std::string_view text);
    const Amounts* Awards(uint32_t grade, Amounts CorpsGrade::*member) const;
};

}  // namespace hc
