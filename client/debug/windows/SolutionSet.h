// Two windows for tuning how the ball flies after a shot. They change the settings of the running match's
// ShootSimulation, and show the sector of the court in which the player stands. Most settings only affect shots in edit
// mode, which only the window "Shot flights" can switch on.
//
// The windows switch the setting `isOpenIn` off until the developer switches it on. Of the other settings, they copy
// only those that the developer has changed. Other clients don't receive the settings, so the ball would fly
// differently there. Use the windows only in matches without other people.
#pragma once

#include <string>

#include "matchcore/flights/ShootSimulation.h"
#include "stage/maths/Colour.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class GameMatch;

struct FlightSettings {
    bool isAddMiddleState = true;
    bool isOpenIn = false;
    bool isBounceIn = false;
    bool isForward = false;
    float xFixed = 1;
    float yFixed = 1;
    float zFixed = 1;
    float gFixed = 1;
    float H0 = 4.4f;
    float addUpForce = 0;
    float bOutAngleFixed = 1;
    float bOutVecFixed = 1;
    float reduceFixed = 0.5f;
    int32_t fallInCount = 10;
    int32_t BCount = 3;
    bool success = false;

    // Settings that are only in the window "Shot flights" (class SolutionSet).
    bool isInEditeMode = false;
    bool isLockMode = false;
    ShootSimulation::RecordState state = ShootSimulation::RecordState::None;
    float cVec = 4;
    float cCount = 0;
    int32_t keySector = 24;
    int32_t keyIndex = 0;
    bool isSucSector = true;
};

// The window "Shot sector", with the basic settings. SolutionSet derives from it and adds more settings.
class solutionSectorDisplay : public DeveloperWindow {
public:
    solutionSectorDisplay() : solutionSectorDisplay(FlightSettings{}) {}

    FlightSettings settings;
    std::string sector;
    Colour color;
    bool allowDrag = true;

protected:
    explicit solutionSectorDisplay(const FlightSettings& defaults)
        : settings(defaults), m_pushed(defaults), m_defaults(defaults) {}

    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

    virtual void BeginMatch(ShootSimulation& simulation) {}
    // SolutionSet overrides this to copy the edit mode and its settings to the simulation. Returns false in the frame
    // in which the edit mode ends. In that case, the remaining settings are copied one frame later.
    virtual bool PushModes(ShootSimulation& simulation) { return true; }
    virtual bool PushesFallInCount() const { return settings.success; }
    // Returns whether the setting has changed since the last call, and remembers its value.
    template <class T>
    bool Take(T FlightSettings::*setting);

    void BeginWindow(const char* name, const Colour& tint);
    void EditFlight();

private:
    void PushOpenInAndBounceIn(ShootSimulation& simulation);
    void PushNumbers(ShootSimulation& simulation);
    void PushSuccess(ShootSimulation& simulation);
    void ReadSector(GameMatch& match);

    FlightSettings m_pushed;
    const FlightSettings m_defaults;
    const GameMatch* m_match = nullptr;  // the last frame's match; never dereferenced, since it may have ended
};

// The window "Shot flights", with all settings. It also draws the ball trajectories that the match's table contains for
// the chosen sector. The trajectory with the chosen index is yellow.
class SolutionSet : public solutionSectorDisplay {
public:
    SolutionSet() : solutionSectorDisplay(FlightSettings{.gFixed = 0.8f}) {}

protected:
    void OnWindow() override;
    void BeginMatch(ShootSimulation& simulation) override { simulation.EnterRecordState(); }
    bool PushModes(ShootSimulation& simulation) override;
    bool PushesFallInCount() const override { return true; }

private:
    void EditModes();
    // Draws the ball trajectories of the chosen sector, and returns how many there are.
    size_t DrawFlights(const GameMatch& match) const;
};

}  // namespace hc
