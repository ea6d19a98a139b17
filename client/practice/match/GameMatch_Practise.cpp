/*
 * Sets up practice matches and leaves their rules to a behaviour. Init() finds the practice by the
 * ID in the server's start notice and creates the behaviour, still disabled. OnGameBegin() forms
 * the teams, gives the behaviour its view and table row, and enables it. After that GameUpdate()
 * drives it, and the match's questions about commands, rates and positions are passed on to it.
 * The free practice does without a behaviour and places its single player itself.
 */
#include "client/practice/match/GameMatch_Practise.h"

#include "base/Debug.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/practice/match/PractiseKind.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/flights/ShootSolution.h"
#include "schema/msg/MatchEntry.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Returns 0 if the notice or one of its nested parts is missing. Init() looks 0 up like any other
// ID, and throws if there is no such practice.
uint32_t AnnouncedPractice() {
    const msg::NotifyGameStart* const notice = MatchMsgCenter::Instance().notifyGameStart();
    return notice && notice->diff_data && notice->diff_data->practise ? notice->diff_data->practise->practise_id : 0;
}

void SwitchClocksOff(GameTime& time) {
    time.set_m_gameMatchCountEnable(false);
    time.set_m_game24CountEnable(false);
}

}  // namespace

void GameMatch_Practise::Init() {
    GameMatch::Init();
    SwitchClocksOff(*m_gameTime);
    const uint32_t id = AnnouncedPractice();
    m_practise = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(id);
    m_kind = PractiseKind::Find(id);
    if (!m_practise || !m_kind) throw MissingError(Format("There is no practice {0}.", id));

    _goUpdater = SceneObject::Create("PractiseBehaviour");
    // The object is created before the match scene is in use and must survive a change of scene.
    // In return, OnDestroy() has to destroy it explicitly.
    _goUpdater->staysAcrossScenes = true;
    m_behaviour = m_kind->addBehaviour(*_goUpdater);
    // Stays off until OnGameBegin() has supplied the view and the table row.
    m_behaviour->set_enabled(false);
    m_behaviour->match = this;
}

void GameMatch_Practise::OnDestroy() {
    GameMatch::OnDestroy();
    // The reference is still empty if Init() threw before it created the object.
    if (_goUpdater) _goUpdater->DestroyNow();
}

PractiseBehaviour* GameMatch_Practise::practise_behaviour() const {
    return m_behaviour.get();
}

uint32_t GameMatch_Practise::num_complete() const {
    return m_behaviour->num_complete();
}

std::unique_ptr<AISystem> GameMatch_Practise::CreateAISystem(Player* player) {
    // A kind without makeBrain gives its players no AI. The behaviour chooses the state in which a
    // brain starts, so Init() must have run before.
    return m_kind->makeBrain ? m_kind->makeBrain(*this, *player, m_behaviour->GetInitialAIState()) : nullptr;
}

void GameMatch_Practise::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch::OnGameBegin(resp);
    mCurScene->CreateBall();
    FormTeams();
    auto* const view = dynamic_cast<MatchView_Practise*>(MatchView::Current());
    if (!view) throw MissingError("A practice match needs a view.");
    m_behaviour->set_matchView(*view);
    m_behaviour->set_practise(*m_practise);
    // Enabled last, so that the behaviour has its view and its row from its first active moment.
    m_behaviour->set_enabled(true);
    // Init() already did this, but the base class and the behaviour have run since then. Repeating
    // it makes sure that the match clock starts switched off.
    m_gameTime->set_m_gameMatchCountEnable(false);
}

void GameMatch_Practise::FormTeams() {
    // Partners that play on the pupil's side arrive in the away team. With one player in each
    // team, the lists change from 1 and 1 to 2 and 0. The away list is emptied only after the
    // loop, which still iterates over it.
    if (m_behaviour->GetNPCSide() == TeamSide::eHome) {
        for (Player* partner : *m_awayTeam) m_homeTeam->AddMember(partner);
        m_awayTeam->Clear();
    }
    m_homeTeam->m_role = MatchRole::eOffense;
    m_awayTeam->m_role = MatchRole::eDefense;
    AssumeDefenseTarget();

    // The pupil is the first member of the home team. He alone gets the player's input; the loop
    // below sets everyone else to AI.
    Player* const pupil = m_homeTeam->GetMember(0);
    if (!pupil) throw MissingError("A practice match needs a player.");
    SetMainRole(pupil->m_roleInfo.acc_id, pupil);
    for (Player* player : *playerMgr)
        player->set_operMode(player == pupil ? PlayerOperMode::Input : PlayerOperMode::AI);
}

void GameMatch_Practise::GameUpdate(IM::Number dt) {
    GameMatch::GameUpdate(dt);
    // The behaviour runs after the base class, so it sees the state of the match for this frame.
    // It is left out while it isn't running.
    if (m_behaviour && m_behaviour->isRunning()) m_behaviour->GameUpdate(dt);
}

void GameMatch_Practise::ResetPlayerPos() {
    // A behaviour that returns false hasn't placed the players, and the usual positions apply.
    if (!m_behaviour->ResetPlayerPos()) GameMatch::ResetPlayerPos();
}

void GameMatch_Practise::SwitchMainrole(Player* target) {
    if (m_behaviour->EnableSwitchMainRole()) GameMatch::SwitchMainrole(target);
}

bool GameMatch_Practise::EnableGoalState() {
    return m_behaviour->EnableGoalState();
}

bool GameMatch_Practise::EnableSwitchRole() {
    return m_behaviour->EnableSwitchRole();
}

bool GameMatch_Practise::IsCommandValid(Command command) {
    // Without a behaviour no command is valid.
    return m_behaviour && m_behaviour->IsCommandValid(command);
}

IM::PrecNumber GameMatch_Practise::AdjustShootRate(Player* shooter, IM::PrecNumber rate) {
    return m_behaviour->AdjustShootRate(*shooter, rate);
}

IM::Vector3 GameMatch_Practise::AdjustBlockPresetPosition(Player* blocker) {
    return m_behaviour->AdjustBlockPresetPosition(*blocker);
}

IM::Number GameMatch_Practise::AdjustBlockRate(Player* shooter, Player* blocker, IM::Number rate) {
    return m_behaviour->AdjustBlockRate(*shooter, *blocker, rate);
}

IM::Number GameMatch_Practise::AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) {
    return m_behaviour->AdjustCrossRate(crosser, defender, rate);
}

const ShootSolution* GameMatch_Practise::GetShootSolution(UBasket* basket, core::Area area, Player* shooter,
                                                          IM::PrecNumber rate, ShootSolutionType type) {
    // A solution from the behaviour takes precedence, and then the rate and the type have no
    // influence. The base class is asked only if the behaviour returns nullptr.
    const ShootSolution* solution = m_behaviour->GetShootSolution(*shooter);
    if (!solution) solution = GameMatch::GetShootSolution(basket, area, shooter, rate, type);
    if (solution) Debug::LogFormat("Practise shoot solution: {0}", solution->m_id);
    return solution;
}

// ---- alone with a ball

void GameMatch_FreePractice::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch::OnGameBegin(resp);
    UBasketball* const ball = mCurScene->CreateBall();
    mainRole = m_homeTeam->GetMember(0);
    if (!mainRole) throw MissingError("A practice match needs a player.");
    mainRole->set_operMode(PlayerOperMode::Input);
    m_homeTeam->m_role = MatchRole::eOffense;
    mainRole->set_position(tables->points.BeginPos.offenses_transform.at(0).position);
    // The player is put in his place first, so he takes the ball where he is going to start.
    mainRole->GrabBall(ball, false);
    SwitchClocksOff(*m_gameTime);
    // The phase begins last, when the player, the ball and the clocks are ready.
    m_stateMachine->SetState(MatchStateType::eBegin);
}

void GameMatch_FreePractice::ResetPlayerPos() {
    // Half a unit back along the world's forward axis: with the centre at z = 9 he stands at z =
    // 8.5. He turns to the basket afterwards, because the direction depends on his new position.
    mainRole->set_position(tables->points.FreeThrowCenter.transform.position - IM::Vector3::forward * IM::Number::half);
    mainRole->FaceTo(mCurScene->mBasket->m_vShootTarget());
}

}  // namespace hc
