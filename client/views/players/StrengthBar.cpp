#include "client/views/players/StrengthBar.h"

#include "client/common/Hierarchy.h"
#include "client/views/ViewSpace.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/players/Player.h"
#include "stage/widgets/Sprite.h"

namespace hc {

Colour StrengthBar::GetSectionColor(uint32_t section) {
    constexpr Colour32 kColours[] = {{}, {89, 19, 17, 255}, {250, 196, 53, 255}, {28, 150, 0, 255}};
    return kColours[section < std::size(kColours) ? section : 0];
}

Sprite* StrengthBar::SpriteAt(std::string_view path) const {
    return GameUtils::GetComponentInChild<Sprite>(&object(), path);
}

void StrengthBar::set_player(Player* player) {
    m_player = player;
    if (!player) return;
    _bar = object().Find("Bar");
    _progressBar = SpriteAt("Bar/Progress");
    _effect = SpriteAt("Effect");
    _effectGreen = SpriteAt("Effect/Green");
    if (!_bar || !_progressBar || !_effect || !_effectGreen) {
        m_player = nullptr;
        throw MissingError(ToString() + " lacks one of its parts.");
    }
    _bar->SetActive(false);
    _effect->object().SetActive(false);
    ShowSections();
}

void StrengthBar::ShowSections() const {
    const ArticleStrength* const config = m_player->shootStrength->config;
    if (!config || config->sections.size() < 3) return;
    const auto fill = [this](std::string_view path, IM::Number amount) {
        if (Sprite* const sprite = SpriteAt(path)) sprite->set_fillAmount(ToFloat(amount));
    };
    const auto& sections = config->sections;
    for (size_t i = 0; i < sections.size(); ++i) fill(Format("Bar/{0}", i + 1), sections[i].end_time);
    fill("Bar/YellowArea", (sections[1].end_time - sections[0].end_time) * IM::Number::two);
    fill("Bar/GreenArea", sections[2].end_time - sections[1].end_time);
}

void StrengthBar::OnUpdate(const StageTime& time) {
    if (!m_player) return;
    const ShootStrength& strength = *m_player->shootStrength;
    const bool isWindingUp = strength.running() || strength.unfinished;
    if (isWindingUp) _progressBar->set_fillAmount(ToFloat(strength.ratio_show()));
    if (isWindingUp && !_bar->activeSelf()) {
        isEffectPlaying = false;
        m_fade.Stop();
        _effect->object().SetActive(false);
    }
    _bar->SetActive(isWindingUp);

    if (!strength.showEffect || isEffectPlaying) return;
    const ShootStrength::Opportunity grade = strength.GetShootOpportunity();
    if (grade != ShootStrength::Opportunity::Bad) Glow(grade == ShootStrength::Opportunity::Perfect);
}

void StrengthBar::Glow(bool isPerfect) {
    constexpr Colour32 kPerfect = {121, 225, 64, 255};
    constexpr Colour32 kGood = {209, 194, 63, 255};
    isEffectPlaying = true;
    _effect->set_colour(isPerfect ? kPerfect : kGood);
    _effect->set_fillAmount(_progressBar->fillAmount());
    _effectGreen->set_colour({});
    _effectGreen->set_fillAmount(_progressBar->fillAmount());
    _effectGreen->object().SetActive(isPerfect);
    _effect->object().SetActive(true);
    m_fade = StartRoutine(Fade());
}

// The green part stands below the effect, and fades with it.
Routine StrengthBar::Fade() {
    constexpr float kStep = 0.04f;
    co_await WaitSeconds(0.5);
    while (_effect->alpha() > 0) {
        co_await EndOfFrame();
        _effect->set_alpha(std::max(_effect->alpha() - kStep, 0.0f));
    }
    _effect->object().SetActive(false);
}

}  // namespace hc
