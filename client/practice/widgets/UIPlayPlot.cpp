/*
 * Shows one line of dialogue at a time and reports when to go on. Show() picks the side, fills in
 * speaker and text, and starts a countdown if there is a delay. Tap, space key and countdown all
 * end in GoOn(), which calls the handler if one is set. The box doesn't close itself; that takes a
 * call of Hide().
 */
#include "client/practice/widgets/UIPlayPlot.h"

#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/resources/ResourceFunctions.h"
#include "client/ui/Screens.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void UIPlayPlot::OnCreated() {
    m_click = EventListener::Get(object()).onClick.Set([this](SceneObject&) { GoOn(); });
}

void UIPlayPlot::OnUpdate(const StageTime& time) {
    if (TouchInput::Instance().WentUp(Key::Space)) GoOn();
}

void UIPlayPlot::Show(int side, uint32_t id, const std::string& text, float delay) {
    SceneObject& left = PartOf(object(), "DialogShowLeft");
    SceneObject& right = PartOf(object(), "DialogShowRight");
    // Any side other than kLeft counts as right, so exactly one of the two dialogues is active.
    left.SetActive(side == kLeft);
    right.SetActive(side != kLeft);
    const SceneObject& dialog = side == kLeft ? left : right;
    ShowSpeaker(dialog, id);
    PartOf<Label>(dialog, "Dialog").set_text(ReplaceAll(text, "%self%", MainPlayer::Instance().Name()));

    object().SetActive(true);
    // Stops the countdown of the line before, which would otherwise cut this one short.
    StopAllRoutines();
    if (delay > 0) StartRoutine(GoOnAfter(delay));
}

// Shows the name and the portrait of a player. A computer player has his own name, but the portrait of the role whose
// model he uses.
void UIPlayPlot::ShowSpeaker(const SceneObject& dialog, uint32_t id) const {
    const auto& roles = ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas;
    const RoleBaseData* role = roles.Find(id);
    std::string name = role ? role->name() : "";
    const NPCDataConfig& npcs = *ConfigManager::GetConfig<NPCDataConfig>();
    // Computer players are looked up only if no role has this id, so a role wins if both tables
    // contain it.
    if (!role && npcs.GetConfigData(id)) {
        name = CommonFunction::GetConstString(npcs.GetName(id));
        role = roles.Find(npcs.GetShapeID(id));
    }
    PartOf<Label>(dialog, "Name/Label").set_text(name);
    Sprite& bust = PartOf<Sprite>(dialog, "Icon/Sprite");
    if (role && !bPractise) bust.set_atlas(CommonFunction::GetRoleBustAtlas(static_cast<uint32_t>(role->shape)));
    // Keeps what follows the last slash: "a/b/face" gives "face". Without a slash, rfind() returns
    // npos, and npos + 1 wraps to 0, which keeps the whole text.
    bust.set_spriteName(role ? role->icon_bust.substr(role->icon_bust.rfind('/') + 1) : "");
    bust.MakePixelPerfect();
}

void UIPlayPlot::Hide() {
    object().SetActive(false);
}

void UIPlayPlot::GoOn() const {
    if (onNext) onNext();
}

Routine UIPlayPlot::GoOnAfter(float seconds) {
    co_await WaitSeconds(seconds);
    GoOn();
}

}  // namespace hc
