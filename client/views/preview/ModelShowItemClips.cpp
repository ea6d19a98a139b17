// The clips and sounds that ModelShowItem plays, including those of clothes.
#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/CosmeticRandom.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/preview/ModelShowItem.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "schema/msg/Roles.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/ClipPlayer.h"
#include "stage/sound/AudioSource.h"

namespace hc {

namespace {

const RoleBaseData* RoleRow(uint32_t id) {
    return ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas.Find(id);
}

// Returns `nullptr` for 0, and for goods that aren't clothes.
const FashionItem* ItemOf(uint32_t fashionId) {
    return ConfigManager::GetConfig<FashionConfig>()->configs.Find(fashionId);
}

const ModelShowItem::Sequence* SequenceOfRole(uint32_t roleId, int32_t kind) {
    const RoleBaseData* const row = RoleRow(roleId);
    if (!row) return nullptr;
    // Any unknown type falls back to the display sequence, unlike SequenceOf(), which returns null
    // for it.
    return kind == ModelShowItem::kOnStage     ? &row->onStageAni
           : kind == ModelShowItem::kDownStage ? &row->downStageAni
           : kind == ModelShowItem::kMvp       ? &row->mvpAnimation
                                               : &row->displayAnimation;
}

}  // namespace

// --- sequences and sounds of clothes

const ModelShowItem::Sequence* ModelShowItem::SequenceOf(const FashionItem* item, int32_t kind) const {
    const RoleBaseData* const role = RoleRow(_modelID);
    if (!item || !role) return nullptr;
    // Clothes have no sequence for kOnStage. GetFashionId(kOnStage) therefore finds nothing and
    // returns 0, and ChooseSequence() takes the role's own sequence.
    return kind == kDisplay     ? item->GetDisplayFashionAnimations(role->gender)
           : kind == kDownStage ? item->GetDownStageFashionAnimations(role->gender)
           : kind == kMvp       ? item->GetMvpFashionAnimation(role->gender)
                                : nullptr;
}

const std::string* ModelShowItem::SoundOf(const FashionItem* item, int32_t kind) const {
    const RoleBaseData* const role = RoleRow(_modelID);
    if (!item || !role) return nullptr;
    return kind == kDisplay     ? item->GetDisplaySoundName(role->gender)
           : kind == kDownStage ? item->GetDownStageSoundName(role->gender)
           : kind == kMvp       ? item->GetMvpSoundName(role->gender)
                                : nullptr;
}

uint32_t ModelShowItem::GetFashionId(int32_t kind) const {
    const msg::RoleInfo* const owned = MainPlayer::Instance().GetRole2(_modelID);
    if (!owned) return 0;
    // The order of the slots decides: if two worn items have a suitable sequence, the first one
    // wins.
    for (const msg::FashionSlotProto& slot : owned->fashion_slot_info) {
        if (SequenceOf(ItemOf(slot.goods_id), kind)) return slot.goods_id;
    }
    return 0;
}

bool ModelShowItem::isHaveFashionAnation(uint32_t fashionId) const {
    return SequenceOf(ItemOf(fashionId), kDisplay) != nullptr;
}

bool ModelShowItem::isHaveFashionAudio(int32_t kind) const {
    // Without a suitable item the id is 0, for which ItemOf() and then SoundOf() return null, so
    // the result is false.
    return SoundOf(ItemOf(GetFashionId(kind)), kind) != nullptr;
}

// --- choosing a sequence

int32_t ModelShowItem::ChooseSequence() {
    // The two stage types take precedence. isMvp counts only if stageModel is neither of them.
    const int32_t kind = stageModel == kOnStage || stageModel == kDownStage ? stageModel : isMvp ? kMvp : kDisplay;
    // An item found here is sure to have a sequence of this type, since GetFashionId() skips those
    // without one.
    const FashionItem* const worn = isFashionShow ? ItemOf(GetFashionId(kind)) : nullptr;
    // PlayNextClip() adds 1 before it reads, so -1 makes it start with entry 0.
    seqAnimationIndex = -1;
    LoadSequence(worn ? SequenceOf(worn, kind) : SequenceOfRole(shapeID(), kind), shapeID());
    if (const std::string* const sound = SoundOf(worn, kind)) PlayAnimationSound(*sound);
    return kind;
}

void ModelShowItem::LoadSequence(const Sequence* sequence, uint32_t roleId) {
    // Keeps a copy, so the config's sequence stays untouched. A null pointer gives an empty
    // sequence, with which OnPose() plays nothing.
    seqAnimation = sequence ? *sequence : Sequence();
    if (seqAnimation.empty()) Debug::LogErrorFormat("No SeqAnimation At Player : {0}", roleId);
    if (!model()) return;
    // PlayNextClip() looks clips up by name, so they must be added to the model before it runs.
    for (const AnimationSequence& entry : seqAnimation) _playerModel->CreateAnimation(entry.first, entry.others);
}

void ModelShowItem::OnStage(bool on) {
    // Has no effect for a role that the account doesn't have. Otherwise a clip that is already
    // playing isn't stopped here, and the new sequence takes over once it has ended.
    if (!MainPlayer::Instance().HasRole(_modelID)) return;
    LoadSequence(SequenceOfRole(_modelID, on ? kOnStage : kDownStage), _modelID);
    seqAnimationIndex = 0;
}

void ModelShowItem::RefreshAnimations(const Sequence& sequence) {
    seqAnimationIndex = -1;
    // Must come before LoadSequence(), or it would remove the new clips as well.
    if (model()) _playerModel->RemoveAllAnimationClip();
    LoadSequence(&sequence, _modelID);
}

bool ModelShowItem::PlayFashionAnimation(uint32_t fashionId) {
    const FashionItem* const item = ItemOf(fashionId);
    const Sequence* const sequence = SequenceOf(item, kDisplay);
    if (!sequence) return false;
    RefreshAnimations(*sequence);
    if (const std::string* const sound = SoundOf(item, kDisplay)) PlayAnimationSound(*sound);
    return true;
}

void ModelShowItem::PlayDefalutDisplayAnimation() {
    // If no worn item has a display sequence, the id is 0, PlayFashionAnimation() returns false,
    // and the role's own sequence follows.
    if (PlayFashionAnimation(GetFashionId(kDisplay))) return;
    if (const Sequence* const own = SequenceOfRole(_modelID, kDisplay)) RefreshAnimations(*own);
}

// --- playing the sequence

void ModelShowItem::SetAnimationSeqReset(bool reset) {
    const int32_t last = static_cast<int32_t>(seqAnimation.size()) - 1;
    // The model stays on the last entry for good, so its clip is cut short to let the change show
    // at once. A clip of an earlier entry may finish first.
    if (clips() && seqAnimationIndex == last) clips()->Stop();
    // With three entries, `last` is 2. After a reset, PlayNextClip() goes from -1 to 0. Otherwise
    // it computes min(3, 2) and plays entry 2. For an empty sequence both cases give -1.
    seqAnimationIndex = reset ? -1 : last;
    if (!reset && modelAudio) modelAudio->Stop();
}

ClipPlayer* ModelShowItem::clips() const {
    return model() ? _playerModel->animation() : nullptr;
}

// Runs before clips pose their models, so that a new model is never seen in its default pose.
void ModelShowItem::OnPose(const StageTime& time) {
    // Stands before the early return, so that a change of the mute setting also arrives while no
    // model is animated.
    FollowMute();
    // A model that a match has taken over is no longer animated here.
    if (_modelID == 0 || seqAnimation.empty() || !clips() || model()->parent() != &object()) return;
    if (!clips()->isPlaying()) PlayNextClip();
    // Asks again because PlayNextClip() may have started nothing, if the entry is empty or its
    // clip is missing. The model is shown only once a clip is running.
    if (clips()->isPlaying()) _playerModel->Show(true);
}

void ModelShowItem::PlayNextClip() {
    seqAnimationIndex = std::min(seqAnimationIndex + 1, static_cast<int32_t>(seqAnimation.size()) - 1);
    const std::vector<std::string>& names = seqAnimation[static_cast<size_t>(seqAnimationIndex)].others;
    // The index has already moved on, so the next call tries the following entry.
    if (names.empty()) return;
    // The last of several clips is never chosen at random. This is intended: Range() excludes its upper limit, and the
    // "- 1" excludes one more clip.
    const int32_t drawn =
        _repeatTimes > 0 ? 0 : CosmeticRandom::Instance().Range(0, static_cast<int32_t>(names.size()) - 1);
    // If it starts at 2, the first two clips are the first of their entries, and the third is
    // drawn at random. Only OnCreated() sets the count, so a new model or sequence doesn't restart
    // it.
    _repeatTimes = std::max(_repeatTimes - 1, 0);
    const std::string& name = names[static_cast<size_t>(drawn)];
    if (!clips()->HasClip(name)) return Debug::LogError("Animation Had No  Clip : " + name);
    clips()->CrossFade(name);
}

// --- sounds

void ModelShowItem::FollowMute() {
    const bool isMute = Mute();
    // Goes on only when the setting differs from the one of the previous frame, so the search for
    // the source isn't repeated in each frame.
    if (std::exchange(m_isMute, isMute) == isMute) return;
    if (auto* const voice = object().GetComponentBelow<AudioSource>(Inactive::Include)) voice->set_mute(m_isMute);
}

void ModelShowItem::PlayAnimationSound(const std::string& name) {
    // The mute setting is checked here only, and not again after the wait for the scene.
    if (name.empty() || Mute()) return;
    if (auto sound = AudioManager::Instance().GetClip("Misc/" + name))
        StartRoutine(PlayWhenSceneIsThere(std::move(sound)));
}

// Takes the pointer by value, so the routine itself keeps the clip alive while it waits.
Routine ModelShowItem::PlayWhenSceneIsThere(std::shared_ptr<const AudioClip> sound) {
    while (ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading) co_await NextFrame();
    // Played through AudioManager and not through modelAudio, which is the source that
    // SetAnimationSeqReset() stops.
    AudioManager::Instance().PlaySound(sound);
}

}  // namespace hc
