/*
 * Keeps small HUD displays current by polling. The base class runs a repeating timer from start to
 * destruction, and each subclass fetches its value and updates its widgets in Read. The latency
 * display also needs two limits from the settings, which it loads once on creation.
 */
#include "client/hud/boards/Indicators.h"

#include "base/Debug.h"
#include "client/common/Scheduler.h"
#include "client/hud/HudParts.h"
#include "client/net/Links.h"
#include "client/net/NetworkProfiler.h"
#include "client/ui/Screens.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/device/Device.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void Indicator::OnStarted() {
    Scheduler::Instance().AddTimer(3, true, Scheduler::Call<&Indicator::Read>(*this));
    // The timer first fires after three seconds, so this fills the display at once.
    Read();
}

void Indicator::OnDestroyed() {
    // The timer is found by the same method and object as in OnStarted. If there is no scheduler
    // any more, there is nothing to remove.
    if (Scheduler* const scheduler = Scheduler::Existing())
        scheduler->RemoveTimer(Scheduler::Call<&Indicator::Read>(*this));
}

// Shows the battery's charge. Hides the bar if the device has no battery.
void ButtonBattery::Read() {
    const float level = Device::Instance().battery();
    auto& bar = PartOf<ProgressBar>(object(), "progressBar");
    bar.set_value(Clamp01(level));
    // A negative level means no battery. At 0 the bar stays visible but empty.
    bar.object().SetActive(level >= 0);
}

void ButtonWifi::OnCreated() {
    ShowPart(object(), "Icon", false);
    ShowPart(object(), "Num", false);
    const CommonConfig& common = *ConfigManager::GetConfig<CommonConfig>();
    // Both numbers are needed, because together they split the latencies into three ranges.
    m_hasLimits = common.GetFloat("gNetStateGreen", greenMax) && common.GetFloat("gNetStateYellow", yellowMax);
    if (!m_hasLimits) Debug::LogError("The settings gNetStateGreen and gNetStateYellow must be numbers.");
}

// In an offline match the server runs in this process, so the indicator shows the latency of the connection to the
// platform server.
void ButtonWifi::Read() {
    const auto game = Links::Instance().m_gameConn;
    const NetworkProfiler& profiler = NetworkProfiler::Instance();
    const bool isOnline = game && game->m_type() == NetworkConnType::eGameServer;
    if (m_hasLimits) ShowLatency(isOnline ? profiler.m_gameAvgLatency() : profiler.m_platAvgLatency());
}

void ButtonWifi::ShowLatency(int milliseconds) {
    constexpr Colour cGreen = {0, 1, 0, 1}, cYellow = {1, 235 / 255.0f, 4 / 255.0f, 1}, cRed = {1, 0, 0, 1};
    // The limits themselves are excluded. With limits of 100 and 200, 99 is green, 100 yellow and
    // 200 red.
    const bool isGreen = static_cast<float>(milliseconds) < greenMax;
    const bool isYellow = static_cast<float>(milliseconds) < yellowMax;
    auto& icon = PartOf<Sprite>(object(), "Icon");
    icon.set_spriteName(isGreen ? "zjm_wifi_4" : isYellow ? "zjm_wifi_3" : "zjm_wifi_2");
    icon.MakePixelPerfect();
    icon.object().SetActive(true);
    auto& number = PartOf<Label>(object(), "Num");
    number.set_colour(isGreen ? cGreen : isYellow ? cYellow : cRed);
    number.set_text(Format("{0}ms", milliseconds));
    number.object().SetActive(true);
}

}  // namespace hc
