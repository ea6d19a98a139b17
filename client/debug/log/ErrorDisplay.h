// The log on the screen, behind a button at its left edge. It filters, searches and saves the newest lines, shows their
// traces, and takes lines of script. Running those, and pausing the match, is left to whoever makes it.
//
//     hidden  --edge-->  full  <--edge-->  only the log, which follows its newest line;    full  --"<"-->  hidden
#pragma once

#include <atomic>
#include <string>

#include "base/Event.h"
#include "client/debug/log/ConsoleSettings.h"
#include "client/debug/log/LogList.h"
#include "stage/maths/Colour.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class ErrorDisplay : public DeveloperWindow, private ILogListener {
public:
    static constexpr size_t maxCount = 500;

    // --- these do nothing without a console. Main thread.
    static ErrorDisplay* Current() { return s_current.get(); }
    static bool IsEnabled();
    static void set_IsEnabled(bool isEnabled);

    // To the newest entry. From any thread.
    void SupplementLastLogStackTrace(std::string_view stackTrace) { m_list.SupplementLast(stackTrace); }
    void Clear() { m_list.Clear(); }
    const LogList& list() const { return m_list; }
    // Counts the matches of the search from 1; 0: none is marked.
    int searchHitIndex() const { return m_searchHitIndex; }

    Event<const std::string&> onScript;  // may throw: the line then stays in its field
    Event<bool> onPause;

    ConsoleSettings settings;
    bool hide = true;
    bool enableFunc = false;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFixedStep(const StageTime& time) override { ++m_fixedSteps; }
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;

    void OpenFunctions(bool isOpen);
    void DrawEdge();
    void DrawBox();
    void DrawFunctionRow();
    void DrawFilterRows();
    void DrawScriptRow();
    void DrawKindRow();
    void DrawSearch();
    void DrawEntries();
    void DrawEntry(const LogList::Log& entry, const Colour& colour);

    bool IsShown(const LogList::Log& entry) const;
    void RunScript();
    void Save() const;

    static inline Ref<ErrorDisplay> s_current;

    LogList m_list{maxCount};
    // What other threads touch when they log.
    std::atomic<bool> frozen = false;
    std::atomic<bool> m_hasNewError = false;
    std::atomic<int32_t> m_frames = 0;
    std::atomic<int32_t> m_fixedSteps = 0;

    bool enableFilter = true;
    bool enableScript = false;
    bool showScriptHistory = false;
    std::string scriptText;
    std::string m_searchText;
    int m_searchHitIndex = 0;
    bool m_scrollsToHit = false;
    uint64_t activeLog = 0;  // the number of the entry whose trace is open
    float m_inch = 0;
};

}  // namespace hc
