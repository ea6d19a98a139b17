// Puts short-lived tips over the match: words over the player or the basket, the prompt below the clock, pulsing hints,
// the banner of the deciding goal, the cards of achievements. The other views decide when a tip is shown; this view
// decides its appearance and duration. There is no queue: most types of tips have a single object, which the next tip
// of that type reuses.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "client/views/ViewBase.h"
#include "stage/maths/Colour.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Ref.h"

namespace hc {

class Atlas;
class MatchView;
class Player;
class PlayerView;
class SceneObject;
class Sprite;
struct MatchAchievement;

class MatchTipView : public ViewBase {
public:
    explicit MatchTipView(MatchView& matchView);
    ~MatchTipView() override;

    std::string name() const override { return "MatchTipView"; }

    // --- a sprite that rises and fades; a tip for a player is shown only if he is the local player
    void ShowPlayerTip(const Player* player, const std::string& spriteName);
    void ShowBasketTip(const Player* player, const std::string& spriteName);
    void ShowCenterTip(const std::string& spriteName);

    // --- below the clock
    void ShowMatchTip(const std::string& spriteName, bool showBackground);
    void ShowMatchTipScoreDiff(int32_t scoreDiff);
    // If `isScore` is set, shows by how many points this player's team leads or trails. Otherwise shows
    // the text of `key`.
    void ShowMatchPromptTip(bool isScore, const std::string& key, int32_t scoreDiff);
    // Hides the text of ShowMatchPromptTip(). Returns false if none was shown.
    bool HideMatchPromptTip();

    // --- over the court
    void ShowTips(const Vector3& worldPosition, const std::string& text, const Colour& colour, bool show);
    // Shows a text like that of ShowTips(), also in modes without tips for players. It replaces such a text, and isn't
    // covered by the next one.
    void ShowHint(const Vector3& worldPosition, const std::string& text, const Colour& colour);
    void ShowHeadTip(PlayerView* playerView, const std::string& spriteName);
    void ShowFinalGoalTip();
    void ShowMatchAchievement(const Player* player, const MatchAchievement& achievement);

    // --- words that stay until they are hidden
    void ShowCanShoot();
    void HideCanShoot() { HideSpriteTip("CanShoot"); }
    void ShowAnimTip(const std::string& spriteName);
    void HideAnimTip(const std::string& spriteName) { HideSpriteTip(spriteName); }
    void HideAllTip();

    // --- tips of special modes; there are no images for them yet, so showing them does nothing
    void ShowOpportunity() {}
    void HideOpportunity() { HideSpriteTip("Opportunity"); }
    void ShowCombo(uint32_t count) {}
    void HideCombo() { HideSpriteTip("Combo"); }
    void ShowComboBonus(float ratio) {}
    void HideComboBonus() { HideSpriteTip("ComboBonus"); }
    void ShowSkillTip(PlayerView* playerView, const std::string& text) {}

protected:
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    enum Kind { kPlayerTip, kMatchTipAnim, kScoreDiff, kFirstCard, kSecondCard, kHeadTip, kGoal, kSkillTip, kKinds };
    struct TipShow {
        Ref<SceneObject> root;
        Vector3 Origion;  // original position, as in the XML template
        Subscription finished;
    };

    void InitTips();
    // Returns a tip by its type. If the tip has no object, logs `complaint` and returns `nullptr`.
    TipShow* Find(Kind kind, std::string_view complaint);
    bool ValidState() const;
    bool MayShowFor(const Player* player) const;
    void ShowRisingTip(SceneObject* parent, const std::string& spriteName);
    SceneObject* FindPrompt() const;
    SceneObject* ShowBelowClock(Kind kind, std::string_view complaint, void (*afterwards)(SceneObject& tip));
    SceneObject* TakeCard(Vector3& home);
    SceneObject* AddFloatingText(const Vector3& worldPosition, const std::string& text, const Colour& colour);
    void HideCountDown() const;
    void UpdateBasketTip();
    Sprite* AddSpriteTip(const std::string& tipName, const std::string& spriteName);
    void HideSpriteTip(const std::string& tipName);

    MatchView& _matchView;
    Ref<SceneObject> m_tipPanel;
    Ref<SceneObject> m_basketTipNode;
    Ref<SceneObject> m_resTips;
    Ref<SceneObject> m_floatingText, m_hint;  // the last text over the court, and the last one that was a hint
    std::shared_ptr<const Atlas> m_atlas;     // sprites that show words, in the player's language
    std::array<TipShow, kKinds> m_matchTips;
    Subscription m_promptOver;
    std::vector<Subscription> m_extraCards;
};

}  // namespace hc
