/*
 * Sorts log lines into tabs and shows them in a window that a gesture switches on and off. Lines
 * may come from any thread, while the window is drawn from the main thread, so both sides take
 * `m_lock` before they use the lists or the pause switch. Each line is stored twice, in the common
 * tab and in its own.
 */
#include "client/debug/log/GuiConsole.h"

#include "client/debug/log/Controls.h"
#include "stage/touch/TouchInput.h"

namespace hc {

namespace {

constexpr float EDGE_X = 50;
constexpr float EDGE_Y = 30;
constexpr float kButtonHeight = 40;
constexpr double kCoolDown = 2;
constexpr const char* kTabNames[] = {"全部", "日志", "错误", "警告"};

}  // namespace

void GuiConsole::LogMsgCallback(std::string_view message, std::string_view stackTrace, LogType type) {
    const bool isError = type == LogType::Error || type == LogType::Exception;
    const Tab own = isError ? kErrors : type == LogType::Warning ? kWarnings : kLogs;
    // Built before the lock is taken, to hold it briefly. Only errors carry their stack trace. A
    // type without a tab of its own, such as Assert, is stored as a plain Log and gets that
    // colour.
    const LogData data = {
        isError && !stackTrace.empty() ? Format("{0}\n{1}", message, stackTrace) : std::string(message),
        own == kLogs ? LogType::Log : type};
    const std::lock_guard guard(m_lock);
    // Lines that arrive during a pause are dropped, not kept for later.
    if (m_bPauseLog) return;
    for (std::deque<LogData>& list : m_lists) {
        if (list.size() >= MAX_LOG) list.pop_front();
    }
    m_lists[kAll].push_back(data);
    m_lists[own].push_back(data);
}

size_t GuiConsole::CountOf(Tab tab) const {
    const std::lock_guard guard(m_lock);
    return m_lists[tab].size();
}

void GuiConsole::OnUpdate(const StageTime& time) {
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    if (touches.size() < 2 || touches[0].phase != TouchPhase::Moved || touches[1].phase != TouchPhase::Moved) return;
    // A drag lasts many frames and would switch the window in each of them. After a switch at 10
    // s, the next one is possible only after 12 s.
    if (time.realNow - CoolDown_ <= kCoolDown) return;
    Visible = !Visible;
    CoolDown_ = time.realNow;
}

void GuiConsole::OnWindow() {
    if (!Visible) return;
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    ImGui::SetNextWindowPos({EDGE_X, EDGE_Y});
    ImGui::SetNextWindowSize({screen.x - 2 * EDGE_X, screen.y - 2 * EDGE_Y});
    ImGui::Begin("GuiConsole", nullptr, controls::kBare | ImGuiWindowFlags_NoBringToFrontOnFocus);
    if (ImGui::BeginTabBar("Kinds")) {
        // Held while the lines are drawn. Nothing in this block may log on this thread, since
        // LogMsgCallback() would wait for the same lock for ever.
        const std::lock_guard guard(m_lock);
        for (int tab = 0; tab < kTabs; ++tab) {
            if (!ImGui::BeginTabItem(kTabNames[tab])) continue;
            if (!m_lists[tab].empty()) DrawLines(m_lists[tab]);
            ImGui::EndTabItem();
        }
        ImGui::EndTabBar();
    }
    ImGui::End();
}

// The caller must hold `m_lock`, since the buttons change the guarded members.
void GuiConsole::DrawLines(const std::deque<LogData>& list) {
    ImGui::BeginChild("Lines", {0, -kButtonHeight - ImGui::GetStyle().ItemSpacing.y});
    for (const LogData& data : list) controls::Text(data.str, tints::Of(data.type));
    ImGui::EndChild();
    // Empties the lists of all tabs, including the one behind `list`, so it must come after the
    // loop.
    if (ImGui::Button("清除", {2 * kButtonHeight, kButtonHeight})) m_lists = {};
    ImGui::SameLine(0, 10);
    if (ImGui::Button("暂停", {2 * kButtonHeight, kButtonHeight})) m_bPauseLog = !m_bPauseLog;
}

}  // namespace hc
