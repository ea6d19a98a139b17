// Shows a role as a dressed, animated model on a UI screen: in the hall, and on the cards of the loading screen.
// Setting ModelID builds the model as a child of this component's object, with a ball and a spoken greeting. This also
// creates a player of the match engine, from whom the model reads its body and clothes. He takes part in no match.
//
// The model plays a sequence of clips, from the role's row or from an item that the role wears. Each entry of the
// sequence is a list of clips. The model plays one clip of each entry, and then continues with random clips of the last
// entry. ModelShowItemClips.cpp contains this part, and the sounds.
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

// A point of the rendered image, to which a model is aligned. Also called ModelShowItem::CameraAlignmentType.
enum class CameraAlignment { Top, Bottom, Left, Right, LeftTop, LeftBottom, RightTop, RightBottom, Center };
HC_ENUM_NAMES(CameraAlignment, Top, Bottom, Left, Right, LeftTop, LeftBottom, RightTop, RightBottom, Center)

class ModelShowItem : public Component {
public:
    using CameraAlignmentType = CameraAlignment;
    using Sequence = std::vector<AnimationSequence>;
    // Types of sequences, with the numbers that scripts use.
    static constexpr int32_t kDisplay = 0, kOnStage = 1, kDownStage = 2, kMvp = 3;

    ModelShowItem();
    ~ModelShowItem() override;

    // --- the model
    // The id of a role or a computer player. Setting it builds the model. 0 hides the model.
    uint32_t ModelID() const { return _modelID; }
    void set_ModelID(uint32_t id);
    const std::shared_ptr<PlayerModel>& playerModel() const { return _playerModel; }
    SceneObject* GetSkeleton(const std::string& path) const;

    // --- rotation and scale
    bool Rotation() const { return _needRotation; }  // whether a finger can turn the model
    void set_Rotation(bool canTurn);
    float ModelScale() const { return _scaleValue; }
    void set_ModelScale(float scale);
    const Vector3& ModelRotation() const { return _rotateValue; }  // is lost when the model is built again
    void set_ModelRotation(const Vector3& degrees);
    void EffectScale();
    void SetPlaneShadow(const Vector4& lightDirection);

    // --- rendering into a texture, which all previews share
    Camera& RenderCamera() const;
    std::shared_ptr<const Texture> CameraRenderTexture() const;
    // Moves the model so that `point`, in world space, appears at the point `type` of the image. With `isFixed`, models
    // that are built later aren't aligned automatically.
    void AlignmentCamera(const Vector3& point, CameraAlignmentType type, bool isFixed);

    // --- all previews
    static void HideExcept(const ModelShowItem* kept);
    static void ResumeHidden();
    static bool Mute();
    static void set_Mute(bool mute);

    // --- clips and sounds
    // Restarts the sequence. If `reset` is false, jumps to its last entry instead, and stops the greeting.
    void SetAnimationSeqReset(bool reset);
    void OnStage(bool on);
    void RefreshAnimations(const Sequence& sequence);
    // Plays the sequence and the sound of an item. Returns false if the item has no sequence.
    bool PlayFashionAnimation(uint32_t fashionId);
    bool isHaveFashionAnation(uint32_t fashionId) const;
    void PlayDefalutDisplayAnimation();
    // Returns the id of the first item that the account's role wears and that has a sequence of the type `kind`, or 0.
    uint32_t GetFashionId(int32_t kind) const;
    bool isHaveFashionAudio(int32_t kind) const;  // whether the item GetFashionId(kind) has a sound
    void PlayAnimationSound(const std::string& name);

    // --- settings that are read when the model is built; IsFashion has no effect
    bool m_loadingUse = false;  // for a match's loading screen; the match adds the ball
    bool isHideFashion = false;
    bool IsFashion = false;
    bool AutoDressUp = true;  // whether the model wears what the account's role wears
    // What the model wears if AutoDressUp is false, or if the account doesn't have the role.
    std::optional<std::vector<msg::FashionSlotProto>> fashion_slot_info;
    uint32_t is_show_fashion = 1;
    std::string AccID;
    int32_t stageModel = kDisplay;  // type of the first sequence
    bool isMvp = false;
    bool isFashionShow = true;  // whether clothes may replace the role's sequence with their own
    int32_t playInitAudio = 1;  // 1: plays the greeting
    bool resetPlaySound = true;
    bool IsDynamicScale = true;  // whether ModelScale is relative to the role's size in a match
    bool IsHall = false;         // whether a new model ignores ModelScale, and has the role's scale in a match
    bool showBall = true;
    bool isRenderTexture = false;
    int32_t renderTextureWidth = 450;  // in pixels; only the first preview that needs a texture sets its width
    std::string _layerName = "GUI";
    Ref<AudioSource> modelAudio;

protected:
    void OnCreated() override;
    void OnPose(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct PreviewPlayer;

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
    std::unique_ptr<PreviewPlayer> m_previewPlayer;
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
    int32_t _repeatTimes = 0;  // how many more clips are the first of their entry; later ones are chosen at random
};

}  // namespace hc
