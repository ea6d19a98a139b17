// A role as a living, dressed model on a screen: in the hall, and on the cards of the loading screen. Give it an id,
// and it builds the model below its own object, with a ball and a word of greeting. It drives no match; the player that
// it makes is only what the model reads its build from.
//
// The model plays a sequence, from the role's row or from something that he wears: one clip of each entry, and then
// clips of the last one by chance. ModelShowItemClips.cpp has that, and its sounds.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/EnumNames.h"
#include "matchcore/config/AnimationSequence.h"
#include "schema/Namespaces.h"
#include "schema/msg/Items.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class AudioSource;
class Camera;
class ClipPlayer;
class ParticleSystem;
class PlayerModel;
class Texture;
struct AudioClip;
struct FashionItem;
struct TeamMember;

// ModelShowItem::CameraAlignmentType: a point of the picture.
enum class CameraAlignment { Top, Bottom, Left, Right, LeftTop, LeftBottom, RightTop, RightBottom, Center };
HC_ENUM_NAMES(CameraAlignment, Top, Bottom, Left, Right, LeftTop, LeftBottom, RightTop, RightBottom, Center)

class ModelShowItem : public Component {
public:
    using CameraAlignmentType = CameraAlignment;
    using Sequence = std::vector<AnimationSequence>;
    // The kinds of sequences, as scripts number them.
    static constexpr int32_t kDisplay = 0, kOnStage = 1, kDownStage = 2, kMvp = 3;

    ModelShowItem();
    ~ModelShowItem() override;

    // --- the model
    // A role, or a computer player; it is built at once. 0 hides it.
    uint32_t ModelID() const { return _modelID; }
    void set_ModelID(uint32_t id);
    const std::shared_ptr<PlayerModel>& playerModel() const { return _playerModel; }
    SceneObject* GetSkeleton(const std::string& path) const;

    // --- how it stands
    bool Rotation() const { return _needRotation; }  // a finger may turn it
    void set_Rotation(bool canTurn);
    float ModelScale() const { return _scaleValue; }
    void set_ModelScale(float scale);
    const Vector3& ModelRotation() const { return _rotateValue; }  // until it is built again
    void set_ModelRotation(const Vector3& degrees);
    void EffectScale();
    void SetPlaneShadow(const Vector4& lightDirection);

    // --- drawn into a texture, which all previews share
    Camera& RenderCamera() const;
    std::shared_ptr<const Texture> CameraRenderTexture() const;
    // Moves the model so that a point of the world comes to that point of the picture. `isFixed`: it stays there when
    // it is built again.
    void AlignmentCamera(const Vector3& point, CameraAlignmentType type, bool isFixed);

    // --- all previews
    static void HideExcept(const ModelShowItem* kept);
    static void ResumeHidden();
    static bool Mute();
    static void set_Mute(bool mute);

    // --- what it plays
    // From the first entry again; or else on to the last one, and silent.
    void SetAnimationSeqReset(bool reset);
    void OnStage(bool on);
    void RefreshAnimations(const Sequence& sequence);
    // False for an item without a show of its own.
    bool PlayFashionAnimation(uint32_t fashionId);
    bool isHaveFashionAnation(uint32_t fashionId) const;
    void PlayDefalutDisplayAnimation();
    // The first thing that the account's role wears which has a sequence of that kind; 0 for none.
    uint32_t GetFashionId(int32_t kind) const;
    bool isHaveFashionAudio(int32_t kind) const;
    void PlayAnimationSound(const std::string& name);

    // --- what counts when it is built
    bool m_loadingUse = false;  // for a match, which brings its own ball
    bool isHideFashion = false;
    bool IsFashion = false;
    bool AutoDressUp = true;  // in what the account's own role wears, if it has him; else in these:
    std::optional<std::vector<msg::FashionSlotProto>> fashion_slot_info;
    uint32_t is_show_fashion = 1;
    std::string AccID;
    int32_t stageModel = kDisplay;  // the kind of its first sequence
    bool isMvp = false;
    bool isFashionShow = true;  // clothes may bring their sequences
    int32_t playInitAudio = 1;  // 1: he greets
    bool resetPlaySound = true;
    bool IsDynamicScale = true;  // the scale counts from his size in the world, not in units
    bool IsHall = false;         // he has the size that he has in a match
    bool showBall = true;
    bool isRenderTexture = false;
    int32_t renderTextureWidth = 450;  // if it is the first to need one
    std::string _layerName = "GUI";
    Ref<AudioSource> modelAudio;

protected:
    void OnCreated() override;
    void OnPose(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct Sitter;

    // --- building
    void ShowModel();
    void RemoveModel();
    TeamMember MemberFor(uint32_t roleId);
    bool BuildModel(uint32_t roleId);
    void PlaceModel();
    void ScaleModel();
    void Greet(uint32_t roleId, int32_t kind);
    void PutBallInHand();
    SceneObject* model() const;
    uint32_t shapeID() const;

    // --- playing
    int32_t ChooseSequence();
    void LoadSequence(const Sequence* sequence, uint32_t roleId);
    const Sequence* SequenceOf(const FashionItem* item, int32_t kind) const;
    const std::string* SoundOf(const FashionItem* item, int32_t kind) const;
    void PlayNextClip();
    ClipPlayer* clips() const;
    void FollowMute();
    Routine PlayWhenSceneIsThere(std::shared_ptr<const AudioClip> sound);

    uint32_t _modelID = 0;
    std::unique_ptr<Sitter> m_sitter;
    std::shared_ptr<PlayerModel> _playerModel;
    Ref<SceneObject> _goBall;
    std::vector<Ref<ParticleSystem>> _scaledParticleSystems;
    Vector3 _originalScale = Vector3::one;
    Vector3 _rotateValue;
    float _scaleValue = 0.7f;
    bool _needRotation = false;
    bool _isSetCameraFixed = false;

    Sequence seqAnimation;
    int32_t seqAnimationIndex = -1;
    bool m_isMute = false;
    int32_t _repeatTimes = 0;  // first clips that it plays before chance takes over
};

}  // namespace hc
