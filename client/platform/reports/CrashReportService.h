// The way to the service that collects crashes and errors. The first scene starts it, and it stays for the whole run.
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

    // From any thread; they leave with the next frame.
    void ReportScriptException(std::string name, std::string message);
    void ReportException(std::string message);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    struct Report {
        std::string name;  // empty: not of a script
        std::string message;
    };

    std::mutex m_lock;
    std::vector<Report> m_reports;
};

// Some phones keep a report of each crash for the program to find. This hands them on; elsewhere it ends at once.
class CrashReportManager : public Component {
protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
