/*
 * Builds a role's model below the component's object and sets its place, size, voice and ball. A
 * new id leads to ShowModel(), which removes the old model, builds the next from config rows and a
 * PreviewPlayer, and then runs the remaining steps in a fixed order, since later ones need the
 * model and the sequence type found earlier. PreviewStudio holds what the previews share: the
 * render camera, the list of instances and the list of hidden ones.
 */
#include "client/views/preview/ModelShowItem.h"

#include <array>

#include "base/Debug.h"
#include "client/account/ConvertRoleInfo.h"
#include "client/account/MainPlayer.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/Geometry.h"
#include "client/common/Hierarchy.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/preview/PreviewStudio.h"
#include "client/views/preview/UIModelRotate.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/MatchConfig.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "stage/draw/Texture.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

// Smaller ids are role ids already. From this one on, ShowModel() asks NPCDataConfig for the role:
// 10000 is used as it is, 10001 is looked up.
constexpr uint32_t kFirstNpcID = 10001;
// With the default width of 450 pixels, the texture is 900 pixels high.
constexpr int kTextureHeightByWidth = 2;

// The points stand in the order of the enum CameraAlignment, with y = 1 at the top, so both lists
// must change together. Bottom has index 1 and gives {0.5, 0}. A number outside the enum gives the
// default Vector2.
Vector2 ViewportPointOf(CameraAlignment type) {
    constexpr std::array<Vector2, 9> kPoints = {
        {{0.5f, 1}, {0.5f, 0}, {0, 0.5f}, {1, 0.5f}, {0, 1}, {0, 0}, {1, 1}, {1, 0}, {0.5f, 0.5f}}};
    const auto index = static_cast<size_t>(type);
    return index < kPoints.size() ? kPoints[index] : Vector2();
}

}  // namespace

// A player of the match engine, from whom the model reads its body and clothes. He needs a team of his own.
struct ModelShowItem::PreviewPlayer {
    explicit PreviewPlayer(const TeamMember& member) : player(member, &team, 0) {}

    // Must stay above `player`. Members are created in this order and destroyed in reverse, so the
    // team exists for as long as the player who points to it.
    Team team{TeamSide::eNone};
    Player player;
};

// The constructor and destructor are defined here because the unique_ptr to PreviewPlayer needs
// the complete type, which the header only declares.
ModelShowItem::ModelShowItem() = default;
ModelShowItem::~ModelShowItem() = default;

// --- creation and destruction

void ModelShowItem::OnCreated() {
    PreviewStudio::Instance().instances.emplace_back(this);
    // Range() excludes its upper limit, so this gives 1, 2 or 3 clips that are played before the
    // random choice begins.
    _repeatTimes = CosmeticRandom::Instance().Range(1, 4);
    // Catches up on an id that was set while the object was still below the template root. A model
    // that exists already isn't built twice.
    if (_modelID != 0 && !_playerModel) ShowModel();
    if (!isRenderTexture) return;
    // Called for its side effect: it creates the shared camera if there is none yet.
    RenderCamera();
    if (!object().GetComponent<Widget>()) object().AddComponent<TextureWidget>();
}

void ModelShowItem::OnDestroyed() {
    // Existing() can return null, and then there are no lists left to clean up.
    if (PreviewStudio* const studio = PreviewStudio::Existing()) {
        std::erase(studio->instances, Ref<ModelShowItem>(this));
        std::erase(studio->hiddenInstances, Ref<ModelShowItem>(this));
    }
}

// --- building

void ModelShowItem::set_ModelID(uint32_t id) {
    // The id isn't compared with the old one, so setting the same id again rebuilds the model, for
    // instance after a change of clothes.
    _modelID = id;
    // If this object belongs to an XML template, or to a copy that is still being created, the copy's OnCreated()
    // builds the model later.
    if (!object().IsBelow(World::Instance().templateRoot())) ShowModel();
}

SceneObject* ModelShowItem::model() const {
    return _playerModel ? _playerModel->sceneObject() : nullptr;
}

// Needs m_previewPlayer, so call it only after BuildModel() has created him.
uint32_t ModelShowItem::shapeID() const {
    return static_cast<uint32_t>(m_previewPlayer->player.m_shapeID);
}

void ModelShowItem::ShowModel() {
    Debug::LogFormat("显示模型 _modelID={0}", _modelID);
    // The hidden model isn't destroyed here. It stays until the next id other than 0 replaces it.
    if (_modelID == 0) {
        if (model()) model()->SetActive(false);
        return;
    }
    // Comes before the build, so if BuildModel() fails, the previous role isn't left standing
    // under the new id.
    RemoveModel();
    const uint32_t roleId =
        _modelID < kFirstNpcID ? _modelID : ConfigManager::GetConfig<NPCDataConfig>()->GetShapeID(_modelID);
    if (!BuildModel(roleId)) return;
    const int32_t kind = ChooseSequence();
    PlaceModel();
    ScaleModel();
    model()->name = std::to_string(roleId);
    // The component that turns a model sits on the model itself, so each new model needs the
    // setting again.
    set_Rotation(_needRotation);
    Greet(roleId, kind);
    model()->SetActive(true);
    if (!m_loadingUse && showBall) PutBallInHand();
    // Runs after PutBallInHand(), so that the ball, now part of the model's hierarchy, gets the
    // layer too.
    object().layer = Layer(_layerName);
    GameUtils::SetLayerRecursive(model(), object().layer);
}

void ModelShowItem::RemoveModel() {
    // Keeps the ball for the next model.
    if (_goBall) {
        _goBall->SetActive(false);
        _goBall->SetParent(&object());
    }
    if (SceneObject* const old = model()) {
        _playerModel->UndressAll();
        old->SetActive(false);  // otherwise this frame would show both models
        old->Destroy();
    }
    _playerModel.reset();
    seqAnimation.clear();
}

TeamMember ModelShowItem::MemberFor(uint32_t roleId) {
    TeamMember member;
    core::RoleInfoCore& record = member.roleInfo;
    // The account's own record is used only if AutoDressUp is set and the account has the role.
    // Otherwise a record is put together from the settings of this component.
    if (const msg::RoleInfo* const owned = AutoDressUp ? MainPlayer::Instance().GetRoleInfo(roleId) : nullptr) {
        record = GameUtils::ConvertRoleInfo(*owned);
        record.is_show_fashion = is_show_fashion;
    } else {
        record.id = _modelID;
        record.acc_id = AccID;
        if (fashion_slot_info) {
            for (const auto& slot : *fashion_slot_info)
                record.fashion_slot_info.push_back(core::conv::Converter::ToCore(slot));
            record.is_show_fashion = is_show_fashion;
            // Makes the model wear the clothes that were just copied. BuildModel() passes the flag
            // to the model only after this method has returned.
            AutoDressUp = true;
        }
    }
    // A player needs an account id, even if no account has the role.
    if (record.acc_id.empty()) record.acc_id = "preview";
    return member;
}

bool ModelShowItem::BuildModel(uint32_t roleId) {
    const RoleBaseData* const row = ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(roleId);
    if (!row) {
        Debug::LogWarningFormat("No shape found!shapeID={0}", roleId);
        return false;
    }
    const RoleShape* const shape =
        ConfigManager::GetConfig<RoleShapeConfig>()->GetConfig(static_cast<uint32_t>(row->shape));
    if (!shape) {
        Debug::LogErrorFormat("No role shape data found for player: {0}", roleId);
        return false;
    }
    // RemoveModel() has already released _playerModel, which refers to the player that is replaced
    // here.
    m_previewPlayer = std::make_unique<PreviewPlayer>(MemberFor(roleId));
    _playerModel = std::make_shared<PlayerModel>(&m_previewPlayer->player);
    // These settings are made before Init(), which builds the body.
    _playerModel->set_hideFashion(isHideFashion);
    _playerModel->AutoDressUp = AutoDressUp;
    _playerModel->set_layerName(_layerName);
    _playerModel->Init(*shape, !m_loadingUse);
    return model() != nullptr;
}

void ModelShowItem::PlaceModel() {
    Transform& place = model()->transform;
    // Read before the model gets its parent: Keep::World preserves the size in the world, and so
    // may change the local scale.
    _playerModel->actScale = place.localScale();
    model()->SetParent(&object(), Keep::World);
    if (isRenderTexture) {
        place.set_localPosition({10000, 0, -200});
        const SceneObject* const feet = GetSkeleton("root/Bip001/Bip001 Footsteps");
        // Takes a point 0.1 below the feet, which leaves a small margin under them at the lower
        // edge of the image. Without that bone, the model's own position serves instead.
        const Vector3 ground = (feet ? feet->transform : place).position() - Vector3{0, 0.1f, 0};
        if (!_isSetCameraFixed) AlignmentCamera(ground, CameraAlignment::Bottom, false);
    } else if (_layerName == "UI" || _layerName == "GUI") {
        place.set_localPosition({0, 0, -200});
    }
    place.set_localEulerAngles({0, 180, 0});
}

void ModelShowItem::ScaleModel() {
    if (IsDynamicScale) {
        // Must be read after PlaceModel() has set the parent, and before set_ModelScale()
        // overwrites the value.
        _originalScale = model()->transform.localScale();
        _playerModel->actScale *= _scaleValue;
        _scaledParticleSystems.clear();
        EffectScale();
    }
    set_ModelScale(_scaleValue);
    // Comes last because it replaces the scale that set_ModelScale() has just set.
    if (IsHall) model()->transform.set_localScale(IM::Utils::Convert(m_previewPlayer->player.scale()));
}

void ModelShowItem::Greet(uint32_t roleId, int32_t kind) {
    const std::vector<std::string>* const lines =
        ConfigManager::GetConfig<BaseDataConfig>()->GetPlayerSoundByID(roleId);
    if (Mute() || playInitAudio != 1 || !lines || lines->empty()) return;
    if (!modelAudio) {
        modelAudio = object().AddComponent<AudioSource>();
        // The volume is set only for a source that is created here. One that was assigned from
        // outside keeps its own.
        modelAudio->set_volume(ConfigManager::GetConfig<CommonConfig>()->GetFloat("gOutMatchRoleVolume"));
    }
    const Asset line = ResourceLoadManager::Instance().GetResources("Audio/ChooseRole/" + lines->front(), true,
                                                                    ResourceTag::etUISoundClick);
    modelAudio->set_clip(line.As<AudioClip>());
    // If a worn item has a sound for this type of sequence, the greeting is loaded but not played,
    // so that the two don't overlap.
    if (object().activeInHierarchy() && resetPlaySound && !isHaveFashionAudio(kind)) modelAudio->Play();
}

void ModelShowItem::PutBallInHand() {
    SceneObject* const hand = model()->FindDeep("ball");
    if (!hand) return;
    // RemoveModel() saves the ball, so it is created once and then moves from model to model.
    if (!_goBall) {
        const SceneObject* const ball =
            ResourceLoadManager::Instance().LoadPrefab("Prefab/DynObject/basketBall", true, ResourceTag::etDynObject);
        if (!ball) return;
        _goBall = Instantiate(*ball);
    }
    _goBall->SetParent(hand);
    // Clears the offset that the ball may have kept from its previous parent.
    _goBall->transform.set_local({}, Quaternion::identity, Vector3::one);
    _goBall->SetActive(true);
}

SceneObject* ModelShowItem::GetSkeleton(const std::string& path) const {
    return model() && !path.empty() ? model()->Find(path) : nullptr;
}

// --- rotation and scale

void ModelShowItem::set_Rotation(bool canTurn) {
    // Is stored even without a model, and ShowModel() applies it later.
    _needRotation = canTurn;
    if (!model()) return;
    if (auto* const turning = model()->GetComponent<UIModelRotate>()) {
        turning->set_enabled(canTurn);
    } else if (canTurn) {
        model()->AddComponent<UIModelRotate>();
    }
}

void ModelShowItem::set_ModelScale(float scale) {
    _scaleValue = scale;
    // With an original scale of 2 and a ModelScale of 0.7, the result is 1.4. Without
    // IsDynamicScale it is 0.7.
    if (model()) model()->transform.set_localScale((IsDynamicScale ? _originalScale : Vector3::one) * scale);
}

void ModelShowItem::set_ModelRotation(const Vector3& degrees) {
    _rotateValue = degrees;
    if (model()) model()->transform.set_localEulerAngles(degrees);
}

// Scales each particle effect once. Effects that scale with their object are skipped.
void ModelShowItem::EffectScale() {
    if (!model()) return;
    // Drops references to effects that no longer exist, such as those of a destroyed model.
    std::erase(_scaledParticleSystems, Ref<ParticleSystem>());
    for (ParticleSystem* effect : model()->GetComponentsBelow<ParticleSystem>(Inactive::Include)) {
        if (effect->scalesWithObject || std::ranges::count(_scaledParticleSystems, Ref<ParticleSystem>(effect)) > 0)
            continue;
        // The values are multiplied in place, so a second pass would compound them: 0.7 twice
        // gives 0.49. The list prevents this, which also means that a later change of ModelScale
        // doesn't reach effects already in it.
        effect->startSize *= _scaleValue;
        effect->startSpeed *= _scaleValue;
        effect->startRotation *= _scaleValue;
        _scaledParticleSystems.emplace_back(effect);
    }
}

void ModelShowItem::SetPlaneShadow(const Vector4& lightDirection) {
    if (_playerModel) _playerModel->SetPlaneShadow(lightDirection);
}

// --- rendering into a texture

Camera& ModelShowItem::RenderCamera() const {
    Ref<Camera>& camera = PreviewStudio::Instance().renderCamera;
    // Whichever preview comes first gives the camera its name and size. Later callers get the same
    // camera, whatever their own width is.
    if (!camera) {
        camera = PreviewStudio::MakeCamera(object().name + "_renderTexture", renderTextureWidth,
                                           renderTextureWidth * kTextureHeightByWidth, 1);
    }
    return *camera;
}

std::shared_ptr<const Texture> ModelShowItem::CameraRenderTexture() const {
    return RenderCamera().target;
}

void ModelShowItem::AlignmentCamera(const Vector3& point, CameraAlignmentType type, bool isFixed) {
    if (!isRenderTexture || !model()) return;
    const Camera& camera = RenderCamera();
    const float distance = (camera.nearZ + camera.farZ) / 2;
    const Vector2 inPicture = ViewportPointOf(type);
    // Adds the distance from `point` to the model's origin to the target. If the target is x = 10,
    // `point` is x = 2 and the model is at x = 3, the model moves to x = 11, and `point` lands on
    // 10.
    Vector3 place =
        camera.ViewportToWorld({inPicture.x, inPicture.y, distance}) - point + model()->transform.position();
    // Replaces the computed depth, so the z of `point` has no influence.
    place.z = distance;
    model()->transform.set_position(place);
    _isSetCameraFixed = isFixed;
}

// --- all previews

void ModelShowItem::HideExcept(const ModelShowItem* kept) {
    PreviewStudio& studio = PreviewStudio::Instance();
    // Loops over a copy, because deactivating an object may run code that changes the list. If
    // `kept` is null, no preview is spared.
    for (const Ref<ModelShowItem>& preview : std::vector(studio.instances)) {
        if (!preview || preview.get() == kept) continue;
        studio.hiddenInstances.push_back(preview);
        preview->object().SetActive(false);
    }
}

void ModelShowItem::ResumeHidden() {
    // Empties the list before any object is activated, so a preview hidden in the meantime is kept
    // for the next call.
    for (const Ref<ModelShowItem>& preview : std::exchange(PreviewStudio::Instance().hiddenInstances, {})) {
        if (preview) preview->object().SetActive(true);
    }
}

// All previews share this setting, which mutes the voices of the models.
bool ModelShowItem::Mute() {
    return AudioManager::Instance().roleMute;
}

void ModelShowItem::set_Mute(bool mute) {
    AudioManager::Instance().roleMute = mute;
}

}  // namespace hc
