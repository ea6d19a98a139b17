/*
 * Lets a developer edit shot settings, copies the changes to the match's ShootSimulation, and
 * draws the stored flights of a sector. The widgets write to `settings`; OnUpdate() compares these
 * with m_pushed, the values already handled, and copies the differences. The order of its steps
 * matters, because some steps change settings that others read, and such a change may reach the
 * simulation one update later. SolutionSet reuses this path and adds to it through the virtual
 * methods.
 */
#include "client/debug/windows/SolutionSet.h"

#include <cmath>
#include <utility>

#include "client/account/MainPlayer.h"
#include "client/common/Geometry.h"
#include "client/debug/log/Controls.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/flights/ShotFlight.h"
#include "matchcore/players/Player.h"
#include "stage/effects/Gizmos.h"

namespace hc {

namespace {

using RecordState = ShootSimulation::RecordState;

// Ties a float that the widgets edit to a fixed-point field of the simulation, so that one table
// serves both editing and copying.
struct NumberSetting {
    const char* name;
    float FlightSettings::*setting;
    IM::Number ShootSimulation::*field;
};
constexpr NumberSetting kNumbers[] = {
    {"xFixed", &FlightSettings::xFixed, &ShootSimulation::xFixed},
    {"yFixed", &FlightSettings::yFixed, &ShootSimulation::yFixed},
    {"zFixed", &FlightSettings::zFixed, &ShootSimulation::zFixed},
    {"gFixed", &FlightSettings::gFixed, &ShootSimulation::gFixed},
    {"H0", &FlightSettings::H0, &ShootSimulation::H0},
    {"addUpForce", &FlightSettings::addUpForce, &ShootSimulation::addUpForce},
    {"bOutAngleFixed", &FlightSettings::bOutAngleFixed, &ShootSimulation::bOutAngleFixed},
    {"bOutVecFixed", &FlightSettings::bOutVecFixed, &ShootSimulation::bOutVecFixed},
    {"reduceFixed", &FlightSettings::reduceFixed, &ShootSimulation::reduceFixed},
};
constexpr NumberSetting kNumbersOfRoll[] = {
    {"cVec", &FlightSettings::cVec, &ShootSimulation::cOnVecFixed},
    {"cCount", &FlightSettings::cCount, &ShootSimulation::cCountFixed},
};

// Converts to fixed point, rounding to the nearest value, ties to even.
IM::Number ToNumber(float value) {
    return IM::Number::Raw(std::llrint(value * IM::Number::FRACTION_RANGE));
}

void Edit(FlightSettings& settings, const NumberSetting& number) {
    ImGui::DragFloat(number.name, &(settings.*number.setting), 0.01f);
}

void DrawFlight(const ShotFlight& flight, const Colour& colour) {
    constexpr IM::Number kStep = IM::Number::Parts(0, 40);
    Vector3 from = IM::Utils::Convert(flight.m_vStartPos);
    for (IM::Number time = kStep; const std::optional<IM::Vector3> place = flight.GetPosition(time); time += kStep) {
        const Vector3 to = IM::Utils::Convert(*place);
        Gizmos::Instance().DrawLine(std::exchange(from, to), to, colour);
    }
}

}  // namespace

// ---- copying settings to the ShootSimulation

template <class T>
bool solutionSectorDisplay::Take(T FlightSettings::*setting) {
    // exchange() stores the current value and returns the old one for the comparison. With BCount
    // at 3 in m_pushed and 5 in settings, the first call returns true and the second false. So a
    // caller that gets true must copy the value at once.
    return std::exchange(m_pushed.*setting, settings.*setting) != settings.*setting;
}

void solutionSectorDisplay::OnUpdate(const StageTime&) {
    GameMatch* const match = Client::Current()->mCurMatch();
    const bool isNew = std::exchange(m_match, match) != match;
    if (!match) return;
    ShootSimulation& simulation = match->shootSimulation;
    // A new match has its own ShootSimulation, which doesn't have the edited settings yet.
    if (isNew) {
        // Measured against the defaults, each edited setting counts as changed again and can be
        // copied to the new simulation. In SolutionSet, a gFixed of 1.2 is copied again, but the
        // default 0.8 is not.
        m_pushed = m_defaults;
        BeginMatch(simulation);
    }
    if (!PushModes(simulation)) return;
    if (Take(&FlightSettings::isAddMiddleState)) simulation.isAddMiddleState = settings.isAddMiddleState;
    PushOpenInAndBounceIn(simulation);
    PushNumbers(simulation);
    PushSuccess(simulation);
    ReadSector(*match);
}

bool SolutionSet::PushModes(ShootSimulation& simulation) {
    if (Take(&FlightSettings::isLockMode)) simulation.inLockMode = settings.isLockMode;
    if (Take(&FlightSettings::keySector)) simulation.keySector = settings.keySector;
    if (Take(&FlightSettings::keyIndex)) simulation.keyIndex = settings.keyIndex;
    if (Take(&FlightSettings::isSucSector)) simulation.successSector = settings.isSucSector;
    if (Take(&FlightSettings::isInEditeMode)) {
        simulation.inEditeMode = settings.isInEditeMode;
        // The settings above are copied even when the edit mode ends, but `state` waits: Take()
        // isn't called for it, so the next update still finds its change.
        if (!settings.isInEditeMode) return false;
    }
    if (Take(&FlightSettings::state)) simulation.SetRecordState(settings.state);
    return true;
}

// Copies isOpenIn (the ball falls straight through the rim) and isBounceIn (it falls in after a bounce) to the
// simulation. When the developer switches one on, the other is switched off. For a missed shot, neither can be switched
// on. isOpenIn can't be switched on while isAddMiddleState is on.
void solutionSectorDisplay::PushOpenInAndBounceIn(ShootSimulation& simulation) {
    if (!settings.isOpenIn) {
        // Runs in each update while the setting is off, whatever the simulation held. Resetting
        // m_pushed as well lets the next switch-on count as a change.
        simulation.isOpenIn = m_pushed.isOpenIn = false;
    } else if (!settings.isAddMiddleState && !m_pushed.isOpenIn) {
        // For a missed shot this clears the checkbox, and Take() then compares false with false.
        // While isAddMiddleState is on, this branch isn't reached: the checkbox stays ticked, and
        // is looked at again once isAddMiddleState is off.
        settings.isOpenIn = settings.success;
        if (Take(&FlightSettings::isOpenIn)) {
            simulation.isOpenIn = true;
            settings.isBounceIn = false;
        }
    }
    if ((settings.success || !settings.isBounceIn) && Take(&FlightSettings::isBounceIn)) {
        simulation.isBounceIn = settings.isBounceIn;
        // The simulation's isOpenIn follows in the next update, through the first branch above.
        // The other way round, isBounceIn is cleared before it is copied, so both change in the
        // same update.
        if (settings.isBounceIn) settings.isOpenIn = false;
    }
}

void solutionSectorDisplay::PushNumbers(ShootSimulation& simulation) {
    const auto push = [&](const NumberSetting& number) {
        if (Take(number.setting)) simulation.*number.field = ToNumber(settings.*number.setting);
    };
    if (Take(&FlightSettings::isForward)) simulation.isForward = settings.isForward;
    for (const NumberSetting& number : kNumbers) push(number);
    for (const NumberSetting& number : kNumbersOfRoll) push(number);
    // The order of the condition matters: while PushesFallInCount() is false, Take() isn't called,
    // so an edit remains pending instead of being marked as copied.
    if (PushesFallInCount() && Take(&FlightSettings::fallInCount)) simulation.FallInCount = settings.fallInCount;
    if (Take(&FlightSettings::BCount)) simulation.bounceCountMin = simulation.bounceCountMax = settings.BCount;
}

void solutionSectorDisplay::PushSuccess(ShootSimulation& simulation) {
    constexpr int32_t kNeverFallsIn = 100;
    if (!Take(&FlightSettings::success)) return;
    simulation.isSuccess = settings.success;
    if (settings.success) return;
    // The steps that copy these settings have already run, so the simulation gets the new values
    // in the next update at the earliest.
    settings.isOpenIn = settings.isBounceIn = false;
    settings.fallInCount = kNeverFallsIn;
}

void solutionSectorDisplay::ReadSector(GameMatch& match) {
    // On an early return, `sector` keeps its text, so the badge goes on showing the last sector
    // that was found.
    if (match.curState() != MatchStateType::ePlaying) return;
    const Player* const player = match.GetMainRole(MainPlayer::Instance().AccountID());
    if (!player) return;
    const IM::Vector3& rim = match.mCurScene->mBasket->m_vShootTarget();
    sector = std::to_string(match.tables->flights.CalcSectorIdx(rim, player->position()));
}

// ---- drawing

void solutionSectorDisplay::BeginWindow(const char* name, const Colour& tint) {
    controls::Badge(Format("{0}: sector", name).c_str(), sector, {10, 10}, {100, 50}, tint, allowDrag);
    ImGui::SetNextWindowPos({controls::Inch() * 0.2f, 70}, ImGuiCond_Once);
    // The window stays open for the caller's widgets, so each caller must close it with
    // ImGui::End().
    ImGui::Begin(name, nullptr, ImGuiWindowFlags_AlwaysAutoResize);
    ImGui::PushItemWidth(ImGui::GetFontSize() * 8);
}

void solutionSectorDisplay::EditFlight() {
    ImGui::Checkbox("success", &settings.success);
    ImGui::Checkbox("isAddMiddleState", &settings.isAddMiddleState);
    ImGui::Checkbox("isOpenIn", &settings.isOpenIn);
    ImGui::Checkbox("isBounceIn", &settings.isBounceIn);
    ImGui::Checkbox("isForward", &settings.isForward);
    ImGui::InputInt("fallInCount", &settings.fallInCount);
    ImGui::InputInt("BCount", &settings.BCount);
    for (const NumberSetting& number : kNumbers) Edit(settings, number);
}

void solutionSectorDisplay::OnWindow() {
    BeginWindow("Shot sector", color);
    EditFlight();
    ImGui::End();
}

void SolutionSet::OnWindow() {
    const GameMatch* const match = Client::Current()->mCurMatch();
    const bool isModifying = match && match->shootSimulation.currentState() == RecordState::ModifyCurve;
    BeginWindow("Shot flights", isModifying ? tints::kRed : color);
    if (match) controls::Text(Format("{0} flights in sector {1}", DrawFlights(*match), settings.keySector));
    EditModes();
    EditFlight();
    for (const NumberSetting& number : kNumbersOfRoll) Edit(settings, number);
    ImGui::End();
}

void SolutionSet::EditModes() {
    ImGui::InputInt("keySector", &settings.keySector);
    ImGui::InputInt("keyIndex", &settings.keyIndex);
    ImGui::Checkbox("isSucSector", &settings.isSucSector);
    ImGui::Checkbox("isLockMode", &settings.isLockMode);
    ImGui::Separator();
    ImGui::Checkbox("isInEditeMode", &settings.isInEditeMode);
    // Combo() works on an int, so the value is copied there and back. The items must stand in the
    // order of RecordState's values.
    int state = static_cast<int>(settings.state);
    if (ImGui::Combo("state", &state, "None\0InitCurve\0ModifyCurve\0"))
        settings.state = static_cast<RecordState>(state);
}

size_t SolutionSet::DrawFlights(const GameMatch& match) const {
    const auto* const chosen = match.tables->flights.GetSector(settings.keySector);
    if (!chosen) return 0;
    const std::vector<ShootSolution>& flights = chosen->list(settings.isSucSector);
    const Colour usual = settings.isSucSector ? tints::kGreen : tints::kRed;
    for (int32_t i = 0; i < std::ssize(flights); ++i) {
        // Leaves the chosen flight to the block below. keyIndex comes from a free input field: if
        // it is 7 and there are 5 flights, the loop skips none, and the range check keeps the
        // block from reading past the end.
        if (i != settings.keyIndex) DrawFlight(ShotFlight(&flights[i]), usual);
    }
    if (settings.keyIndex >= 0 && settings.keyIndex < std::ssize(flights)) {
        DrawFlight(ShotFlight(&flights[settings.keyIndex]), tints::kYellow);
    }
    return flights.size();
}

}  // namespace hc
