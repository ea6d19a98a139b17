// What the session knows of the screen that ShowUI(UILayers::LoginLoading) opens: it tells once that it is through.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class LoadingScreen : public Component {
public:
    // One that comes after the end is never called.
    void RegisterOnLoadEnded(std::function<void()> listener) { m_onLoadEnded.push_back(std::move(listener)); }

protected:
    void TellLoadEnded() {
        for (const auto& listener : std::exchange(m_onLoadEnded, {})) listener();
    }

private:
    std::vector<std::function<void()>> m_onLoadEnded;
};

}  // namespace hc
