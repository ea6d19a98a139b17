#include "client/debug/CheatHandler.h"

#include <utility>

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "client/common/ClientStatus.h"
#include "client/common/Hierarchy.h"
#include "client/debug/log/Controls.h"
#include "client/debug/log/ErrorDisplay.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/UIManager.h"
#include "schema/msg/Operations.h"
#include "stage/objects/World.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Toggle.h"

namespace hc {

namespace {

// The toggles that are children of the object "Commands", each with the platform server's command that it selects.
constexpr std::pair<std::string_view, std::string_view> kCommands[] = {
    {"SetLevel", "SetLevel"},
    {"SetExp", "SetExp"},
    {"SetHp", "SetHp"},
    {"SetVip", "SetVip"},
    {"AddGoods", "AddGoods"},
    {"PassCareer", "PassCareer"},
    {"PassTour", "PassTour"},
    {"WinPoint", "AddWeekPoint"},
    {"AddTask", "AddTask"},
    {"AddQualifyingNewerScore", "AddQualifingNewerScore"},
    {"AddTourNewScore", "AddTourNewerScore"},
    {"FinishTask", "FinishTask"},
};

struct Grant {
    uint32_t firstId, lastId, count;
};
constexpr Grant kAllGoods[] = {
    {2, 2, 99999},   {9111, 9455, 10}, {4024, 4024, 9999}, {10, 10, 9999},    {3000, 3003, 1}, {3005, 3006, 1},
    {3100, 3100, 1}, {3102, 3102, 1},  {3104, 3106, 1},    {3201, 3204, 1},   {3206, 3215, 1}, {3300, 3300, 1},
    {3303, 3303, 1}, {3400, 3400, 1},  {3600, 3600, 1},    {3700, 3704, 1},   {6500, 6500, 1}, {6502, 6502, 1},
    {5, 5, 358520},  {11, 11, 9999},   {10000, 10044, 3},  {4038, 4058, 100},
};

void Send(std::string command) {
    PlatNetwork::Instance().GMCommondExcuReq({.commond_str = std::move(command)});
}

void OpenInFront(std::string_view screen) {
    UIManager& screens = *UIManager::Current();
    if (SceneObject* const made = screens.CreateUI(screen)) screens.BringPanelForward(made);
}

}  // namespace

template <class T>
T& CheatHandler::Part(std::string_view path) const {
    T* const part = GameUtils::GetComponentInChild<T>(&object(), path);
    if (!part) throw MissingError(Format("The GM panel lacks \"{0}\".", path));
    return *part;
}

void CheatHandler::Open() {
    if (!World::Instance().FindComponent<CheatHandler>()) OpenInFront("UICheat");
}

void CheatHandler::OnCreated() {
    if (!ClientStatus::Instance().isDeveloper) object().Destroy();
}

void CheatHandler::OnStarted() {
    Toggle& displayLog = Part<Toggle>("DisplayLog");
    displayLog.set_value(ErrorDisplay::IsEnabled());
    m_subscriptions.push_back(displayLog.onChange.Add([](Toggle& it) { ErrorDisplay::set_IsEnabled(it.value()); }));

    for (const auto& [toggle, name] : kCommands) {
        m_subscriptions.push_back(
            Part<Toggle>(Format("Commands/{0}", toggle)).onChange.Add([this, command = name](Toggle& it) {
                if (it.value()) _cmdStr = command;
            }));
    }
    m_subscriptions.push_back(Part<Button>("CloseBtn").onClick.Add([this](SceneObject&) { OnCloseClick(); }));
    m_subscriptions.push_back(Part<Button>("Confirm").onClick.Add([this](SceneObject&) { OnConfirmClick(); }));
    m_subscriptions.push_back(Part<Button>("AddAllGoods").onClick.Add([](SceneObject&) { AddAllGoods(); }));
}

void CheatHandler::OnUpdate(const StageTime&) {
    if (controls::IsShortcutPressed(Key::N)) OpenInFront("UICreateTeam");
}

void CheatHandler::OnConfirmClick() const {
    const std::string& first = Part<Input>("Val1").value();
    if (first.empty()) return;
    Send(Format("{0}({1},{2});", _cmdStr, ParseOr<uint32_t>(first), ParseOr<uint32_t>(Part<Input>("Val2").value())));
}

void CheatHandler::OnCloseClick() {
    if (SceneObject* const hall = UIManager::Current()->BasePanel().Find("UIHall(Clone)")) hall->SetActive(true);
    object().Destroy();
}

void CheatHandler::AddAllGoods() {
    for (const Grant& grant : kAllGoods) {
        for (uint32_t id = grant.firstId; id <= grant.lastId; ++id) Send(Format("AddGoods({0}, {1})", id, grant.count));
    }
}

}  // namespace hc
