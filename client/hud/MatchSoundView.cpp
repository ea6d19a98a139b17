/*
 * Turns callbacks from the match, its players, balls and basket into sounds. ForEachSource lists
 * the sources for both subscribing and unsubscribing, and balls that are created later join one at
 * a time. Several handlers filter by team, phase or elapsed time before they play a sound event,
 * look one up in a table or play a file by its path. For players, a skill's own sound takes the
 * place of the usual one. Some handlers rely on earlier calls: leaving the run state is remembered
 * for the next state, and a goal's first report silences its second.
 */
#include "client/hud/MatchSoundView.h"

#include "base/Debug.h"
#include "base/Find.h"
#include "client/common/ClientStatus.h"
#include "client/common/Scheduler.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/Layup.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

using Sound = MatchSoundEvent;

// One limit for all reactions together, since PlayReaction keeps a single time.
constexpr double kSecondsBetweenReactions = 3;
// Applies to each player separately, through m_callsForLob.
constexpr double kSecondsBetweenCallsForLob = 3;
// The action type of the quick message that the button "Call" sends. The button "Lob" plays its sound, too.
constexpr int32_t kCall = 14;

void Play(MatchSoundEvent evt) {
    MatchSoundPlayer::Instance().PlaySound(evt);
}

// The usual sounds of animation events. The next table has the usual sounds of player states. If a skill has its own
// sound for an event or a state, that sound is played instead. The sounds of a goal don't depend on the skill.
constexpr std::pair<AnimEvent, Sound> kSoundsOfAnimEvents[] = {
    {AnimEvent::eShoot, Sound::Shoot},
    {AnimEvent::eRebound, Sound::GrabBall},
    {AnimEvent::ePickupBall, Sound::GrabBall},
    {AnimEvent::eSteal, Sound::StealSuc},
    {AnimEvent::eBlock, Sound::BlockBall},
    {AnimEvent::eIntercepted, Sound::InterceptSuc},
    {AnimEvent::eLeaveGround, Sound::LeaveGround},
    {AnimEvent::ePlayerGround, Sound::OnGround},
    {AnimEvent::eStep, Sound::FootStep},
    {AnimEvent::eAlleyoop, Sound::Alleyoop},
};
constexpr std::pair<PlayerStateType, Sound> kSoundsOfStates[] = {
    {PlayerStateType::eFallLostBall, Sound::FallGround},
    {PlayerStateType::eFallGround, Sound::FallGround},
    {PlayerStateType::eCatch, Sound::PassBallSuc},
    {PlayerStateType::eCrossed, Sound::Crossed},
    {PlayerStateType::eDunk, Sound::EnterDunk},
    {PlayerStateType::eSteal, Sound::Steal},
    {PlayerStateType::eBodyThrowCatch, Sound::BodyThrowCatch},
};

// N is deduced from the table, so a new row needs no other change. A key without a row plays
// nothing.
template <class Key, size_t N>
void PlaySoundOf(Key key, const std::pair<Key, Sound> (&sounds)[N]) {
    if (const auto* const known = FindBy(sounds, &std::pair<Key, Sound>::first, key)) Play(known->second);
}

// Plays an audio file. Returns false if there is no such file.
bool PlaySoundFile(const std::string& path) {
    AudioManager& audio = AudioManager::Instance();
    // Deliberate silence counts as success, so that OnBroadcast doesn't warn about a missing file
    // while the sound is muted or the client is catching up.
    if (audio.mute() || ClientStatus::Instance().isCatchingUp) return true;
    MatchSoundPlayer::ClipPtr clip;
    // A clip that is loaded here is handed to MatchSoundPlayer, which is asked first the next
    // time.
    if (!MatchSoundPlayer::Instance().TryGetClip(path, clip)) {
        clip = audio.GetClip(path, ResourceTag::etSoundEffect);
        MatchSoundPlayer::Instance().ManageSoundClip(path, clip);
    }
    audio.PlaySound(clip);
    return clip != nullptr;
}

// If the player's current skill has its own sound for this event, plays that sound. Otherwise returns false, and the
// caller plays the usual sound.
bool PlayOwnSoundOfSkill(const PlayerState* state, AnimEvent moment) {
    // The cast gives nullptr for a null state as well as for a state that isn't a skill, and both
    // lead to false.
    const auto* const acting = dynamic_cast<const PlayerState_Skill*>(state);
    const int32_t* const evt =
        acting && acting->m_curExecSkill ? acting->m_curExecSkill->skill->sound_evts.Find(moment) : nullptr;
    if (evt) MatchSoundPlayer::Instance().PlaySound(*evt);
    return evt != nullptr;
}

// Waits 0.1 seconds longer than the phase's DELAY_TIME, then plays the closing sounds and stops
// the music. It uses no member of the view, so only the handle m_matchOverSounds ties it to the
// view's lifetime.
Routine PlayEnd() {
    co_await WaitSeconds(static_cast<float>(MatchStateOver::DELAY_TIME) + 0.1);
    MatchSoundPlayer::Instance().PlaySound(Sound::MatchOverPose, true, true);
    Play(Sound::GameOver);
    if (const auto music = AudioManager::Instance().m_bgmPlayer) music->Stop();
}

}  // namespace

// Keeps references to the view of the match and to the match itself, so both must outlive this
// object.
MatchSoundView::MatchSoundView(MatchView& matchView) : _match(*matchView.match()), _matchView(matchView) {}

// Ends a PlayEnd that is still waiting, so that the closing sounds don't come after the view is
// gone.
MatchSoundView::~MatchSoundView() {
    m_matchOverSounds.Stop();
}

// --- subscribing to the match

template <class Visit>
void MatchSoundView::ForEachSource(Visit visit) {
    // RegisterListeners and UnregisterListeners both walk this list, so a source added here is
    // covered by both. The state machine, the scene and its basket must exist before either is
    // called.
    visit(_match);
    visit(*_match.m_stateMachine);
    visit(*_match.mCurScene);
    visit(*_match.mCurScene->mBasket);
    for (Player* player : *_match.playerMgr) {
        // Such a player is left out entirely, which is why the handler of animation events can
        // rely on the sender's state machine.
        if (!player->m_StateMachine) continue;
        visit(*player->eventHandler);
        visit(*player->m_StateMachine);
        visit(*player);
    }
    for (const auto& ball : _match.mCurScene->balls) visit(*ball);
}

void MatchSoundView::RegisterListeners() {
    ForEachSource([this](auto& source) { source.AddListener(this, 0); });
}

void MatchSoundView::UnregisterListeners() {
    ForEachSource([this](auto& source) { source.RemoveListener(this); });
}

// A ball created after RegisterListeners wasn't in its loop and would stay silent without this.
void MatchSoundView::OnBallCreated(UBasketball* ball) {
    ball->AddListener(this, 0);
}

void MatchSoundView::OnBallDestroyed(UBasketball* ball) {
    ball->RemoveListener(this);
}

// --- the match

void MatchSoundView::OnEnterState(MatchState* lastState, MatchState* state) {
    switch (state->m_eState) {
        case MatchStateType::eOpening:
            return Play(Sound::Openning);
        case MatchStateType::eBegin:
            return Play(Sound::BeginCounting);
        case MatchStateType::eOverTime:
            return Play(Sound::MatchOverTime);
        case MatchStateType::ePlayerCloseUp:
            if (_match.m_gameTime->m_bOverTime) AudioManager::Instance().PlayerOverTimeBGM();
            return;
        case MatchStateType::eOver:
            // If the phase is entered again during the wait, the older routine is cancelled, and
            // the closing sounds are heard once.
            m_matchOverSounds.Stop();
            m_matchOverSounds = Scheduler::Instance().StartRoutine(PlayEnd());
            return;
        default:
            return;
    }
}

void MatchSoundView::OnExitState(MatchState* state) {
    if (state->m_eState == MatchStateType::eBegin) Play(Sound::GameBegin);
}

void MatchSoundView::OnCriticalShoot(bool isMatchOver) {
    Play(isMatchOver ? Sound::Critical : Sound::BuzzerBeater);
}

// The crowd reacts when the team of the player at this device draws level, or scores while it is behind.
void MatchSoundView::OnScoreChanged(bool isHome, int32_t delta) {
    const Player* const me = _matchView.mainRole();
    // The last test compares two sides: it lets a home score pass for a home player and an away
    // score for an away player. A rival's score ends here.
    if (delta == 0 || !me || isHome != (me->m_team->m_side == TeamSide::eHome)) return;
    const int32_t mine = isHome ? _match.m_homeScore() : _match.m_awayScore();
    const int32_t theirs = isHome ? _match.m_awayScore() : _match.m_homeScore();
    // Early scores bring no reaction: 3:3 is silent, while 5:5 plays Equal.
    if (mine <= 3 && theirs <= 3) return;
    // The score already includes delta. If two points turn 8:9 into 10:9, then 10 - 2 < 9 and 10 -
    // 9 < 3, so TakeOver plays. It also plays when 8:20 becomes 10:20.
    if (mine == theirs) {
        PlayReaction(Sound::Equal);
    } else if (mine - delta < theirs && mine - theirs < 3) {
        PlayReaction(Sound::TakeOver);
    }
}

void MatchSoundView::PlayReaction(MatchSoundEvent evt) {
    const double now = World::Instance().time().now;
    // A reaction that is dropped doesn't move the stored time, so a quick series of them can't
    // hold back the next one for longer than the limit.
    if (now - lastReactionTime <= kSecondsBetweenReactions) return;
    lastReactionTime = now;
    Play(evt);
}

// --- players

void MatchSoundView::OnEvent(PlayerEventType type, Player* player) {
    if (!_matchView.EnableEventTip()) return;
    switch (type) {
        case PlayerEventType::GoodPass:
            return Play(Sound::MagicPass);
        case PlayerEventType::FinalShoot:
            return Play(Sound::KillOver);
        case PlayerEventType::GoodPickAndRoll:
        case PlayerEventType::Converse:
            if (_matchView.IsOnMyTeam(player))
                Play(type == PlayerEventType::Converse ? Sound::Converse : Sound::GoodBlocked);
            return;
        case PlayerEventType::DoubleDouble:
        case PlayerEventType::TripleDouble:
        case PlayerEventType::QuadrupleDouble:
            // Shares its time limit with the reactions to the score, so it is silent shortly after
            // an equaliser.
            return PlayReaction(Sound::AchieveMent);
        default:
            return;
    }
}

void MatchSoundView::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    const PlayerState* const state = sender->m_StateMachine->m_curState();
    // Comes before the switch, so a skill's own sound replaces everything below, even the call for
    // a lob.
    if (PlayOwnSoundOfSkill(state, animEvent)) return;
    switch (animEvent) {
        // The case ends with break, so the sound for the distance is heard together with Shoot
        // from the table.
        case AnimEvent::eShoot:
            if (const auto* const shot = dynamic_cast<const PlayerState_Skill*>(state)) {
                Play(shot->m_skillArea == core::Area::eFar ? Sound::Shot3Pt : Sound::Shot2Pt);
            }
            break;
        case AnimEvent::eLayup:
            if (const auto* const layup = dynamic_cast<const PlayerState_Layup*>(state);
                layup && layup->m_bShootOut()) {
                PlaySoundFile("Misc/3point_01");
            }
            break;
        case AnimEvent::eRebound:
            // The context may hold another type, or a null player, hence two tests. If either
            // fails, or the match isn't in play, only GrabBall from the table is heard.
            if (Player* const* const shooter = std::get_if<Player*>(&context);
                shooter && *shooter && _match.curState() == MatchStateType::ePlaying) {
                Play(Sound::Rebound);
            }
            break;
        case AnimEvent::eStep:
            // Returning here skips the table, so a standing player makes no footstep. If he has no
            // view, the step is heard.
            if (const PlayerView* const view = _matchView.GetPlayerView(sender->index); view && view->isStanding())
                return;
            break;
        case AnimEvent::eRequireAlleyoop:
            _PlayRequireAlleyOopSound(*sender);
            break;
        default:
            break;
    }
    PlaySoundOf(animEvent, kSoundsOfAnimEvents);
}

void MatchSoundView::OnExitState(PlayerState* state) {
    // First half of a pair: the player's next OnEnterState reads this mark to learn that he came
    // out of a run.
    if (state->m_eState == PlayerStateType::eRun) m_stopped = &state->m_stateMachine;
}

void MatchSoundView::OnEnterState(PlayerState* lastState, PlayerState* state) {
    // Reads and clears the mark before the early return below. Otherwise it would survive a skill
    // with its own sound, and a later state could pass for one entered from a run.
    const bool wasRunning = std::exchange(m_stopped, nullptr) == &state->m_stateMachine;
    if (PlayOwnSoundOfSkill(state, AnimEvent::eEnterState)) return;
    const PlayerStateType type = state->m_eState;
    // Keeps one shot from counting twice. Going from eRun to ePrepareToShoot plays RunToShoot, and
    // the eShoot that follows is the same shot. Going from eRun straight to eShoot plays it as
    // well.
    const bool isWoundUp = lastState && lastState->m_eState == PlayerStateType::ePrepareToShoot;
    const bool isShot = type == PlayerStateType::ePrepareToShoot || (type == PlayerStateType::eShoot && !isWoundUp);
    if (isShot && wasRunning) Play(Sound::RunToShoot);
    if (type == PlayerStateType::ePass) PlaySoundFile("Misc/Pass_01");
    PlaySoundOf(type, kSoundsOfStates);
}

void MatchSoundView::_PlayRequireAlleyOopSound(const Player& player) {
    if (!_matchView.IsOnMyTeam(&player)) return;
    const RoleBaseData* const role = ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(player.m_id());
    if (!role) return;
    // While a player holds "Lob", he calls again more than once a second.
    const double now = World::Instance().time().now;
    // An existing entry is left unchanged by emplace, so it still holds the time of the last call
    // that was let through. Of calls at 10, 11.5 and 13 seconds, those at 10 and 13 pass.
    const auto [last, isFirst] = m_callsForLob.emplace(&player, now);
    if (!isFirst && now - last->second < kSecondsBetweenCallsForLob) return;
    last->second = now;
    const std::vector<MatchMsg>& messages = ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs;
    for (const uint32_t id : role->match_msg_ids) {
        const auto isHisCall = [id](const MatchMsg& msg) { return msg.action_type == kCall && msg.id == id; };
        if (const MatchMsg* const call = FindIf(messages, isHisCall)) _matchView.PlayMsgSound(*call);
    }
}

void MatchSoundView::OnBroadcast(const MatchMsg& msg, uint32_t char_id) {
    if (AudioManager::Instance().roleMute || PlaySoundFile("MatchMsg/" + msg.audio_src)) return;
    Debug::LogWarningFormat("Sound file {0} not found", msg.audio_src);
}

// --- balls and basket

void MatchSoundView::OnHitGround(int32_t bounceCount) {
    // A count other than 1 or 2 gets the last file.
    PlaySoundFile(bounceCount == 1 ? "Misc/Bound_04" : bounceCount == 2 ? "Misc/Bound_03" : "Misc/Bound_02");
}

void MatchSoundView::OnRimCollision(UBasket* basket, UBasketball* ball) {
    PlaySoundFile("Misc/Rim_01");
}

void MatchSoundView::OnNoGoal(UBasket* basket, UBasketball* ball) {
    Play(ball->m_isDunk ? Sound::DunkNoGoal : Sound::ShootNoGoal);
}

void MatchSoundView::OnShootSolutionAssigned() {
    // Flights are compared by address, and a new one may be allocated where an old one was.
    // Without this reset, its goal could be mistaken for a repeated report.
    m_lastGoalFlight = nullptr;
}

void MatchSoundView::OnGoal(UBasket* basket, UBasketball* ball) {
    // A ball that bounces in reports its goal twice: at the ring, and at the end of its flight.
    const void* const flight = ball->m_shootSolution().get();
    // The first report stores the flight and goes on, and the second finds it stored and returns.
    // A ball without a flight skips the comparison, so each of its reports counts.
    if (flight && std::exchange(m_lastGoalFlight, flight) == flight) return;
    if (_match.curState() != MatchStateType::ePlaying && _match.curState() != MatchStateType::eGoal) return;
    // Other point values get no cheer, only the Goal sound below. A dunk is the reverse: it can
    // get a cheer, but never Goal.
    if (ball->m_pt == CoreConst::PT_2 || ball->m_pt == CoreConst::PT_3) PlayCheer(*ball);
    if (!ball->m_isDunk) Play(Sound::Goal);
}

void MatchSoundView::PlayCheer(const UBasketball& ball) {
    // Comes before the check of the scorer, so in overtime anyone's goal gets this sound, and
    // nothing else from here.
    if (_match.m_gameTime->m_bOverTime) return Play(Sound::Critical);
    if (ball.m_actor != _matchView.mainRole() && !_matchView.EnableNPCGoalSound()) return;
    const bool isThree = ball.m_pt == CoreConst::PT_3;
    // A ball worth three is treated as a long shot even if it is marked as a dunk. An assisted
    // dunk plays Dunk and AssistGoal, an assisted three only AssistGoal, and an unassisted three
    // FarShoot.
    const bool isDunk = ball.m_isDunk && !isThree;
    if (isDunk) Play(Sound::Dunk);
    if (_match.m_ruler->m_assistor) {
        Play(Sound::AssistGoal);
    } else if (!isDunk) {
        Play(isThree ? Sound::FarShoot : Sound::NormalShoot);
    }
}

}  // namespace hc
