// Lends its frames to the loading of bundles, and holds their manifest. Start-up adds one to the frame object when the
// client runs from bundles; when scripts switch to them later, the first load makes one.
#pragma once

#include "base/Event.h"
#include "client/resources/format/BundleManifest.h"
#include "stage/objects/Component.h"

namespace Loader {

class CloaderManager : public hc::Component {
public:
    static CloaderManager& Instance();

    hc::BundleManifest Manifes;
    // After an update, or when others count: nothing that was read before is handed out again.
    static void ForgetOldBundles();

    void OnCreated() override;
    void OnUpdate(const hc::StageTime& time) override;

private:
    hc::Subscription m_quitting;
};

}  // namespace Loader
