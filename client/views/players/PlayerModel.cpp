/*
 * Builds a player's figure from a body template and controls its look and its clips. Init() stores
 * the shape and requests the body; OnLoadPlayerBody() then copies, skins and dresses it, and much
 * else here does nothing before that. Fading, greying and flashing work on the list from
 * ownRenderers(). A flash swaps materials and keeps the old ones in m_beforeFlash until EndFlash()
 * restores them, so greying and a new flash end the current flash first.
 */
#include "client/views/players/PlayerModel.h"

#include <algorithm>
#include <set>

#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Scheduler.h"
#include "client/common/TagDef.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/PlaneShadow.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

using Loader::CLoaderHelper;

constexpr std::string_view kGrey = "-Grey";

const BodyInfo* BodyRow(uint32_t id) {
    return ConfigManager::GetConfig<BodyInfoListConfig>()->GetConfig(id);
}

std::string_view ToneOf(const BodyInfo& body) {
    constexpr std::string_view kTones[] = {"Asians", "American", "Europeans", "Asians", "Wheat", "Africanblack"};
    // The complexion is an index into the table, and a number beyond its end falls back to the
    // first entry: 4 gives "Wheat", 6 gives "Asians".
    return kTones[body.complexion < std::size(kTones) ? body.complexion : 0];
}

// Returns whether the renderer is only attached to the model and isn't part of it, such as the ball and the markers.
bool IsGuest(const Renderer& renderer) {
    static const Tag ball(TagDef::basketball);
    const SceneObject& object = renderer.object();
    return object.tag == ball || object.name == "circle" || object.name == "fan-shaped" ||
           object.name == "shadow(Clone)";
}

bool CanFlash(const Renderer& renderer) {
    // A greyed renderer is left out, so a grey player doesn't flash. The material must not be
    // null, which ownRenderers() guarantees.
    return renderer.object().name != "effect" && !renderer.material->shader.ends_with(kGrey);
}

}  // namespace

// Copies the values that the model needs, so it keeps no reference to the Player. The fashion list
// stays empty unless the role shows its fashion.
PlayerModel::Appearance::Appearance(const Player& player)
    : id(player.m_id()), gender(player.m_gender), bodyType(player.m_bodyType), scale(ToStage(player.scale())) {
    if (player.m_roleInfo.is_show_fashion != 1) return;
    for (const auto& slot : player.m_roleInfo.fashion_slot_info) fashion.push_back(slot.goods_id);
}

PlayerModel::PlayerModel(AppearancePtr player) : m_player(std::move(player)) {
    if (!m_player) throw ArgumentError("A model needs a player.");
}

PlayerModel::~PlayerModel() {
    // The timer would call EndFlash() on a destroyed model. Existing() can return null, and then
    // there is no timer to remove.
    if (Scheduler* const timers = Scheduler::Existing())
        timers->RemoveTimer(Scheduler::Call<&PlayerModel::EndFlash>(*this));
}

// ---- loading

void PlayerModel::Init(const RoleShape& shape, bool isFashion) {
    // The shape is stored before the load is requested, because OnLoadPlayerBody() reads it.
    _shape = shape;
    _shapeID = shape.GetBodyPart(eBodyPartName::Body);
    m_bFashionMode = isFashion;
    for (const auto& [part, item] : shape.BodyData) {
        // Excludes the body itself and values from MAX_COUNT upwards, since the part serves as an
        // array index below.
        const bool isClothing = part > eBodyPartName::Body && part < eBodyPartName::MAX_COUNT;
        if (isFashion && isClothing) _currentWearingParts[static_cast<size_t>(part)] = item;
    }

    const BodyInfo* const body = BodyRow(_shapeID);
    if (!body) return Debug::LogErrorFormat("cannot find shape.body_id={0}, please set!", _shapeID);
    ResourceLoadManager::Instance().LoadCharacter(
        "Object/Player/body/" + body->type_id, [this](SceneObject& original) { OnLoadPlayerBody(&original); }, {}, true,
        ResourceTag::etPlayerBody);
}

void PlayerModel::OnLoadPlayerBody(SceneObject* bodyTemplate) {
    // ApplySkin() and AttachHead() use the body's row without a check of their own, so they rely
    // on this one.
    if (!bodyTemplate || !BodyRow(_shapeID)) return;
    m_object = InstantiateAs(std::to_string(m_player->id), *bodyTemplate);
    m_object->transform.set_localScale(m_player->scale);
    actScale = m_object->transform.localScale() * kPreviewScale;

    EnsureAnimation();
    FindBoneColliders();
    // Runs before the head and the clothes are attached, so it works on the renderers of the body
    // template.
    ApplySkin();
    FindBones();
    AttachHead();
    DressAsShapeAndRole();
    // Comes last because it reaches only the objects that exist at this moment.
    ApplyLayer();
}

void PlayerModel::FindBoneColliders() {
    // Cleared before the check of the gender, so that no colliders from an earlier body remain.
    _boneColliders.clear();
    if (m_player->gender != core::GenderType::GT_FEMALE) return;
    for (const char* name : {"HeadNub", "Neck"}) {
        const SceneObject* const bone = GetBone(name);
        if (auto* const collider = bone ? bone->GetComponent<SpringBoneCollider>() : nullptr) {
            _boneColliders.emplace_back(collider);
        }
    }
}

// Gives the body the material for its skin tone and its body shape (`figure`): "Skin_Wheat02" becomes "Skin_Asians03",
// for example. A material stays as it is if that variant doesn't exist.
void PlayerModel::ApplySkin() {
    const BodyInfo& body = *BodyRow(_shapeID);
    for (MeshRenderer* renderer : m_object->GetComponentsBelow<MeshRenderer>(Inactive::Include)) {
        if (renderer->bones.empty() || !renderer->material) continue;
        if (renderer->material->shader.find("Skin") == std::string::npos) continue;  // clothes have no skin tones
        const std::string& path = renderer->material->name;
        // Without a slash, rfind() gives npos, and npos + 1 wraps to 0, so the whole path is taken
        // as the name.
        const std::string name = path.substr(path.rfind('/') + 1);
        const size_t cut = name.rfind('_');
        if (cut == name.npos) continue;

        // Replaces what follows the last underscore and keeps the underscore itself. The figure is
        // padded to two digits: 3 becomes "03", 12 stays "12".
        const std::string toned = Format("{0}{1}{2:D2}", name.substr(0, cut + 1), ToneOf(body), body.figure);
        if (auto skin = CLoaderHelper::Instance().LoadPlayerBodyMaterial(toned, ResourceTag::etPlayerBody)) {
            renderer->material = std::move(skin);
        }
    }
}

void PlayerModel::FindBones() {
    m_root = m_object->FindDeep("root");
    m_ball = m_object->FindDeep("ball");
    m_catchBall = GetBone("Prop1");
    m_head = GetBone("Head");
    m_pelvis = GetBone("Pelvis");
    m_hand = GetBone("R Hand");
}

SceneObject* PlayerModel::GetBone(const std::string& name) const {
    // Callers leave out the common prefix: "R Hand" finds "Bip001 R Hand". The root and the ball
    // have no such prefix, so FindBones() looks them up directly.
    return GameUtils::FindChildRecursive(m_object.get(), "Bip001 " + name);
}

void PlayerModel::AttachHead() {
    // The id names both the folder and the file: 7 gives "Object/Player/head/7/7".
    WearMeshes(Format("Object/Player/head/{0}/{0}", BodyRow(_shapeID)->head_id));
}

void PlayerModel::DressAsShapeAndRole() {
    for (const auto& [part, item] : _shape.BodyData) {
        // The body is already loaded, and item 0 stands for an empty slot.
        if (part != eBodyPartName::Body && item != 0) PutOn(item, part);
    }
    if (!AutoDressUp) return;
    std::set<uint32_t> dressed;
    for (const uint32_t id : m_player->fashion) {
        // Puts on an item once even if several slots name it: 5, 8, 5 dresses 5 and then 8.
        // Fashion comes after the items of the shape.
        if (dressed.insert(id).second) DressOnFashion(id);
    }
}

void PlayerModel::ApplyLayer() {
    GameUtils::SetLayerRecursive(m_object.get(), Layer(_layerName));
}

// ---- appearance

std::vector<Renderer*> PlayerModel::ownRenderers() const {
    if (!m_object) return {};
    std::vector<Renderer*> renderers = m_object->GetComponentsBelow<Renderer>(Inactive::Include);
    // Callers use the material without a check, so renderers without one are dropped here. The
    // list is built anew at each call and therefore includes parts attached since the last one.
    std::erase_if(renderers, [](const Renderer* renderer) { return !renderer->material || IsGuest(*renderer); });
    return renderers;
}

void PlayerModel::Show(bool show) {
    const bool wasFading = m_faded > 0 && m_faded < 1;
    // FadeTo() sets _visible at the start of a fade, so the flag alone would hide an unfinished
    // one. If a fade in has reached 0.4, Show(true) finds no change of the flag but must still
    // jump to 0.
    if (std::exchange(_visible, show) != show || wasFading) SetFaded(show ? 0 : 1);
}

void PlayerModel::FadeTo(bool show, float deltaTime) {
    constexpr float kSeconds = 0.25f;
    _visible = show;
    // Meant for repeated calls, each of which moves one step: 0.05 seconds are 0.05 / 0.25 = 0.2
    // of the way, so five such calls complete a fade.
    const float faded = MoveTowards(m_faded, show ? 0 : 1, deltaTime / kSeconds);
    if (faded != m_faded) SetFaded(faded);
}

void PlayerModel::SetFaded(float faded) {
    // Stored before the loop, because ShowFaded() reads the field.
    m_faded = faded;
    for (Renderer* renderer : ownRenderers()) {
        ShowFaded(*renderer);
        // The renderer stays on until it has faded completely. Items in hidenItems are skipped, or
        // fading in would switch them on again.
        if (!hidenItems.Contains(renderer->object().name)) renderer->set_enabled(faded < 1);
    }
}

void PlayerModel::ShowFaded(Renderer& renderer) const {
    static const Name kFaded("_Faded");
    if (renderer.material->value(kFaded).x != m_faded) renderer.OwnMaterial().SetValue(kFaded, {m_faded, 0, 0, 0});
}

void PlayerModel::EnableGrey(bool isGrey) {
    // During a flash the renderers carry substitute materials. The suffix would go to those and be
    // lost when the flash ends.
    EndFlash();
    for (Renderer* renderer : ownRenderers()) {
        // Skips renderers already in the wanted state, so the suffix is neither added twice nor
        // cut from a name that lacks it.
        if (renderer->material->shader.ends_with(kGrey) == isGrey) continue;
        std::string& shader = renderer->OwnMaterial().shader;
        shader = isGrey ? shader + std::string(kGrey) : shader.substr(0, shader.size() - kGrey.size());
    }
}

void PlayerModel::SetGetBallHightLight() {
    constexpr float kSeconds = 0.3f;
    // Without this, a second flash during the first would save the white materials as the ones to
    // restore.
    EndFlash();
    for (Renderer* renderer : ownRenderers()) {
        if (!CanFlash(*renderer)) continue;
        // Works on a copy, so other users of the same material don't turn white.
        auto white = std::make_shared<Material>(*renderer->material);
        white->shader = "Unlit/Color";
        white->SetValue(Name("_Color"), {1, 1, 1, 1});
        m_beforeFlash.emplace_back(renderer, std::exchange(renderer->material, std::move(white)));
    }
    Scheduler::Instance().AddTimer(kSeconds, false, Scheduler::Call<&PlayerModel::EndFlash>(*this));
}

void PlayerModel::EndFlash() {
    // EndFlash() also runs before the timer is due. A timer left over from an earlier flash would
    // cut a later one short.
    Scheduler::Instance().RemoveTimer(Scheduler::Call<&PlayerModel::EndFlash>(*this));
    // Empties the list while taking it, so a further call finds nothing to restore.
    for (auto& [renderer, material] : std::exchange(m_beforeFlash, {})) {
        // The renderer may have gone since the flash began, for example with a piece of clothing.
        if (!renderer) continue;
        renderer->material = std::move(material);
        // A fade during the flash wrote its value into the substitute, so the restored material
        // has to catch up.
        ShowFaded(*renderer);
    }
}

void PlayerModel::SetSparkMaterial(const std::shared_ptr<Material>& material) {
    EndFlash();
    for (Renderer* renderer : ownRenderers()) {
        // The renderers share the given material, and no timer is set: it stays until
        // RestoreMaterial(), greying or another flash calls EndFlash().
        if (CanFlash(*renderer)) m_beforeFlash.emplace_back(renderer, std::exchange(renderer->material, material));
    }
}

void PlayerModel::SetMainColor(const Colour& colour, bool bOrig) {
    if (bOrig) mOriginalColor = colour;
    // Colours only a renderer on the model's top object, not those of its children. The original
    // colour is remembered even if there is no such renderer.
    const Renderer* const own = m_object ? m_object->GetComponent<Renderer>() : nullptr;
    if (own && own->material) own->material->SetValue(Name("_Color"), {colour.r, colour.g, colour.b, colour.a});
}

void PlayerModel::RestoreMaterial() {
    EndFlash();
}

void PlayerModel::ChangeRQ(int renderQueue) {
    if (!m_root) return;
    for (ParticleSystem* particles : m_root->GetComponentsBelow<ParticleSystem>(Inactive::Include)) {
        if (particles->material) particles->OwnMaterial().renderQueue = renderQueue;
    }
}

void PlayerModel::SetPlaneShadow(const Vector4& lightDirection) {
    if (m_object) PlaneShadow::AddTo(*m_object, lightDirection);
}

// ---- clips

ClipPlayer* PlayerModel::animation() const {
    return m_object ? m_object->GetComponent<ClipPlayer>() : nullptr;
}

ClipPlayer& PlayerModel::EnsureAnimation() {
    // Needs a loaded body, while animation() returns null without one.
    return m_object->GetOrAdd<ClipPlayer>();
}

bool PlayerModel::CreateAnimation(const std::vector<std::string>& specifiedAnims, const AnimationManager* actions) {
    if (!m_object) return false;
    const core::BodyType bodyType = m_player->bodyType;
    if (bodyType != core::BodyType::BT_NORMAL && bodyType != core::BodyType::BT_FAT) {
        Debug::LogErrorFormat("Unknown type: {0}", bodyType);
        return false;
    }
    if (specifiedAnims.empty()) return true;

    constexpr ResourceTag kTag = ResourceTag::etPlayerAnim;
    // The directory tables used here are indexed by the type's number minus one, whereas
    // LoadAniamtions() uses the number as it is.
    const auto build = static_cast<size_t>(bodyType) - 1;
    CLoaderHelper& loader = CLoaderHelper::Instance();
    // The first name decides for the whole request. If it is in the list for use outside matches,
    // the complete folder is loaded and the other names don't matter.
    const bool isForHall = std::ranges::count(GlobalConst::ANIMATION_NON_BATTLE_FILES, specifiedAnims.front()) > 0;
    const auto clips = isForHall
                           ? loader.LoadAllAssets<Clip>(GlobalConst::ANIMATION_NON_BATTLE_DIR[build], kTag, false)
                           : loader.LoadAssets<Clip>(GlobalConst::ANIMATION_DIR[build], specifiedAnims, kTag, false);

    ClipPlayer& player = EnsureAnimation();
    for (const auto& clip : clips) {
        const Name special = actions ? actions->GetSpecialAction(Name(clip->name)) : Name();
        // A clip without a special version, or whose special version has the same name, is added
        // as it is.
        if (special.empty() || special.text() == clip->name) {
            player.AddClip(clip);
        } else if (auto own =
                       loader.LoadAsset<Clip>(GlobalConst::ANIMATION_SPECIAL_DIR[build], special.text(), kTag, false)) {
            // The special clip is registered under the ordinary name, so code that plays "run"
            // gets this player's own version without knowing its name.
            player.AddClip(std::move(own), clip->name);
        } else {
            Debug::LogErrorFormat("CreateAnimation [{0}] specialClip == null", special);
        }
    }
    // True even if a special clip was not found: that clip is logged and left out.
    return true;
}

bool PlayerModel::CreateAnimation(const std::string& animationPath, const std::vector<std::string>& animations) {
    if (!m_object || animationPath.empty()) return false;
    const auto clips = LoadAniamtions(m_player->bodyType, animationPath, animations);
    for (const auto& clip : clips) EnsureAnimation().AddClip(clip);
    // Unlike the other overload, this one reports failure when no clip was loaded.
    return !clips.empty();
}

std::vector<std::shared_ptr<const Clip>> PlayerModel::LoadAniamtions(core::BodyType bodyType, const std::string& path,
                                                                     const std::vector<std::string>& names) {
    const auto build = static_cast<size_t>(bodyType);
    // A type beyond the table gives an empty list, which CreateAnimation() turns into false.
    if (build >= GlobalConst::ANIMATION_BODY_TYPE.size()) return {};
    const std::string folder = Format("{0}/{1}", GlobalConst::ANIMATION_BODY_TYPE[build], path);
    return CLoaderHelper::Instance().LoadAssets<Clip>(folder, names, ResourceTag::etUIShortSave, false);
}

void PlayerModel::RemoveAllAnimationClip() {
    if (ClipPlayer* const player = animation()) player->RemoveAllClips();
}

void PlayerModel::RemoveAnimation(const std::vector<std::string>& names) {
    ClipPlayer* const player = animation();
    if (!player) return;
    for (const std::string& name : names) player->RemoveClip(name);
}

}  // namespace hc
