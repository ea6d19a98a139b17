#include "client/app/MatchPresenter.h"

#include "client/app/GameMatchFactoryEx.h"
#include "client/common/Scheduler.h"
#include "client/hud/input/InputManager.h"
#include "client/hud/input/InputReader.h"
#include "client/ui/UIManager.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "stage/effects/Gizmos.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Keeps the view until the next frame, since one of its own functions may have ended the match and still be running.
Routine KeepForThisFrame(std::unique_ptr<MatchView> ended) {
    co_await NextFrame();
}

}  // namespace

MatchPresenter::MatchPresenter() = default;
MatchPresenter::~MatchPresenter() = default;

bool MatchPresenter::Begin(GameMatch& match) {
    const GameMatchFactoryEx* const factory = GameMatchFactoryEx::Instance();
    m_view = factory ? factory->CreateMatchView(match) : nullptr;
    if (!m_view) return false;
    // Popups of the hall are obsolete now, and would keep the keyboard focus.
    if (UIManager* const screens = UIManager::Current()) screens->ClearPopups();
    m_view->set_enabled(true);
    m_view->StartLoading();
    InputReader::Instance().set_enabled(true);
    return true;
}

void MatchPresenter::Update(float seconds) {
    if (m_view) m_view->Update(seconds);
}

void MatchPresenter::LateUpdate(float seconds) {
    if (m_view) m_view->LateUpdate(seconds);
    if (m_view && Gizmos::Instance().isWanted) m_view->DrawGizmos();
}

void MatchPresenter::Hide() {
    if (m_view) m_view->set_enabled(false);
}

void MatchPresenter::Show() {
    if (!m_view) return;
    m_view->set_enabled(true);
    if (!m_view->m_cam) return;  // still loading
    m_view->InitStatisticsView();
    // Updates the scores and clocks. set_enabled() has already moved the players' models to their current positions, so
    // the camera can jump there.
    m_view->Update(0);
    m_view->m_cam->Positioning(true);
}

void MatchPresenter::End() {
    if (std::unique_ptr<MatchView> ended = std::move(m_view)) {
        ended->Destroy();
        if (Scheduler* const later = Scheduler::Existing()) later->StartRoutine(KeepForThisFrame(std::move(ended)));
    }
    if (InputManager* const input = InputManager::Existing()) input->Clear();
    if (InputReader* const reader = InputReader::Existing()) reader->Reset();
}

void MatchPresenter::OnBroadcast(uint32_t messageID, uint32_t playerIndex) {
    if (m_view) m_view->OnBroadcast(messageID, playerIndex);
}

bool MatchPresenter::isLoadingScreenOpen() const {
    return m_view && m_view->matchLoading;
}

}  // namespace hc
