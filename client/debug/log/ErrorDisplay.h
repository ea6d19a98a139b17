// The console: shows the log on the screen, behind a button at the left edge. It filters, searches and saves the newest
// lines, shows their stack traces, and has an input field for lines of script. The code that creates it must handle its
// events: `onScript` runs a line of script, and `onPause` pauses the match.
//
// The button at the edge of the screen changes the console's state:
//     hidden  -->  full  <-->  only the log, scrolled to the newest line
// The small button "<" in the first row of the full console hides it.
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

    // --- main thread only. If there is no console, Current() returns nullptr, and set_IsEnabled() does nothing.
    static ErrorDisplay* Current() { return s_current.get(); }
    static bool IsEnabled();
    static void set_IsEnabled(bool isEnabled);

    // Adds a stack trace to the newest entry. May be called from any thread.
    void SupplementLastLogStackTrace(std::string_view stackTrace) { m_list.SupplementLast(stackTrace); }
    void Clear() { m_list.Clear(); }
    const LogList& list() const { return m_list; }
    // Returns the number of the selected search hit, counted from 1, or 0 if none is selected.
    int searchHitIndex() const { return m_searchHitIndex; }

    Event<const std::string&> onScript;  // runs a line of script; if that throws, the line stays in the input field
    Event<bool> onPause;

    ConsoleSettings settings;
    bool hide = true;
    bool enableFunc = false;  // the console also shows its buttons and input fields, not only the log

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
    // Other threads use these when they log.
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
    uint64_t activeLog = 0;  // number of the entry whose stack trace is visible, or 0
    float m_inch = 0;
};

}  // namespace hc
