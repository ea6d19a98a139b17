// Installs itself as the match's debugger while it exists, and records the names of the spheres that are drawn.
#pragma once

#include <string>
#include <vector>

#include "matchcore/terms/Debugger.h"

namespace hc {

class Markers : private Debugger, private Debugger::ISteamer {
public:
    Markers() {
        EnableDebugMsg = true;
        Install(this);
    }
    ~Markers() override { Install(nullptr); }

    std::vector<std::string> names;

private:
    Debugger::ISteamer& Steamer() override { return *this; }
    void AppendMessage(std::string_view) override {}
    void SetMessage(std::string_view) override {}
    void Reset() override {}
    void DrawSphere(std::string_view type, const IM::Vector3&, int, float) override { names.emplace_back(type); }
    void DrawVector(std::string_view, const IM::Vector3&, const IM::Vector3&, int, float) override {}
};

}  // namespace hc
