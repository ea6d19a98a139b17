/*
 * Collects log lines from any thread and draws them on the main thread as a console. OnLog() only
 * adds to the list and sets a flag; OnUpdate() later reacts to the flag, and OnWindow() draws the
 * list. `hide` and `enableFunc` decide how much is drawn and whether the console or the game gets
 * the touches. Buttons act at once, in the middle of drawing, so the drawing methods must cope
 * with state that changes between two rows.
 */
#include "client/debug/log/ErrorDisplay.h"

#include <imgui.h>
// Must come after imgui.h:
#include <imgui_stdlib.h>

#include <algorithm>
#include <utility>

#include "base/Files.h"
#include "base/LocalTime.h"
#include "client/debug/log/Controls.h"
#include "client/ui/CatchAndLog.h"
#include "stage/device/Device.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/TouchInput.h"
#include "stage/touch/UICamera.h"

namespace hc {

namespace {

// Sizes in inches.
constexpr float kEdgeWidth = 0.16f;
constexpr float kRowHeight = 0.18f;
constexpr float kSmallWidth = 0.18f;
constexpr float kScriptButtonWidth = 0.2f;
constexpr float kMiddleWidth = 0.32f;
constexpr float kSearchButtonWidth = 0.5f;
constexpr float kScrollBarWidth = 0.1f;

constexpr int kFiltersInRow = 3;

}  // namespace

// ---- creation and destruction

void ErrorDisplay::OnCreated() {
    // The first console stays, and a later one destroys itself before it touches the settings or
    // `s_current`.
    if (s_current) return object().Destroy();
    s_current = this;
    object().staysAcrossScenes = true;
    settings.Load({"print(collectgarbage('count'))"});
}

void ErrorDisplay::OnEnabled() {
    // A second console that is about to be destroyed must not listen too.
    if (Current() == this) LoggerCoreAdapter::AddListener(*this);
}

void ErrorDisplay::OnDisabled() {
    LoggerCoreAdapter::RemoveListener(*this);
    // Hides the console's buttons and input fields. Otherwise the game's screens would still get no touches.
    if (enableFunc) OpenFunctions(false);
}

bool ErrorDisplay::IsEnabled() {
    return s_current && s_current->enabled();
}

void ErrorDisplay::set_IsEnabled(bool isEnabled) {
    if (s_current) s_current->set_enabled(isEnabled);
}

// May run on any thread, so it touches only atomics and the list. A line logged in frame 120 after
// 96 fixed steps starts with the time of day, then "-120 96)". While the console is frozen, lines
// are dropped for good, and errors don't pause the match.
void ErrorDisplay::OnLog(std::string_view message, std::string_view stackTrace, LogType type) {
    if (frozen) return;
    m_list.Add(type, Format("({0}-{1} {2}) {3}", LocalTimeOfDay(), m_frames.load(), m_fixedSteps.load(), message),
               stackTrace);
    if (IsError(type)) m_hasNewError = true;
}

void ErrorDisplay::OnUpdate(const StageTime&) {
    if (controls::IsShortcutPressed(Key::C)) Clear();
    // The flag is cleared even if the switch is off. Otherwise, turning on "Error Pause" later
    // would pause the match for an old error. The event is raised here, not in OnLog(), to keep it
    // on the main thread.
    if (m_hasNewError.exchange(false) && settings.errorPause) onPause(true);
    ++m_frames;
}

// ---- commands

// Shows or hides the console's buttons and input fields. While they are visible, the game's screens get no touches.
void ErrorDisplay::OpenFunctions(bool isOpen) {
    enableFunc = isOpen;
    // Closing leaves `hide` alone, so the button at the edge goes back to the plain log, not to
    // the hidden state.
    if (isOpen) hide = false;
    if (UICamera* const widgets = UICamera::Current()) widgets->set_enabled(!isOpen);
}

// Errors depend only on their own switch: filters never hide them. Other lines need both their
// switch and, if filters are enabled, a pass from LogList::Passes().
bool ErrorDisplay::IsShown(const LogList::Log& entry) const {
    if (IsError(entry.type)) return settings.showError;
    const bool isWanted = entry.type == LogType::Log ? settings.showLog : settings.showWarning;
    return isWanted && (!enableFilter || LogList::Passes(entry, settings.filters));
}

void ErrorDisplay::RunScript() {
    // If the text has nothing but spaces and line breaks, the search returns npos. npos + 1 is 0,
    // so the whole text is erased.
    scriptText.erase(scriptText.find_last_not_of("\r\n ") + 1);
    try {
        onScript(scriptText);
    } catch (const std::exception& exception) {
        return Debug::LogException(exception);
    }
    // Reached only if the script didn't throw. The exchange moves the line into the history and
    // empties the input field in one step.
    settings.Remember(std::exchange(scriptText, {}));
    settings.Store();
}

// Writes just the lines that the console would show now, with the same switches and filters. The
// text is complete before the success message is logged, so the file doesn't contain that message.
void ErrorDisplay::Save() const {
    std::string text;
    if (enableFilter) {
        text = "Filters: ";
        for (const std::string& filter : settings.filters) text += filter + ", ";
        text += "\n\n";
    }
    for (const LogList::Log& entry : m_list.logs()) {
        if (IsShown(entry)) text += Format("{0}\n{1}\n\n", entry.log, entry.stackTrace);
    }
    const std::filesystem::path file = Device::Instance().folder() / LocalTimeText("%Y-%m-%d(%H.%M.%S).log");
    CatchAndLog([&] {
        WriteFile(file, text);
        Debug::LogFormat("Save log to file: {0}", file.string());
    });
}

// ---- drawing

void ErrorDisplay::OnWindow() {
    m_list.Collect();
    // Must be set before anything is drawn, since the sizes below are multiples of it. It is
    // measured in each frame, so the console follows a change of the screen's size.
    m_inch = controls::Inch();
    DrawEdge();
    if (!hide) DrawBox();
}

// Is also drawn while the console is hidden, since this button is the way to bring it back.
void ErrorDisplay::DrawEdge() {
    const ImVec2 size = {kEdgeWidth * m_inch, ImGui::GetIO().DisplaySize.y};
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(size);
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    ImGui::Begin("Console edge", nullptr, controls::kBare | ImGuiWindowFlags_NoBackground);
    // Begin() has already read the padding, so it can be restored here. Without the zero padding,
    // the button wouldn't fill the window.
    ImGui::PopStyleVar();
    // ImGui makes the button's identity only from "###Edge", so it stays the same button when its
    // arrow changes.
    if (ImGui::Button(enableFunc ? "<###Edge" : ">###Edge", size)) OpenFunctions(!enableFunc);
    ImGui::End();
}

void ErrorDisplay::DrawBox() {
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    ImGui::SetNextWindowPos({kEdgeWidth * m_inch, 0});
    ImGui::SetNextWindowSize({screen.x * 0.9f, screen.y});
    ImGui::SetNextWindowBgAlpha(enableFunc ? 0.9f : 0.5f);
    // Without its buttons, the console takes no input, so touches pass through the log to the
    // game.
    ImGui::Begin("Console", nullptr, controls::kBare | (enableFunc ? 0 : ImGuiWindowFlags_NoInputs));
    if (enableFunc) {
        // Pads the controls to the height of a row. With 160 pixels per inch and a font of 13,
        // that is (28.8 - 13) / 2 = 7.9. A font taller than the row gets no padding.
        const float margin = std::max((kRowHeight * m_inch - ImGui::GetFontSize()) / 2, 0.0f);
        ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {margin, margin});
        DrawFunctionRow();
        if (enableFilter) DrawFilterRows();
        if (enableScript) DrawScriptRow();
        DrawKindRow();
        // Stays in the same block as the push, since the "<" button may have reset `enableFunc` by
        // now.
        ImGui::PopStyleVar();
    }
    DrawEntries();
    ImGui::End();
}

void ErrorDisplay::DrawFunctionRow() {
    if (ImGui::Button("Add Filter")) settings.filters.emplace_back();
    ImGui::SameLine();
    controls::Toggle("Enable Filter", enableFilter);
    ImGui::SameLine();
    if (ImGui::Button("Clear")) Clear();
    ImGui::SameLine();
    // ImGui needs a plain bool, so a copy of the atomic is switched and written back after a
    // click.
    if (bool isFrozen = frozen; controls::Toggle("Frozen", isFrozen)) frozen = isFrozen;
    ImGui::SameLine();
    if (controls::Toggle("Error Pause", settings.errorPause)) {
        settings.Store();
        // Turning the switch off also ends a pause, as no later error would do so.
        if (!settings.errorPause) onPause(false);
    }
    ImGui::SameLine();
    controls::Toggle("Script", enableScript);
    ImGui::SameLine();
    if (ImGui::Button("Save")) Save();
    ImGui::SameLine();
    if (ImGui::Button("<", {kSmallWidth * m_inch, 0})) {
        OpenFunctions(false);
        hide = true;
    }
}

void ErrorDisplay::DrawFilterRows() {
    const float button = kSmallWidth * m_inch;
    // A row holds three fields, each with a button. With 960 pixels, buttons of 30 and a spacing
    // of 8, a field gets 320 - 30 - 16 = 274.
    const float field = ImGui::GetContentRegionAvail().x / kFiltersInRow - button - 2 * ImGui::GetStyle().ItemSpacing.x;
    std::vector<std::string>& filters = settings.filters;
    for (int i = 0; i < std::ssize(filters); ++i) {
        if (i % kFiltersInRow != 0) ImGui::SameLine();
        ImGui::SetNextItemWidth(field);
        if (ImGui::InputText(Format("##Filter{0}", i).c_str(), &filters[i])) settings.Store();
        ImGui::SameLine();
        if (ImGui::Button(Format("X##Filter{0}", i).c_str(), {button, 0})) {
            filters.erase(filters.begin() + i);
            // The erased filter shifts the indices of those behind it, so drawing stops here. The
            // rest appear again in the next frame.
            return settings.Store();
        }
    }
}

void ErrorDisplay::DrawScriptRow() {
    const float button = kScriptButtonWidth * m_inch;
    ImGui::AlignTextToFramePadding();
    controls::Text("Script:");
    ImGui::SameLine();
    // A negative width leaves that much room at the right, here for the buttons "E" and "H".
    ImGui::SetNextItemWidth(-2 * (button + ImGui::GetStyle().ItemSpacing.x));
    ImGui::InputText("##Script", &scriptText);
    // Must directly follow the input field, since it asks about the last item. The field also
    // loses its focus through a click elsewhere, so the Return key is checked too.
    const bool isReturned = ImGui::IsItemDeactivated() && TouchInput::Instance().WentDown(Key::Return);
    ImGui::SameLine();
    // The button comes first in the condition, so that it is drawn even when Return was pressed.
    if (ImGui::Button("E", {button, 0}) || isReturned) RunScript();
    ImGui::SameLine();
    controls::Toggle("H", showScriptHistory, button);
    if (!showScriptHistory) return;
    for (const std::string& line : settings.scriptHistory) {
        // Only copies the line into the field, so it can be edited before it is run.
        if (ImGui::Selectable(line.c_str())) scriptText = line;
    }
}

void ErrorDisplay::DrawKindRow() {
    const auto kind = [this](std::string_view letter, int count, bool& isShown, LogType type) {
        // Gives "L12###KindL". The part after ### keeps the button's identity while the count
        // grows; otherwise a line that arrives between press and release would swallow the click.
        const std::string label = Format("{0}{1}###Kind{0}", letter, count);
        if (controls::Toggle(label.c_str(), isShown, kMiddleWidth * m_inch, tints::Of(type))) settings.Store();
        ImGui::SameLine();
    };
    const int errors =
        m_list.CountOf(LogType::Error) + m_list.CountOf(LogType::Assert) + m_list.CountOf(LogType::Exception);
    kind("L", m_list.CountOf(LogType::Log), settings.showLog, LogType::Log);
    kind("W", m_list.CountOf(LogType::Warning), settings.showWarning, LogType::Warning);
    kind("E", errors, settings.showError, LogType::Error);
    DrawSearch();
}

void ErrorDisplay::DrawSearch() {
    const auto goTo = [this](int hit) {
        m_searchHitIndex = hit;
        m_scrollsToHit = true;
    };
    const float small = kSmallWidth * m_inch;
    const float wide = kSearchButtonWidth * m_inch;
    controls::Text("Find:");
    ImGui::SameLine();
    ImGui::SetNextItemWidth(-(small + 2 * wide + 3 * ImGui::GetStyle().ItemSpacing.x));
    if (ImGui::InputText("##Find", &m_searchText)) goTo(1);
    ImGui::SameLine();
    if (ImGui::Button("X", {small, 0})) m_searchText.clear();
    ImGui::SameLine();
    // Going back from the first hit selects 0, which means no hit. "Next" may go past the last
    // hit, which DrawEntries() corrects after it has counted the matches.
    if (ImGui::Button("Prev", {wide, 0})) goTo(std::max(m_searchHitIndex - 1, 0));
    ImGui::SameLine();
    if (ImGui::Button("Next", {wide, 0})) goTo(m_searchHitIndex + 1);
}

void ErrorDisplay::DrawEntries() {
    ImGui::PushStyleVar(ImGuiStyleVar_ScrollbarSize, kScrollBarWidth * m_inch);
    ImGui::BeginChild("Entries", {0, 0}, false, ImGuiWindowFlags_HorizontalScrollbar);
    // Scrolls for one frame per request, so the user can scroll away from the hit afterwards.
    const bool scrolls = std::exchange(m_scrollsToHit, false);
    int matches = 0;
    for (const LogList::Log& entry : m_list.logs()) {
        if (!IsShown(entry)) continue;
        const bool isMatch = !m_searchText.empty() && entry.log.find(m_searchText) != std::string::npos;
        // Counts only shown entries, so a hit's number changes with the switches and filters.
        const bool isHit = isMatch && ++matches == m_searchHitIndex;
        DrawEntry(entry, isHit ? tints::kMagenta : tints::Of(entry.type));
        if (isHit && scrolls) ImGui::SetScrollHereY(0.4f);
    }
    if (!enableFunc) ImGui::SetScrollHereY(1);
    ImGui::EndChild();
    ImGui::PopStyleVar();

    // After the last hit, the search continues at the first one.
    if (matches < m_searchHitIndex) {
        // With 3 matches, "Next" after the last asks for hit 4. This selects hit 1, which is
        // coloured and scrolled to in the next frame. Without matches, the selection becomes 0.
        m_searchHitIndex = std::min(matches, 1);
        m_scrollsToHit = true;
    }
}

void ErrorDisplay::DrawEntry(const LogList::Log& entry, const Colour& colour) {
    // Compares numbers, not positions, so the same entry stays open when the list changes around
    // it.
    const bool isOpen = enableFunc && entry.number == activeLog;
    if (enableFunc) {
        if (ImGui::ArrowButton(Format("Trace{0}", entry.number).c_str(), isOpen ? ImGuiDir_Up : ImGuiDir_Down)) {
            activeLog = isOpen ? 0 : entry.number;
        }
        ImGui::SameLine();
    }
    controls::Text(entry.log, colour);
    if (isOpen) controls::Text(entry.stackTrace, colour);
}

}  // namespace hc
