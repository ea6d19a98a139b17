// The model of one player: a body with its skin, a head, clothes and clips. In a match PlayerView moves it; in the hall
// it is used to try on clothes. Everything is loaded synchronously. Missing parts are logged and omitted.
//
// There are two types of clothes. Some, such as hair and glasses, are attached to a bone (in function names:
// "fitting"). The others are meshes that share the body's skeleton. PlayerModelClothes.cpp puts both on and takes them
// off. The scene owns the model's objects.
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
    // A copy of the player's data, because the model may outlive him.
    struct Appearance {
        explicit Appearance(const Player& player);

        uint32_t id;  // id of the player's role
        core::GenderType gender;
        core::BodyType bodyType;
        Vector3 scale;
        std::vector<uint32_t> fashion;  // ids of the clothes that the player has chosen to show
    };
    using AppearancePtr = std::shared_ptr<const Appearance>;

    explicit PlayerModel(const Player* player) : PlayerModel(std::make_shared<const Appearance>(*player)) {}
    explicit PlayerModel(AppearancePtr player);
    ~PlayerModel() override;

    // The size of a model on the loading screen, relative to its size in a match.
    static constexpr float kPreviewScale = 0.6f;

    // ---- loading
    // Loads the body of a shape. With `isFashion`, records the shape's clothes as worn, so that UndressAll() can take
    // them off.
    void Init(const RoleShape& shape, bool isFashion);
    void OnLoadPlayerBody(SceneObject* bodyTemplate);
    void OverridePlayer(const Player* player) { m_player = std::make_shared<const Appearance>(*player); }

    const AppearancePtr& player() const { return m_player; }
    SceneObject* sceneObject() const { return m_object.get(); }  // nullptr until the body is loaded
    ClipPlayer* animation() const;
    const std::string& layerName() const { return _layerName; }
    void set_layerName(const std::string& name) { _layerName = name; }
    bool hideFashion() const { return _hideFashion; }  // unused here; scripts can store a value in it
    void set_hideFashion(bool hide) { _hideFashion = hide; }

    // ---- bones. The root is turned so that its z axis points up.
    SceneObject* root() const { return m_root.get(); }
    SceneObject* ball() const { return m_ball.get(); }
    SceneObject* catchBall() const { return m_catchBall.get(); }
    SceneObject* head() const { return m_head.get(); }
    SceneObject* pelvis() const { return m_pelvis.get(); }
    SceneObject* hand() const { return m_hand.get(); }
    SceneObject* GetBone(const std::string& name) const;  // "Head", "R Hand"

    // ---- appearance
    void Show(bool show);
    // Fades the model in or out by one step. Call this in each frame.
    void FadeTo(bool show, float deltaTime);
    float faded() const { return m_faded; }  // 0: fully visible; 1: invisible
    void EnableGrey(bool isGrey);
    // Makes the model white for a moment.
    void SetGetBallHightLight();
    void SetSparkMaterial(const std::shared_ptr<Material>& material);  // lasts until RestoreMaterial()
    void RestoreMaterial();  // ends SetGetBallHightLight() and SetSparkMaterial()
    void SetMainColor(const Colour& colour, bool bOrig);
    // Sets the render queue of the particles on the model.
    void ChangeRQ(int renderQueue);
    void SetPlaneShadow(const Vector4& lightDirection);

    // ---- clothes, by their ids; 0 means no item
    static bool CheckIsFitting(eBodyPartName part);
    // Puts on an item, and takes off what is worn on the same parts of the body.
    void DressOnFashion(uint32_t id);
    // Takes off an item. On the same parts of the body, puts on the default clothes of the role
    // MainPlayer::MasterID(), even if the model shows another role.
    void DressDownFashion(uint32_t id);
    // Puts on an item. First takes off the items that are recorded as worn on `part`, and on the other parts that the
    // new item covers.
    void ChangeDress(uint32_t id, eBodyPartName part);
    void UndressAll();
    void _DressUp(const std::string& unused, uint32_t id);
    void _DressDown(const std::string& unused, uint32_t id);
    void _FittingUp(uint32_t id);
    void _FittingDown(uint32_t id);
    void WearPointFashion(uint32_t id);
    void UnWearPointFashion(uint32_t id);

    // ---- clips
    // Adds clips for a match. If the player's role has its own version of a clip in `actions`, that is used instead.
    // Returns false if there is no body, or if its type is unknown.
    bool CreateAnimation(const std::vector<std::string>& specifiedAnims, const AnimationManager* actions);
    // Adds clips from a folder of the player's body type. Returns false if none could be loaded.
    bool CreateAnimation(const std::string& animationPath, const std::vector<std::string>& animations);
    static std::vector<std::shared_ptr<const Clip>> LoadAniamtions(core::BodyType bodyType, const std::string& path,
                                                                   const std::vector<std::string>& names);
    void RemoveAllAnimationClip();
    void RemoveAnimation(const std::vector<std::string>& names);

    Vector3 actScale = Vector3::one;  // scale in the preview; the scale in a match is computed from it
    bool AutoDressUp = true;          // whether to put on the role's chosen clothes when the body is loaded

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

    AppearancePtr m_player;  // never nullptr
    Ref<SceneObject> m_object;
    Ref<SceneObject> m_root, m_ball, m_catchBall, m_head, m_pelvis, m_hand;
    uint32_t _shapeID = 0;  // id of the body
    RoleShape _shape;
    bool m_bFashionMode = false;
    std::string _layerName = "Player";
    bool _hideFashion = false;
    bool _visible = false;
    float m_faded = 0;
    Colour mOriginalColor;
    std::vector<std::pair<Ref<Renderer>, std::shared_ptr<Material>>> m_beforeFlash;
    OrderedMap<std::string, int> hidenItems;  // hidden meshes of the body, and how many worn items cover each
    std::vector<Ref<SpringBoneCollider>> _boneColliders;
    std::array<uint32_t, static_cast<size_t>(eBodyPartName::MAX_COUNT)> _currentWearingParts{};
};

}  // namespace hc
