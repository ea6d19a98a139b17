// Reports crashes and errors to the service that collects them. The first scene creates this object, which stays until
// the program ends.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "client/common/ComponentSingleton.h"
#include "client/common/SDKDefine.h"

namespace hc {

class CrashReportService : public ComponentSingleton<CrashReportService> {
public:
    void Init() override;
    void SetChannel(SDKDefine::ShowPat store) const;

    // Both can be called from any thread. The reports are sent with the next frame.
    void ReportScriptException(std::string name, std::string message);
    void ReportException(std::string message);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    struct Report {
        std::string name;  // empty for ReportException()
        std::string message;
    };

    std::mutex m_lock;
    std::vector<Report> m_reports;
};

// Forwards the reports that some phones keep of each crash. On other devices, this component destroys its object as
// soon as it is created.
class CrashReportManager : public Component {
protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
