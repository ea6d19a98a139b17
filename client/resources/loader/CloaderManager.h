// Starts queued loads of bundles and unloads unused bundles, in each frame. Also holds the bundles' manifest. If the
// client uses bundles from the start, the start-up code adds this component. If scripts switch to bundles later, the
// first load creates it.
#pragma once

#include "base/Event.h"
#include "client/resources/format/BundleManifest.h"
#include "stage/objects/Component.h"

namespace Loader {

class CloaderManager : public hc::Component {
public:
    static CloaderManager& Instance();

    hc::BundleManifest Manifes;
    // Drops everything that was loaded from bundles or files, so that it is read again. Called after an update, and
    // when IS_DEV changes.
    static void ForgetOldBundles();

    void OnCreated() override;
    void OnUpdate(const hc::StageTime& time) override;

private:
    hc::Subscription m_quitting;
};

}  // namespace Loader
