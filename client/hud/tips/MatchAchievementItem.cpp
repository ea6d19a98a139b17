/*
 * Fills and animates one achievement card. OnCreated() finds the three tweens and connects the
 * fade to two events: the end of the upward move and the end of a design's clip. ReStart() rewinds
 * the card, shows the design for the level and plays its clip, so the same card can serve many
 * achievements. MoveUp() makes room for a newer card and so leads to the fade as well.
 */
#include "client/hud/tips/MatchAchievementItem.h"

#include <array>

#include "base/Format.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/resources/ResourceFunctions.h"
#include "client/ui/Screens.h"
#include "client/views/effects/AnimationEvents.h"
#include "client/views/players/PlayerNames.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/players/Player.h"
#include "stage/play/Tween.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// The designs of the levels 1 to 3.
constexpr std::array<std::string_view, 3> kDesigns = {"Widget1/Widget_Blue", "Widget1/Widget_zise",
                                                      "Widget1/Widget_Chengse"};

}  // namespace

void MatchAchievementItem::OnCreated() {
    // The tweens are told apart only by their order on Widget1: slide, move, fade. With fewer than
    // three, at() throws.
    const std::vector<Tween*> tweens = PartOf(object(), "Widget1").GetComponents<Tween>();
    slideIn = tweens.at(0);
    moveUp = tweens.at(1);
    m_fadeAway = tweens.at(2);
    const auto fade = [this] { m_fadeAway->PlayForward(); };
    m_climbed = moveUp->onFinished.Add(fade);
    for (const std::string_view design : kDesigns) PartOf<UIFinishEvent>(object(), design).onFinish = fade;
}

void MatchAchievementItem::ReStart(const Player& player, const MatchAchievement& achievement) {
    // A reused card has already faded and perhaps moved, so all three tweens are stopped and
    // rewound before the slide begins.
    for (Tween* tween : {m_fadeAway.get(), moveUp.get(), slideIn.get()}) {
        tween->set_enabled(false);
        tween->ResetToBeginning();
    }
    slideIn->PlayForward();
    for (size_t i = 0; i < kDesigns.size(); ++i) {
        SceneObject& design = PartOf(object(), kDesigns[i]);
        // Level 1 selects index 0 and level 3 index 2. Any other level leaves all designs hidden.
        design.SetActive(i + 1 == achievement.level);
        if (!design.activeSelf()) continue;
        Fill(design, player, achievement);
        PlayOnlyClip(design);
    }
    // Comes last because the caller has just activated the card, and this may have to hide it
    // again.
    object().SetActive(!GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
}

void MatchAchievementItem::MoveUp() {
    // Stops a slide that is still running, so that it doesn't compete with the upward move.
    slideIn->set_enabled(false);
    moveUp->PlayForward();
    moveUp->ResetToBeginning();
}

void MatchAchievementItem::Fill(const SceneObject& design, const Player& player, const MatchAchievement& achievement) {
    // Depends on the order of StatisticsType: whatever comes after Ground is credited to the team
    // instead of the player's name. The portrait is still the player's.
    const bool isTeamWork = achievement.type > StatisticsType::Ground;
    ShowPortrait(PartOf<Sprite>(design, "Icon"), player.m_id());
    PartOf<Label>(design, "Name")
        .set_text(isTeamWork ? CommonFunction::GetConstString("STR_TeamWork") : NameOf(player));
    PartOf<Label>(design, "Title").set_text(achievement.title);
    // Shows the player's current number, not the one from the table: with a row of 10 and a
    // statistic of 11, the text says 11.
    PartOf<Label>(design, "Intro")
        .set_text(Format(achievement.intro, player.mStatistics->GetStatValue(achievement.type)));
}

// Shows the portrait of a role. For a computer player, shows that of the role whose model he uses. If there is no
// portrait, the icon doesn't change.
void MatchAchievementItem::ShowPortrait(Sprite& icon, uint32_t id) {
    const auto& roles = ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas;
    // An id without a role is looked up as that of a computer player. The result is checked again
    // below, since it may have no role either.
    if (!roles.Contains(id)) id = ConfigManager::GetConfig<NPCDataConfig>()->GetShapeID(id);
    const auto atlas = roles.Contains(id) ? CommonFunction::GetRoleIconAtlas(id) : nullptr;
    if (!atlas) return;
    icon.set_atlas(atlas);
    icon.set_spriteName(CommonFunction::GetRoleIconName(id));
}

}  // namespace hc
