// The first component that runs. It loads what the version check needs: the addresses of the web services, and the
// texts in the player's language. Then it starts the check, which is done by VersionUpdateScript, a component of a
// child object. The login screen may return to this scene to start again.
#pragma once

#include <optional>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class VersionUpdateScript;

class CheckVersion : public Component {
public:
    // Whether scripts and tables come from asset bundles, which the version check updates. If false, there is no
    // version check, and scripts and tables come from the packaged resources.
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
