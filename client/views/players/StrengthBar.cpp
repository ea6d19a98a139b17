#include "client/views/players/StrengthBar.h"

#include <algorithm>
#include <cmath>

#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/hud/input/InputReader.h"
#include "client/net/NetworkProfiler.h"
#include "client/views/ViewSpace.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Label.h"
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
    m_word = GameUtils::GetComponentInChild<Label>(&object(), "Bar/Word");
    if (!_bar || !_progressBar || !_effect || !_effectGreen) {
        m_player = nullptr;
        throw MissingError(ToString() + " lacks one of its parts.");
    }
    m_isWindingUp = false;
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
    const bool wasWindingUp = std::exchange(m_isWindingUp, isWindingUp);
    if (isWindingUp) MoveLine(strength, time.seconds());
    if (isWindingUp && !wasWindingUp) {
        isEffectPlaying = false;
        m_fade.Stop();
        _effect->object().SetActive(false);
        if (m_word) m_word->set_text("");
    }
    if (strength.showEffect && !isEffectPlaying) TellGrade(strength);
    _bar->SetActive(isWindingUp || !m_fade.done());
}

// Updates the bar in each frame, also between two simulation steps. Online, the match receives the release of the
// button late, so the bar runs ahead of the match by the usual latency. When the player releases the button, the bar
// stops immediately, at the level by which the match will judge the shot.
void StrengthBar::MoveLine(const ShootStrength& strength, float seconds) {
    constexpr Colour32 kLate = {224, 32, 32, 255};  // colour when it is too late for a good shot
    const InputReader& fingers = InputReader::Instance();
    if (strength.running() && fingers.player == m_player && fingers.curCmd != Command::Shoot) return;

    const float fill = ToFloat(strength.ratio_show());
    if (fill != m_lastFill) m_sinceLastFill = 0;
    m_lastFill = fill;
    m_sinceLastFill += seconds;  // includes this frame: a release during it is only noticed in the next one
    const bool isOnline = m_player->match->isPVP();
    const int latency = isOnline ? std::clamp(NetworkProfiler::Instance().gameMedianLatency(), 0, 200) : 0;
    const float ahead = m_sinceLastFill + static_cast<float>(latency) / 1000;
    const auto sight = strength.BarStateIn(IM::Number::Raw(std::lround(1024 * ahead)), m_player->match->deltaTime);
    _progressBar->set_fillAmount(ToFloat(sight.fill));
    _progressBar->set_colour(sight.isLate ? kLate : Colour32(Colour()));
}

void StrengthBar::TellGrade(const ShootStrength& strength) {
    isEffectPlaying = true;
    if (m_word && !strength.remark().empty()) ShowWord(strength);
    const ShootStrength::Opportunity grade = strength.GetShootOpportunity();
    _effect->set_alpha(1);
    if (grade != ShootStrength::Opportunity::Bad) Glow(grade == ShootStrength::Opportunity::Perfect);
    m_fade = StartRoutine(Fade());
}

// The word pops up in the grade's colour, so that it can be understood without being read.
void StrengthBar::ShowWord(const ShootStrength& strength) const {
    constexpr Colour32 kPerfect = {128, 240, 72, 255};
    constexpr Colour32 kGood = {255, 208, 64, 255};
    constexpr Colour32 kBad = {255, 120, 96, 255};
    const ShootStrength::Opportunity grade = strength.GetShootOpportunity();
    const bool isPerfect = grade == ShootStrength::Opportunity::Perfect;
    m_word->set_text(CommonFunction::GetConstString(Format("SHOT_TIMING_{0}", strength.remark())));
    m_word->set_colour(isPerfect ? kPerfect : grade == ShootStrength::Opportunity::Bad ? kBad : kGood);
    m_word->transform().set_localScale(Vector3::one * 0.7f);
    TweenScale::Begin(m_word->object(), 0.15f, Vector3::one * (isPerfect ? 1.5f : 1)).ease = Ease::BackOut;
}

void StrengthBar::Glow(bool isPerfect) {
    constexpr Colour32 kPerfect = {121, 225, 64, 255};
    constexpr Colour32 kGood = {209, 194, 63, 255};
    _effect->set_colour(isPerfect ? kPerfect : kGood);
    _effect->set_fillAmount(_progressBar->fillAmount());
    _effectGreen->set_colour({});
    _effectGreen->set_fillAmount(_progressBar->fillAmount());
    _effectGreen->object().SetActive(isPerfect);
    _effect->object().SetActive(true);
}

// Fades the glow out. `_effectGreen` is a child of `_effect`, and fades with it. The bar and the grade stay visible
// until then. After a bad shot there is no glow, but they stay just as long.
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
