// The session's interface to the loading screen that ShowUI(UILayers::LoginLoading) opens. When the screen has finished
// loading, it calls its listeners once.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class LoadingScreen : public Component {
public:
    // Registers a listener for the end of loading. It is never called if loading has ended already.
    void RegisterOnLoadEnded(std::function<void()> listener) { m_onLoadEnded.push_back(std::move(listener)); }

protected:
    void TellLoadEnded() {
        for (const auto& listener : std::exchange(m_onLoadEnded, {})) listener();
    }

private:
    std::vector<std::function<void()>> m_onLoadEnded;
};

}  // namespace hc
