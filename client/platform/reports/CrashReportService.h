// Sends the collected error reports (see ErrorReports.h) to the crash service. The first scene creates this object,
// which stays until the program ends.
#pragma once

#include <set>
#include <string>

#include "client/common/ComponentSingleton.h"
#include "client/common/SDKDefine.h"

namespace hc {

class CrashReportService : public ComponentSingleton<CrashReportService> {
public:
    void Init() override;
    void SetChannel(SDKDefine::ShowPat store) const;

protected:
    void OnUpdate(const StageTime& time) override;
};

// Forwards the reports that some phones keep of each crash. On other devices, this component destroys its object as
// soon as it is created.
class CrashReportManager : public Component {
protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    std::string m_lastRead;                // the phone's last list that wasn't empty
    std::set<std::string> m_knownReports;  // all reports of this run
};

}  // namespace hc
