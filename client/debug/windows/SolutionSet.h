// Two windows that change the settings of the running match's flight calculator, and show in which sector the player
// stands. A setting is only passed on after it was edited. Other clients don't get these changes, so they are for
// matches that one plays alone.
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

    // Only SolutionSet shows these.
    bool isInEditeMode = false;
    bool isLockMode = false;
    ShootSimulation::RecordState state = ShootSimulation::RecordState::None;
    float cVec = 4;
    float cCount = 0;
    int32_t keySector = 24;
    int32_t keyIndex = 0;
    bool isSucSector = true;
};

// The small window.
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
    // Returns false if no other setting should be passed on in this frame.
    virtual bool PushModes(ShootSimulation& simulation) { return true; }
    virtual bool PushesFallInCount() const { return settings.success; }
    // Returns whether the setting has changed since the last call, and remembers its value.
    template <class T>
    bool Take(T FlightSettings::*setting);

    void BeginWindow(const char* name, const Colour& tint);
    void EditFlight();

private:
    void PushWayIn(ShootSimulation& simulation);
    void PushNumbers(ShootSimulation& simulation);
    void PushSuccess(ShootSimulation& simulation);
    void ReadSector(GameMatch& match);

    FlightSettings m_pushed;
    const FlightSettings m_defaults;
    const GameMatch* m_match = nullptr;  // only compared, since the match may have ended
};

// The full window. It also draws the table's flights for the chosen sector over the court, the chosen one in yellow.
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
    // Returns the number of flights in the chosen sector.
    size_t DrawFlights(const GameMatch& match) const;
};

}  // namespace hc
