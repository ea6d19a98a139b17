// Connects the client's match to its views and to the player's input.
#pragma once

#include <memory>

#include "client/session/IMatchPresenter.h"

namespace hc {

class MatchView;

class MatchPresenter : public IMatchPresenter {
public:
    MatchPresenter();
    ~MatchPresenter() override;

    bool Begin(GameMatch& match) override;
    void Update(float seconds) override;
    void LateUpdate(float seconds) override;
    void Hide() override;
    void Show() override;
    void End() override;

    void OnBroadcast(uint32_t messageID, uint32_t playerIndex) override;
    bool isLoadingScreenOpen() const override;

private:
    std::unique_ptr<MatchView> m_view;
};

}  // namespace hc
