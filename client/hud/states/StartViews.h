// What is shown before play: the rules of a special mode, and the count-down to the tip-off and to each new attack.
#pragma once

#include "base/Event.h"
#include "client/hud/states/MatchStateView.h"
#include "stage/objects/Ref.h"

namespace hc {

class Player;
class SceneObject;
class UIMatchRule;

// The phase ends only by a player's command, which closing the popup gives.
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

    // So long before its last word, which says that he may move.
    static constexpr float kSecondsToWord = 3;

    // From its beginning. None, with an error in the log, without its template.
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

    // Who has done most so far; the first of equals, and none while nobody has done anything.
    static Player* CalcMvp(const GameMatch& match);

private:
    bool m_isCounting = false;
};

}  // namespace hc
