// The first thing that the client does. It reads what the version check itself needs, the addresses of the web services
// and the texts in the player's language, and then switches on the screen below it, which does the rest. The login
// screen may come back here, to begin anew.
#pragma once

#include <optional>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class VersionUpdateScript;

class CheckVersion : public Component {
public:
    // Without it there is no check, and scripts and tables come from the packaged resources.
    bool isBundleConfig = true;

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    Routine ReadFirstTexts();
    static Routine LoadTextPackage(std::string name, std::optional<std::string>& text);
    Routine ShowMovie();
    static void ForgetEarlierRun();

    Ref<VersionUpdateScript> m_VersionUpdate;
};

}  // namespace hc
