// Views of the phases before play: the rules of a special mode, and the count-down to the tip-off and to each new
// attack.
#pragma once

#include <string>

#include "base/Event.h"
#include "client/hud/states/MatchStateView.h"
#include "stage/objects/Ref.h"

namespace hc {

class Player;
class SceneObject;
class Sprite;
class UIMatchRule;

// Shows the popup with the rules. When it closes, this view sends the command that ends the phase.
class MatchStateViewShowRule : public MatchStateView {
public:
    MatchStateViewShowRule() : MatchStateView(MatchStateType::eShowRule) {}

    void Enter() override;
    void Exit() override;

private:
    Ref<UIMatchRule> _panel;
};

class CountDownView : public MatchStateView {
public:
    void Exit() override;

protected:
    using MatchStateView::MatchStateView;

    // Seconds from the beginning of the count-down to its last word, which says that the player may move.
    static constexpr float kCountdownSeconds = 3;

    // Shows the count-down's banner from its beginning. If its XML template is missing, logs an error and returns
    // `nullptr`.
    SceneObject* ShowBanner();

    Ref<SceneObject> m_goBeginUI;
};

class MatchStateViewTipoff : public CountDownView {
public:
    MatchStateViewTipoff() : CountDownView(MatchStateType::eTipOff) {}

    void Enter() override;
    void Exit() override;

private:
    void OnCounterDone() const;

    Subscription m_counterDone;
};

class MatchStateViewBegin : public CountDownView {
public:
    MatchStateViewBegin() : CountDownView(MatchStateType::eBegin) {}

    void Enter() override;
    void Update(float deltaTime) override;
    void Exit() override;

    // Returns the player with the best statistics so far, or the first one if several are equal. Returns `nullptr`
    // while nobody has any points, blocks, assists or steals.
    static Player* CalcMvp(const GameMatch& match);

private:
    // The last word in the banner's template, which is for the tip-off. Kept while the banner shows another one.
    struct Word {
        void Restore() const;

        Ref<Sprite> sprite;
        std::string name;
        int width = 0, height = 0;
    };

    bool m_isCounting = false;
    Word m_tipOffWord;
};

}  // namespace hc
