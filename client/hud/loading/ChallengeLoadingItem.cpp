/*
 * Fills one player's card and animates its loading number. A new progress value becomes the target
 * of a tween, and the bar copies the tween's running value in each frame. The identity setters
 * write into named parts of the template. Their order matters: set_ID reads `bMySide` and the name
 * label, and BuildModel uses the model id that set_ID has stored.
 */
#include "client/hud/loading/ChallengeLoadingItem.h"

#include <array>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/Texts.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/hud/HudParts.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/ui/Screens.h"
#include "client/ui/widgets/TweenNumber.h"
#include "client/views/preview/ModelShowItem.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

// set_ID keeps a larger id as the model id. For ids up to this one it takes the id of the role
// that was found.
constexpr uint32_t kLastRoleID = 10000;

const RoleBaseData& RoleOf(uint32_t id) {
    const BaseDataConfig& roles = *ConfigManager::GetConfig<BaseDataConfig>();
    const RoleBaseData* role = roles.roleBaseDatas.Find(id);
    // An id that is not in the role table may be a computer player's. His shape id then leads to
    // the role.
    if (!role) role = roles.GetConfigData(ConfigManager::GetConfig<NPCDataConfig>()->GetShapeID(id));
    if (!role) throw MissingError(Format("No role data for the player {0}.", id));
    return *role;
}

// Returns the sprite of a grade's badge. `icon` is a number from the table of grades, counted from 10.
std::string BadgeOf(const std::string& icon) {
    constexpr std::array kBadges = {"dw1_xx", "dw2_tb", "dw3_zl", "dw4_wp", "dw5_jc", "dw6_qmx", "dw7_mrt", "dw8_cq"};
    // "10" gives dw1_xx and "17" gives dw8_cq. A number below 10 wraps round to a huge index, so
    // the check below rejects it just like 18 and above.
    const size_t index = ParseOr<size_t>(icon) - 10;
    return index < kBadges.size() ? kBadges[index] : "";
}

}  // namespace

void ChallengeLoadingItem::OnCreated() {
    labelProgress = PartOf(object(), "Loading").GetOrAdd<TweenNumber>();
    labelProgress->suffix = '%';
    labelProgress->mode = TweenNumber::Mode::Linear;
    // The subscription is a member, so it lasts as long as the card.
    m_counted = labelProgress->onFinish.Add([this] { onProgressOver(); });
    ShowProgress(0);
    ShowPart(object(), "Vip", false);
}

void ChallengeLoadingItem::OnStarted() {
    // Read once, so `fake` must be set before the card starts.
    if (fake) labelProgress->updatePerc = CosmeticRandom::Instance().Range(0.7f, 1.2f);
    const Vector2 screen = World::Instance().screenSize;
    // Moves the number up by 20 on screens of 2:1 or wider: 2400x1080 is moved, 1920x1080 is not.
    if (screen.x < 2 * screen.y) return;
    Transform& number = labelProgress->transform();
    number.set_localPosition(number.localPosition() + Vector3{0, 20, 0});
}

// --- the player

std::string ChallengeLoadingItem::getPosSprtieName(int32_t position) {
    constexpr std::array kPositions = {"pf", "sf", "c", "pg", "sg"};
    // Positions count from 1, so 3 gives bs_bsjz_wzc. Position 0 becomes a huge index and gives an
    // empty name.
    const auto index = static_cast<size_t>(position - 1);
    return index < kPositions.size() ? Format("bs_bsjz_wz{0}", kPositions[index]) : "";
}

ModelShowItem& ChallengeLoadingItem::modelItem() const {
    return PartOf<ModelShowItem>(object(), "Model");
}

void ChallengeLoadingItem::set_ID(uint32_t id) {
    // Throws before the card is changed, so a failed call leaves it as it was.
    const RoleBaseData& role = RoleOf(id);
    PartOf<Sprite>(object(), "Position").set_spriteName(getPosSprtieName(role.position) + (bMySide ? "1" : "2"));
    // A computer player may have the same name as his role. That name isn't shown twice.
    const bool hasOwnName = PartOf<Label>(object(), "Name").text() != role.name();
    PartOf<Label>(object(), "RoleName").set_text(hasOwnName ? role.name() : "");
    ShowPortrait(role.icon_paint);
    m_modelID = id > kLastRoleID ? id : static_cast<uint32_t>(role.id);
}

void ChallengeLoadingItem::BuildModel() const {
    ModelShowItem& preview = modelItem();
    preview.m_loadingUse = true;
    preview.set_Rotation(false);
    preview.stageModel = 2;
    preview.IsFashion = true;
    preview.set_ModelScale(0.6f);
    preview.playInitAudio = 0;
    // The id goes last, when the preview already has all its options.
    preview.set_ModelID(m_modelID);
}

void ChallengeLoadingItem::ShowPortrait(const std::string& paint) const {
    const std::vector<std::string_view> parts = Split(paint, '/');
    // The portrait's name is the part after the first slash. Without one, or if the asset can't be
    // loaded, the template's picture stays.
    if (parts.size() < 2) return;
    const auto portrait = Loader::CLoaderHelper::Instance().LoadAsset<Texture>(
        Format("Atlas/release_icon/iconPortrait/{0}", parts[1]), ResourceTag::etTextureBg, true);
    if (portrait) PartOf<TextureWidget>(object(), "RoleTexture").set_texture(portrait);
}

void ChallengeLoadingItem::set_name(const std::string& name) {
    PartOf<Label>(object(), "Name").set_text(name);
}

void ChallengeLoadingItem::set_grade(uint32_t grade) {
    // Grades outside 1 to 5 show the nearest sprite: 0 shows the first, 9 the fifth.
    ShowSprite("gradeSprite", Format("bg_zy_sld{0}", std::clamp(grade, 1u, 5u)), 0.5f);
}

void ChallengeLoadingItem::set_Vip(uint32_t level) {
    if (level != 0) PartOf<Label>(object(), "Vip/Num").set_text(std::to_string(level));
}

void ChallengeLoadingItem::ShowDanEffect(uint32_t score, bool hasStar) {
    const QualifyingNewerConfig& grades = *ConfigManager::GetConfig<QualifyingNewerConfig>();
    const QualifyingNewerConfig::Grade* const grade = hasStar ? grades.GetMRTGrade() : grades.GetGrade(score);
    if (!grade) return;
    Debug::LogWarningFormat("段位图标:{0},{1}", grade->dan_word_effect, grade->title);
    ShowSprite("danSprite", BadgeOf(grade->icon), 0.25f);
}

void ChallengeLoadingItem::ShowSprite(std::string_view part, const std::string& spriteName, float scale) const {
    auto& sprite = PartOf<Sprite>(object(), part);
    sprite.set_spriteName(spriteName);
    sprite.MakePixelPerfect();
    // Sets the scale instead of multiplying it, so repeated calls don't shrink the sprite further.
    sprite.transform().set_localScale(Vector3::one * scale);
}

// --- the loading progress

void ChallengeLoadingItem::set_progress(float progress) {
    // For a fake player, going from 40 to 50 is a step of 10, so the card shows something between
    // 40 and 60. progress() still returns 50. At 100 the wobble stops, so that the number ends
    // exactly there.
    const float step = progress - std::exchange(m_progress, progress);
    const bool wobbles = fake && progress != 100;
    const float shown =
        wobbles ? std::min(progress + step * CosmeticRandom::Instance().Range(-1.0f, 1.0f), 100.0f) : progress;
    labelProgress->set_targetValue(static_cast<int32_t>(shown));
    ShowProgress(shown);
}

void ChallengeLoadingItem::OnUpdate(const StageTime& time) {
    // Reads the tween and not m_progress, so the bar moves smoothly with the number instead of
    // jumping.
    PartOf<ProgressBar>(object(), "Loading").set_value(labelProgress->value() / 100);
}

void ChallengeLoadingItem::ShowProgress(float percent) const {
    // The division and multiplication may end just below a whole number, which the cast would cut
    // to one less. The small addend prevents that.
    PartOf<Label>(object(), "Loading/progressLabel")
        .set_text(Format("{0}%", static_cast<int>(Clamp01(percent / 100) * 100 + 0.001f)));
}

}  // namespace hc
