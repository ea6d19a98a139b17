// The figure of one player: a body in the skin of its shape, a head, clothes and clips. A match's player view moves it,
// and the hall's preview tries clothes on it. All is loaded at once, and what is missing is logged and left out.
//
// Clothes are of two kinds: fitted ones hang on a bone (hair, glasses), the others are meshes on the body's own
// skeleton. PlayerModelClothes.cpp puts both on and takes them off. The figure's objects belong to the scene.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"
#include "stage/maths/Colour.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class AnimationManager;
class Clip;
class ClipPlayer;
class Material;
class Player;
class Renderer;
class SpringBoneCollider;
struct FashionItem;
struct FashionMatch;
struct pointsFashionData;

class PlayerModel : public Referable {
public:
    // What it keeps of its player, who may be gone before it.
    struct Appearance {
        explicit Appearance(const Player& player);

        uint32_t id;  // of his role
        core::GenderType gender;
        core::BodyType bodyType;
        Vector3 scale;
        std::vector<uint32_t> fashion;  // that he wants to be seen in
    };
    using AppearancePtr = std::shared_ptr<const Appearance>;

    explicit PlayerModel(const Player* player) : PlayerModel(std::make_shared<const Appearance>(*player)) {}
    explicit PlayerModel(AppearancePtr player);
    ~PlayerModel() override;

    // Of its size in a match, as which the loading screen shows it.
    static constexpr float kPreviewScale = 0.6f;

    // ---- loading
    // In fashion mode it knows from the start what is worn where.
    void Init(const RoleShape& shape, bool isFashion);
    void OnLoadPlayerBody(SceneObject* bodyTemplate);
    void OverridePlayer(const Player* player) { m_player = std::make_shared<const Appearance>(*player); }

    const AppearancePtr& player() const { return m_player; }
    SceneObject* sceneObject() const { return m_object.get(); }  // none until the body is loaded
    ClipPlayer* animation() const;
    const std::string& layerName() const { return _layerName; }
    void set_layerName(const std::string& name) { _layerName = name; }
    bool hideFashion() const { return _hideFashion; }  // the scripts' own
    void set_hideFashion(bool hide) { _hideFashion = hide; }

    // ---- bones. The root lies on its back: its z points up.
    SceneObject* root() const { return m_root.get(); }
    SceneObject* ball() const { return m_ball.get(); }
    SceneObject* catchBall() const { return m_catchBall.get(); }
    SceneObject* head() const { return m_head.get(); }
    SceneObject* pelvis() const { return m_pelvis.get(); }
    SceneObject* hand() const { return m_hand.get(); }
    SceneObject* GetBone(const std::string& name) const;  // "Head", "R Hand"

    // ---- looks
    void Show(bool show);
    // In each frame, a step towards being seen or not.
    void FadeTo(bool show, float deltaTime);
    float faded() const { return m_faded; }  // 1: nothing of him is seen
    void EnableGrey(bool isGrey);
    // White for a moment.
    void SetGetBallHightLight();
    void SetSparkMaterial(const std::shared_ptr<Material>& material);
    void RestoreMaterial();  // ends either
    void SetMainColor(const Colour& colour, bool bOrig);
    // Of the particles that it wears.
    void ChangeRQ(int renderQueue);
    void SetPlaneShadow(const Vector4& lightDirection);

    // ---- clothes, by their ids; 0 is none
    static bool CheckIsFitting(eBodyPartName part);
    // In place of what its shape wears there, and back again.
    void DressOnFashion(uint32_t id);
    void DressDownFashion(uint32_t id);
    // In place of what it is known to wear on that part, and on the others that the item covers.
    void ChangeDress(uint32_t id, eBodyPartName part);
    void UndressAll();
    void _DressUp(const std::string& unused, uint32_t id);
    void _DressDown(const std::string& unused, uint32_t id);
    void _FittingUp(uint32_t id);
    void _FittingDown(uint32_t id);
    void WearPointFashion(uint32_t id);
    void UnWearPointFashion(uint32_t id);

    // ---- clips
    // Those of a match, or what the player's role plays in their place.
    bool CreateAnimation(const std::vector<std::string>& specifiedAnims, const AnimationManager* actions);
    // From a folder of its build.
    bool CreateAnimation(const std::string& animationPath, const std::vector<std::string>& animations);
    static std::vector<std::shared_ptr<const Clip>> LoadAniamtions(core::BodyType bodyType, const std::string& path,
                                                                   const std::vector<std::string>& names);
    void RemoveAllAnimationClip();
    void RemoveAnimation(const std::vector<std::string>& names);

    Vector3 actScale = Vector3::one;  // how large a preview shows it
    bool AutoDressUp = true;          // puts on what the role wears when the body is loaded

private:
    void FindBones();
    void FindBoneColliders();
    void ApplySkin();
    void AttachHead();
    void DressAsShapeAndRole();
    void ApplyLayer();
    SceneObject* BoneOf(const FashionItem& item) const;
    ClipPlayer& EnsureAnimation();
    std::vector<Renderer*> ownRenderers() const;
    void EndFlash();
    void SetFaded(float faded);
    void ShowFaded(Renderer& renderer) const;
    void WearMeshes(const std::string& path);
    void TakeOffMeshes(const std::string& path);

    const FashionItem* FindItem(uint32_t id) const;
    const FashionMatch* MatchOf(const FashionItem& item) const;
    bool CanPutOn(uint32_t id) const;
    void PutOn(uint32_t id, eBodyPartName part);
    void TakeOff(uint32_t id, eBodyPartName part);
    void ForgetWorn(uint32_t id);
    void CoverBodyParts(const FashionMatch& match, bool isCovered);
    void WearPoint(const pointsFashionData& point);

    AppearancePtr m_player;  // there always is one
    Ref<SceneObject> m_object;
    Ref<SceneObject> m_root, m_ball, m_catchBall, m_head, m_pelvis, m_hand;
    uint32_t _shapeID = 0;  // of its body
    RoleShape _shape;
    bool m_bFashionMode = false;
    std::string _layerName = "Player";
    bool _hideFashion = false;
    bool _visible = false;
    float m_faded = 0;
    Colour mOriginalColor;
    std::vector<std::pair<Ref<Renderer>, std::shared_ptr<Material>>> m_beforeFlash;
    OrderedMap<std::string, int> hidenItems;  // meshes of the body, and how many worn items cover each
    std::vector<Ref<SpringBoneCollider>> _boneColliders;
    std::array<uint32_t, static_cast<size_t>(eBodyPartName::MAX_COUNT)> _currentWearingParts{};
};

}  // namespace hc
