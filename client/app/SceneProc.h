// A component of the scenes "Startup", "Hall" and "Welcome". It creates EngineFramework if that doesn't exist yet. In
// "Startup" it also switches the sound on. In the hall it shows a popup when the team's new level has unlocked
// something.
#pragma once

#include <string>

#include "client/common/ComponentSingleton.h"

namespace hc {

class SceneProc : public ComponentSingleton<SceneProc> {
public:
    std::string curScene;

    void Init() override;

protected:
    void OnCreated() override;
    void OnStarted() override { Init(); }
    void OnUpdate(const StageTime& time) override;

private:
    void CheckTeamUpgrade() const;
};

}  // namespace hc
