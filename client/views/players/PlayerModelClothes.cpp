// How a player's model puts clothes on and takes them off.
#include <algorithm>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/Hierarchy.h"
#include "client/halltables/GoodsConfig.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/CombineSkin.h"
#include "client/views/players/PlayerModel.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

// Loads the original of an item or effect. Callers copy it or read the names of its meshes, but
// leave it unchanged. They test the result for nullptr before they use it.
SceneObject* LoadTemplate(const std::string& path) {
    return ResourceLoadManager::Instance()
        .GetResources(path, AssetKind::Template, true, ResourceTag::etPlayerBody)
        .As<SceneObject>();
}

std::string PathOf(const FashionMatch& match) {
    return "Object/Fashion/" + match.shape_id;
}

// Returns the name after the last slash, so "Skin/Coat1" gives "Coat1". Without a slash, rfind()
// returns npos, and npos + 1 wraps to 0, so the whole text is returned.
std::string LastPart(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

// Returns whether the item stands for the bare body, so that there is nothing to put on.
bool IsBodyItself(const FashionMatch& match) {
    return match.shape_id.find("Girlbody") != std::string::npos || match.shape_id.find("Manbody") != std::string::npos;
}

// Accepts a null match, so callers can pass the result of MatchOf() directly. Points without a
// resource, or for another body type, don't apply.
bool Applies(const pointsFashionData& point, const FashionMatch* match) {
    return match && !point.resName.empty() && FashionConfig::GetShap(point.bodyType) == match->body_type;
}

const GoodsAttrConfig* GoodsRow(uint32_t id) {
    return ConfigManager::GetConfig<GoodsConfig>()->GetgoodsAttrConfig(id);
}

// Returns the parts of the body on which the item is worn.
std::vector<eBodyPartName> PartsOf(const GoodsAttrConfig& goods) {
    // The order of the list is kept, because DressOnFashion() lets the first part decide how the
    // item is put on. "2&5" gives the parts 2 and 5 if both lie between Body and MAX_COUNT. Other
    // numbers are dropped, because the parts are used as indexes into _currentWearingParts.
    std::vector<eBodyPartName> parts;
    for (const std::string_view number : Split(goods.sub_category, '&')) {
        const auto part = static_cast<eBodyPartName>(ParseOr<int32_t>(number));
        if (part > eBodyPartName::Body && part < eBodyPartName::MAX_COUNT) parts.push_back(part);
    }
    return parts;
}

const RoleShape* ShapeOfRole(uint32_t roleId) {
    const RoleShape* const shape = ConfigManager::GetConfig<RoleShapeConfig>()->configs.Find(roleId);
    if (!shape) Debug::LogError("cannot find roleShape in @DressOnFashion");
    return shape;
}

}  // namespace

// Chooses between the two ways of wearing an item. PutOn() and TakeOff() both ask here, so an item
// is looked for where it was put, as long as both are given the same part.
bool PlayerModel::CheckIsFitting(eBodyPartName part) {
    using enum eBodyPartName;
    return part == Hair || part == Back || part == Glasses || part == Face || part == Wrist;
}

// Returns `nullptr` for an unknown item, and also while there is no body.
const FashionItem* PlayerModel::FindItem(uint32_t id) const {
    if (id == 0) Debug::LogFormat("fashion item id is : {0}", id);
    // No item is returned without a body, so a caller that has received one can use m_object
    // without checking it.
    if (id == 0 || !m_object) return nullptr;
    const FashionItem* const item = ConfigManager::GetConfig<FashionConfig>()->configs.Find(id);
    if (!item) Debug::LogErrorFormat("Can not fashion item: {0}", id);
    return item;
}

// Finds the version of an item that fits the loaded body. The type comes from _shapeID, so the
// same item can have another shape on another body. Returns nullptr if the body is unknown or the
// item has no version for it.
const FashionMatch* PlayerModel::MatchOf(const FashionItem& item) const {
    const BodyInfo* const body = ConfigManager::GetConfig<BodyInfoListConfig>()->GetConfig(_shapeID);
    return body ? item.fashion_matchs.Find(body->type_id) : nullptr;
}

// Tests an item before anything is taken off for it. An item that stands for the bare body passes
// without loading, because there is nothing to put on.
bool PlayerModel::CanPutOn(uint32_t id) const {
    const FashionItem* const item = FindItem(id);
    const FashionMatch* const match = item ? MatchOf(*item) : nullptr;
    return match && (IsBodyItself(*match) || LoadTemplate(PathOf(*match)));
}

void PlayerModel::PutOn(uint32_t id, eBodyPartName part) {
    CheckIsFitting(part) ? _FittingUp(id) : _DressUp({}, id);
}

void PlayerModel::TakeOff(uint32_t id, eBodyPartName part) {
    CheckIsFitting(part) ? _FittingDown(id) : _DressDown({}, id);
}

// An item that covers several parts is recorded once for each. All its entries are cleared
// together, so that ChangeDress() doesn't try to take it off again when it reaches the next part.
void PlayerModel::ForgetWorn(uint32_t id) {
    std::ranges::replace(_currentWearingParts, id, 0u);
}

// ---- putting items on and taking them off

void PlayerModel::ChangeDress(uint32_t id, eBodyPartName part) {
    // The given part comes first, and the item's own parts are added only if its list is longer
    // than one character. A part may then occur twice, which does no harm, because the loop below
    // only asks whether a part occurs.
    std::vector<eBodyPartName> parts = {part};
    if (const GoodsAttrConfig* const goods = id == 0 ? nullptr : GoodsRow(id);
        goods && goods->sub_category.size() > 1) {
        std::ranges::copy(PartsOf(*goods), std::back_inserter(parts));
    }

    for (size_t slot = 1; slot < _currentWearingParts.size(); ++slot) {
        const auto covered = static_cast<eBodyPartName>(slot);
        if (std::ranges::count(parts, covered) == 0) continue;
        const uint32_t old = _currentWearingParts[slot];
        // The item is already worn here, so a second copy must not be put on. An id of 0 on an
        // empty part also ends here, as there is nothing to take off.
        if (old == id) return;
        if (old != 0) {
            // The old item goes completely, even if the new one covers only some of its parts. If
            // the old one is on parts 2 and 3 and the new one on 2, part 3 is left empty.
            TakeOff(old, covered);
            ForgetWorn(old);
        }
        _currentWearingParts[slot] = id;
    }
    if (id != 0) PutOn(id, part);
}

void PlayerModel::DressOnFashion(uint32_t id) {
    if (id == 0) return;
    const GoodsAttrConfig* const goods = GoodsRow(id);
    if (!goods) return Debug::LogErrorFormat("DressOnFashion, Goods not found: {0}", id);
    const RoleShape* const shape = ShapeOfRole(m_player->id);
    const std::vector<eBodyPartName> parts = PartsOf(*goods);
    // If the new item can't be loaded, the player keeps what he wears.
    if (!shape || parts.empty() || !CanPutOn(id)) return;

    // The role's own clothes may be on the body without being recorded, for example after
    // DressDownFashion(), which puts them on with PutOn().
    for (const eBodyPartName part : parts) {
        const uint32_t own = shape->GetBodyPart(part);
        const uint32_t known = _currentWearingParts[static_cast<size_t>(part)];
        // ChangeDress() only takes off the items that are recorded as worn, so others are taken off here.
        if (own != 0 && own != id && known == 0) TakeOff(own, part);
    }
    ChangeDress(id, parts.front());
}

void PlayerModel::DressDownFashion(uint32_t id) {
    const RoleShape* const shape = ShapeOfRole(MainPlayer::Instance().MasterID());
    if (!shape) return;
    const GoodsAttrConfig* const goods = GoodsRow(id);
    if (!goods) return Debug::LogErrorFormat("cannot find FashionShopConfigItem for fashionID{0}", id);

    Debug::LogFormat("_DressDown fashionId fashionId={0}", id);
    const std::vector<eBodyPartName> parts = PartsOf(*goods);
    // One part that belongs to a bone is enough for the whole item to be looked for on its bone.
    std::ranges::any_of(parts, CheckIsFitting) ? _FittingDown(id) : _DressDown({}, id);
    ForgetWorn(id);
    // This comes after the item is off, since the default clothes may hide the same meshes of the
    // body. PutOn() doesn't record them in _currentWearingParts.
    for (const eBodyPartName part : parts) {
        if (const uint32_t own = shape->GetBodyPart(part)) PutOn(own, part);
    }
}

void PlayerModel::UndressAll() {
    if (!m_bFashionMode) return;
    for (size_t slot = 0; slot < _currentWearingParts.size(); ++slot) {
        // An item on two parts is reached twice. The second call finds no object any more and
        // leaves the counts in hidenItems alone.
        if (const uint32_t id = _currentWearingParts[slot]) TakeOff(id, static_cast<eBodyPartName>(slot));
    }
}

// ---- meshes on the body's skeleton

void PlayerModel::WearMeshes(const std::string& path) {
    const SceneObject* const original = LoadTemplate(path);
    if (!original) return;
    // The copy keeps the original's name instead of getting a suffix, because _DressUp() and
    // UnWearPointFashion() look for worn objects by name.
    SceneObject& part = InstantiateAs(original->name, *original);
    CommonFunction::SetShaderObjOrigin(&part);
    GameUtils::ReSkinning(&part, m_object.get());
    // If ReSkinning() hasn't made the copy itself a child of the body, it would stay in the scene
    // as a separate object, so it is removed.
    if (part.parent() != m_object.get()) part.DestroyNow();
}

void PlayerModel::TakeOffMeshes(const std::string& path) {
    const SceneObject* const original = LoadTemplate(path);
    if (!original) return;
    // The template supplies the names of the meshes to remove, including inactive ones. They are
    // destroyed at once, because _DressDown() counts the children directly afterwards.
    for (const MeshRenderer* mesh : original->GetComponentsBelow<MeshRenderer>(Inactive::Include)) {
        if (SceneObject* const worn = m_object->Find(mesh->object().name)) worn->DestroyNow();
    }
}

void PlayerModel::_DressUp(const std::string& unused, uint32_t id) {
    constexpr size_t kFolder = std::string_view("Skin/").size();
    const FashionItem* const item = FindItem(id);
    const FashionMatch* const match = item ? MatchOf(*item) : nullptr;
    if (!match || IsBodyItself(*match)) return;
    // The folder has 5 characters, so "Skin/Coat1" is looked up as "Coat1". The size is tested
    // first, because substr() throws if it starts behind the end. Without this lookup, a second
    // call would add the meshes again and count their cover twice.
    const bool isWorn = match->shape_id.size() > kFolder && m_object->Find(match->shape_id.substr(kFolder));
    // The template is tested before CoverBodyParts(), so that a missing one doesn't leave a hole
    // in the body.
    if (isWorn || !LoadTemplate(PathOf(*match))) return;

    WearMeshes(PathOf(*match));
    CoverBodyParts(*match, true);
    WearPointFashion(id);
    ApplyLayer();
}

void PlayerModel::_DressDown(const std::string& unused, uint32_t id) {
    const FashionItem* const item = FindItem(id);
    const FashionMatch* const match = item ? MatchOf(*item) : nullptr;
    if (!match || IsBodyItself(*match)) return;

    const size_t before = m_object->childCount();
    TakeOffMeshes(PathOf(*match));
    // An item that wasn't worn covered nothing, so taking it off must not reveal what another item covers.
    if (m_object->childCount() < before) CoverBodyParts(*match, false);
    UnWearPointFashion(id);
}

// Hides or reveals the meshes of the body under an item. Several items can cover the same mesh, so
// covers are counted. With two such items the count is 2; taking one off gives 1 and the mesh
// stays hidden; taking off the other gives 0 and it appears again.
void PlayerModel::CoverBodyParts(const FashionMatch& match, bool isCovered) {
    const char* const prefix = m_player->gender == core::GenderType::GT_FEMALE ? "G_" : "M_";
    for (const uint32_t hideId : match.hide_id) {
        const HidePart* const row = ConfigManager::GetConfig<FashionConfig>()->MappingPart(hideId);
        const SceneObject* const part = row ? m_object->FindDeep(prefix + row->part_id) : nullptr;
        Renderer* const renderer = part ? part->GetComponent<Renderer>() : nullptr;
        if (!renderer) continue;

        const int covers = hidenItems.GetOrAdd(part->name) += isCovered ? 1 : -1;
        // The entry is also erased if the count falls below 0, so an uncovering without an earlier
        // cover can't cancel a later one.
        if (covers <= 0) hidenItems.Erase(part->name);
        renderer->set_enabled(covers <= 0);
    }
}

// ---- clothes on a bone

SceneObject* PlayerModel::BoneOf(const FashionItem& item) const {
    return m_object->FindDeep(item.bindBoneName.empty() ? "Bip001" : item.bindBoneName);
}

void PlayerModel::_FittingUp(uint32_t id) {
    const FashionItem* const item = FindItem(id);
    const FashionMatch* const match = item ? MatchOf(*item) : nullptr;
    const SceneObject* const original = match ? LoadTemplate(PathOf(*match)) : nullptr;
    if (!original) return;
    SceneObject* const bone = BoneOf(*item);
    if (!bone) return Debug::LogErrorFormat("Item {0} finds no bone {1}.", id, item->bindBoneName);

    // _FittingDown() searches the bone for exactly this name, so the suffix must be the same in
    // both.
    SceneObject& fitted = InstantiateAs(LastPart(match->shape_id) + "(Clone)", *original, bone);
    // Drops the template's own rotation, so that the item is aligned with its bone.
    fitted.transform.set_localRotation(Quaternion::identity);
    if (auto* const spring = fitted.GetComponentBelow<SpringBone>(Inactive::Include))
        spring->colliders = _boneColliders;
    CommonFunction::SetShaderObjOrigin(&fitted);
    CoverBodyParts(*match, true);
    WearPointFashion(id);
    ApplyLayer();
}

void PlayerModel::_FittingDown(uint32_t id) {
    const FashionItem* const item = FindItem(id);
    const FashionMatch* const match = item ? MatchOf(*item) : nullptr;
    if (!match) return;

    const std::string name = LastPart(match->shape_id);
    const SceneObject* const bone = BoneOf(*item);
    SceneObject* const fitted = bone ? bone->Find(name + "(Clone)") : nullptr;
    if (!fitted) {
        // Returns before CoverBodyParts(), because an item that isn't there covers nothing.
        return Debug::LogWarningFormat("{0} Can't Find Fitting Down Goods: {1} boneName: {2}", id, name,
                                       item->bindBoneName);
    }
    fitted->DestroyNow();
    CoverBodyParts(*match, false);
    UnWearPointFashion(id);
}

// ---- accessories and effects of an item

void PlayerModel::WearPointFashion(uint32_t id) {
    const FashionItem* const item = FindItem(id);
    if (!item) return;
    for (const pointsFashionData& point : item->pointsFashion) {
        if (Applies(point, MatchOf(*item))) WearPoint(point);
    }
}

// The start of the resource's name decides its folder: "Skin/Bag1" is loaded from
// "Object/Fashion/Skin/Bag1", while names with "Effect" are loaded from "Object/Effect/". Other
// names are ignored. Without a bone, the resource is treated as meshes on the body's skeleton.
void PlayerModel::WearPoint(const pointsFashionData& point) {
    const bool isMesh = point.resName.starts_with("Skin");
    if (!isMesh && !point.resName.starts_with("Effect")) return;
    const std::string path = (isMesh ? "Object/Fashion/" : "Object/Effect/") + point.resName;
    if (point.bindName.empty()) return WearMeshes(path);

    SceneObject* const bone = m_object->FindDeep(point.bindName);
    const SceneObject* const original = bone ? LoadTemplate(path) : nullptr;
    if (!original) return;
    auto* const spring = InstantiateAs(LastPart(point.resName), *original, bone).GetComponent<SpringBone>();
    if (!spring) return;

    // These colliders are added to those that the template already has. A bone without one is
    // logged and skipped, and the others still take effect.
    for (const std::string& name : point.boneColliderList) {
        const SceneObject* const holder = m_object->FindDeep(name);
        if (auto* const collider = holder ? holder->GetComponent<SpringBoneCollider>() : nullptr) {
            spring->colliders.emplace_back(collider);
        } else {
            Debug::LogErrorFormat("模型{0}的骨骼{1}上没有碰撞体", m_object->name, name);
        }
    }
}

void PlayerModel::UnWearPointFashion(uint32_t id) {
    const FashionItem* const item = FindItem(id);
    if (!item) return;
    for (const pointsFashionData& point : item->pointsFashion) {
        if (!Applies(point, MatchOf(*item))) continue;
        // Mirrors WearPoint(): an accessory without a bone is looked for on the body itself, and
        // the others on their bone, in both cases by the last part of the resource's name.
        const SceneObject* const bone = point.bindName.empty() ? m_object.get() : m_object->FindDeep(point.bindName);
        if (SceneObject* const worn = bone ? bone->Find(LastPart(point.resName)) : nullptr) worn->DestroyNow();
    }
}

}  // namespace hc
