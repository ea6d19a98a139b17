/*
 * Holds one program-wide pointer to the installed debugger. While it is null, callers get a shared
 * silent object, so they can use Instance() without a null check.
 */
#include "matchcore/terms/Debugger.h"

namespace hc {

namespace {

class SilentSteamer : public Debugger::ISteamer {
    void AppendMessage(std::string_view) override {}
    void SetMessage(std::string_view) override {}
};

class SilentDebugger : public Debugger {
    ISteamer& Steamer() override { return m_steamer; }
    void Reset() override {}
    void DrawSphere(std::string_view, const IM::Vector3&, int, float) override {}
    void DrawVector(std::string_view, const IM::Vector3&, const IM::Vector3&, int, float) override {}

    SilentSteamer m_steamer;
};

Debugger* s_installed = nullptr;

}  // namespace

Debugger& Debugger::Instance() {
    static SilentDebugger silent;
    return s_installed ? *s_installed : silent;
}

void Debugger::Install(Debugger* debugger) {
    // The switches belong to each debugger object, so values set on the previous one don't carry
    // over.
    s_installed = debugger;
}

}  // namespace hc
