// A presenter that shows nothing and reads no input, so that a match can run without a view. It has nothing to load, so
// the match begins in the next frame. It reports the result as soon as the match is over. Of the practice matches, it
// reports only the guided one-on-one match.
#pragma once

#include "base/Routine.h"
#include "client/session/IMatchPresenter.h"

namespace hc {

class HeadlessPresenter : public IMatchPresenter {
public:
    ~HeadlessPresenter() override { m_loading.Stop(); }

    bool Begin(GameMatch& match) override;
    void Update(float seconds) override;
    void LateUpdate(float seconds) override {}
    void Hide() override {}
    void Show() override {}
    void End() override { m_loading.Stop(); }
    void OnBroadcast(uint32_t messageID, uint32_t playerIndex) override {}
    bool isLoadingScreenOpen() const override { return !m_loading.done(); }

protected:
    virtual Routine Load();

private:
    RoutineHandle m_loading;
};

}  // namespace hc
