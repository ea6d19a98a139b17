// Stands in each of the client's scenes. The first one brings the frame object to life; in "Startup" it switches the
// sound on, and in the hall it congratulates on a level that unlocks something.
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
