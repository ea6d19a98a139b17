/*
 * Loads four tables about clothing and answers lookups by id. The constructor registers one reader
 * per table; each turns rows into structs through a TableReader and stores them in an ordered map,
 * where the first row with an id wins. Rows of Fashion go through ItemRow, because their numbered
 * columns have to be combined before the item is complete. Rows of FashionData look up FashionAttr
 * rows while they are read, so FashionAttr has to be loaded before FashionData. Pointers returned
 * by the getters lead into the maps and are good only until the maps change.
 */
#include "matchcore/config/FashionConfig.h"

#include <algorithm>
#include <random>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

constexpr int kSlots = 6;
constexpr int32_t kEverybody = 0;

template <class Map>
auto* OwnOrCommon(const Map& map, int32_t gender) {
    const auto* own = map.Find(gender);
    return own ? own : map.Find(kEverybody);
}

// The two lookups differ only if a map has both key 0 and a key for the gender. PerGender doesn't
// make both from one cell: a single variant goes to 0, several go to 1, 2 and so on.
template <class Map>
auto* CommonOrOwn(const Map& map, int32_t gender) {
    const auto* common = map.Find(kEverybody);
    return common ? common : map.Find(gender);
}

// Reads variants, separated by "|". A single one is for everybody. Otherwise the first is for men, and the second for
// women.
template <class T, class F>
CellReader<FashionItem> PerGender(ByGender<T> FashionItem::*member, F read) {
    return [=](FashionItem& item, std::string_view cell) {
        if (cell.empty()) return;
        const auto variants = Split(cell, '|');
        for (size_t i = 0; i < variants.size(); ++i) {
            if (variants[i].empty()) continue;
            // "run" alone gets key 0, while "run|jump" gives "run" key 1 and "jump" key 2. An
            // empty variant is skipped above without shifting the keys of those after it, so that
            // gender just has no entry.
            const int32_t gender = variants.size() == 1 ? kEverybody : static_cast<int32_t>(i) + 1;
            (item.*member).InsertIfAbsent(gender, read(variants[i]));
        }
    };
}

// Keeps the order of the text, because GetGoalAnimationPose returns the list as it is, with the
// pose first and the clips behind it.
std::vector<std::string> ReadPoses(std::string_view text) {
    const auto poses = Split(text, ':');
    return {poses.begin(), poses.end()};
}

std::string ReadSound(std::string_view text) {
    return std::string(text);
}

// Reads the roles that may wear the item. A single 0 leaves the list empty, which means that every role may wear it.
void ReadRoles(FashionItem& item, std::string_view cell) {
    const auto roles = Split(cell, '&');
    for (const std::string_view role : roles) {
        const auto id = ParseOr<int32_t>(role);
        // "0" is a single role with id 0 and is dropped, but "0&5" keeps both 0 and 5. ParseOr
        // turns text that isn't a number into 0, so a lone unreadable role also leaves the list
        // empty.
        if (id != 0 || roles.size() > 1) item.belongRoles.push_back(id);
    }
}

// Reads attached objects, each with body type, bone, resource and colliders: "1|Spine|Cape|c1&c2,2|Head|Hat".
void ReadPoints(FashionItem& item, std::string_view cell) {
    if (cell.empty()) return;
    for (const std::string_view entry : Split(cell, ',')) {
        const auto parts = Split(entry, '|');
        if (parts.size() < 3) {
            Debug::LogErrorFormat("外挂时装点配置有问题: {0}", entry);
            continue;
        }
        // An entry whose body type isn't a number is dropped without a message; the other entries
        // of the cell are still read.
        const auto bodyType = ParseNumber<uint32_t>(parts[0]);
        if (!bodyType) continue;
        pointsFashionData point = {*bodyType, std::string(parts[1]), std::string(parts[2]), {}};
        if (parts.size() > 3) {
            const auto bones = Split(parts[3], '&');
            point.boneColliderList.assign(bones.begin(), bones.end());
        }
        item.pointsFashion.push_back(std::move(point));
    }
}

// Reads "3:20" into two members. Both keep their values if either part isn't a number.
template <class Row>
CellReader<Row> NumberPair(uint32_t Row::*first, uint32_t Row::*second) {
    return [=](Row& row, std::string_view cell) {
        std::string_view firstText, secondText;
        if (!SplitPair(cell, ':', firstText, secondText)) return;
        // Both parts are parsed before either member is written, so the two members can't end up
        // with halves of different pairs.
        const auto a = ParseNumber<uint32_t>(firstText);
        const auto b = ParseNumber<uint32_t>(secondText);
        if (!a || !b) return;
        row.*first = *a;
        row.*second = *b;
    };
}

// A row of the table Fashion. Columns with the same number, such as shape_id1 and body_type1, form a slot.
struct ItemRow {
    struct Slot {
        std::string shape;
        std::vector<uint32_t> hideIds;
        std::optional<std::string> bodyType;
    };
    FashionItem item;
    std::array<Slot, kSlots> slots;
};

CellReader<ItemRow> InItem(CellReader<FashionItem> read) {
    return [read = std::move(read)](ItemRow& row, std::string_view cell) { read(row.item, cell); };
}

// Turns complete slots into entries of fashion_matchs. With shape_id1 "A" and body_type1 "2", the
// item gets the key "2" with shape "A" and the ids from bone_id1. A slot without a shape or a body
// type is left out together with its hideIds, and if two slots name the same body type, the later
// one wins.
void KeepSlots(ItemRow& row) {
    for (const ItemRow::Slot& slot : row.slots) {
        if (slot.shape.empty() || !slot.bodyType) continue;
        row.item.fashion_matchs.InsertOrAssign(*slot.bodyType, {*slot.bodyType, slot.shape, slot.hideIds});
    }
}

}  // namespace

//
// One item
//

const std::vector<AnimationSequence>* FashionItem::GetDisplayFashionAnimations(int32_t gender) const {
    return OwnOrCommon(displayAnimation, gender);
}
const std::vector<AnimationSequence>* FashionItem::GetDownStageFashionAnimations(int32_t gender) const {
    return OwnOrCommon(downStageAnimation, gender);
}
const std::vector<AnimationSequence>* FashionItem::GetMvpFashionAnimation(int32_t gender) const {
    return OwnOrCommon(mvpAnimation, gender);
}
const std::vector<std::string>* FashionItem::GetGoalFashionAnimation(int32_t gender) const {
    return OwnOrCommon(goalAnimation, gender);
}
const std::string* FashionItem::GetDisplaySoundName(int32_t gender) const {
    return CommonOrOwn(displayAnimationAudio, gender);
}
const std::string* FashionItem::GetDownStageSoundName(int32_t gender) const {
    return CommonOrOwn(downStageAnimationAudio, gender);
}
const std::string* FashionItem::GetMvpSoundName(int32_t gender) const {
    return CommonOrOwn(mvpAnimationAudio, gender);
}
const std::string* FashionItem::GetGoalSoundName(int32_t gender) const {
    return CommonOrOwn(goalAnimationAudio, gender);
}

void FashionData::SplitAttrs(const FashionConfig& table) {
    attrs.Clear();
    std::string text;
    for (const std::string_view part : Split(bind_ids, '&')) {
        const auto id = ParseNumber<uint32_t>(part);
        const FashionAttr* bonus = id ? table.GetFashionAttr(*id) : nullptr;
        // If two bound rows raise the same attribute, the first one stays and the second isn't
        // summed up with it. The text skips the second too, so that it lists the same attributes
        // as attrs.
        if (!bonus || !attrs.InsertIfAbsent(bonus->player_attr_id, bonus->player_attr_num).isNew) continue;
        if (!text.empty()) text += '&';
        text += Format("{0}:{1}", bonus->player_attr_id, bonus->player_attr_num);
    }
    if (!text.empty()) add_attrs = text;
}

//
// The table
//

FashionConfig::FashionConfig() {
    // The readers capture this, so the config must stay at its address for as long as its files
    // may be read.
    RegisterFile("Fashion", [this](std::string_view text) { ReadItems(text); });
    RegisterFile("BoneMapping", [this](std::string_view text) { ReadHideParts(text); });
    RegisterFile("FashionAttr", [this](std::string_view text) { ReadAttrs(text); });
    RegisterFile("FashionData", [this](std::string_view text) { ReadData(text); });
}

void FashionConfig::ReadItems(std::string_view text) {
    // Can be static because no column refers to this; the object comes in only through the row
    // callback below.
    static const TableReader<ItemRow> kColumns =
        TableReader<ItemRow>{
            {"id", [](ItemRow& row, std::string_view cell) { row.item.fashion_id = ParseOr<uint32_t>(cell); }},
            {"belong_role", InItem(ReadRoles)},
            {"point_fashion", InItem(ReadPoints)},
            {"bind_point", InItem(Lenient(&FashionItem::bindBoneName))},
            {"goal_action", InItem(PerGender(&FashionItem::goalAnimation, ReadPoses))},
            {"display_action", InItem(PerGender(&FashionItem::displayAnimation, ParseAnimationSequences))},
            {"mvp_action", InItem(PerGender(&FashionItem::mvpAnimation, ParseAnimationSequences))},
            {"downStage_action", InItem(PerGender(&FashionItem::downStageAnimation, ParseAnimationSequences))},
            {"display_action_sound", InItem(PerGender(&FashionItem::displayAnimationAudio, ReadSound))},
            {"mvp_action_sound", InItem(PerGender(&FashionItem::mvpAnimationAudio, ReadSound))},
            {"downStage_action_sound", InItem(PerGender(&FashionItem::downStageAnimationAudio, ReadSound))},
            {"goal_action_sound", InItem(PerGender(&FashionItem::goalAnimationAudio, ReadSound))},
        }
            .Numbered("shape_id", kSlots,
                      [](ItemRow& row, int slot, std::string_view cell) { row.slots[slot - 1].shape = cell; })
            .Numbered("bone_id", kSlots,
                      [](ItemRow& row, int slot, std::string_view cell) {
                          for (const std::string_view part : Split(cell, '&')) {
                              if (const auto id = ParseNumber<uint32_t>(part))
                                  row.slots[slot - 1].hideIds.push_back(*id);
                          }
                      })
            .Numbered("body_type", kSlots,
                      [](ItemRow& row, int slot, std::string_view cell) { row.slots[slot - 1].bodyType = cell; });
    kColumns.Read(text, [this](ItemRow& row) {
        // This has to run before the item is copied into the map. A row with an unreadable id ends
        // up under 0, which GetConfig doesn't look up.
        KeepSlots(row);
        configs.InsertIfAbsent(row.item.fashion_id, row.item);
    });
}

void FashionConfig::ReadHideParts(std::string_view text) {
    static const TableReader<HidePart> kColumns = {{"id", &HidePart::hide_id}, {"part", &HidePart::part_id}};
    kColumns.Read(text, [this](HidePart& row) { mapHideParts.InsertIfAbsent(row.hide_id, row); });
}

void FashionConfig::ReadAttrs(std::string_view text) {
    static const TableReader<FashionAttr> kColumns = {
        {"attrs_id", &FashionAttr::attr_id},
        {"attrs", NumberPair(&FashionAttr::player_attr_id, &FashionAttr::player_attr_num)},
    };
    kColumns.Read(text, [this](FashionAttr& row) { fashionAttrs.InsertIfAbsent(row.attr_id, row); });
}

void FashionConfig::ReadData(std::string_view text) {
    // Not static, unlike the other column tables here: the reader of bind_ids captures this, and a
    // static table would keep the pointer of the first object that read the file.
    const TableReader<FashionData> columns = {
        {"id", &FashionData::fashion_id},
        {"reset_price", NumberPair(&FashionData::reset_id, &FashionData::reset_num)},
        {"bind_ids",
         [this](FashionData& row, std::string_view cell) {
             row.bind_ids = cell;
             row.SplitAttrs(*this);
         }},
        {"max_ids", &FashionData::max_ids},
    };
    columns.Read(text, [this](FashionData& row) { fashionDatas.InsertIfAbsent(row.fashion_id, row); });
}

const FashionItem* FashionConfig::GetConfig(uint32_t fashion_id) const {
    if (fashion_id == 0) return nullptr;
    CheckState();
    const FashionItem* item = configs.Find(fashion_id);
    if (!item) Debug::LogErrorFormat("【配置问题】[Fashion]配置文件错误, fashion_id : {0} 不存在", fashion_id);
    return item;
}

bool FashionConfig::IsBelongRole(uint32_t fashion_id, int32_t role_id) const {
    if (const FashionItem* item = GetConfig(fashion_id)) {
        return std::find(item->belongRoles.begin(), item->belongRoles.end(), role_id) != item->belongRoles.end();
    }
    // GetConfig logs nothing for id 0, so this is the only message in that case. An unknown id
    // gives both messages.
    Debug::LogWarningFormat("【配置问题】没有对应的 fashion, id -->{0}", fashion_id);
    return false;
}

// nullptr means that there is no such item, while an empty list means that every role may wear it.
// Callers have to tell the two apart.
const std::vector<int32_t>* FashionConfig::GetBelongRoles(uint32_t fashion_id) const {
    const FashionItem* item = GetConfig(fashion_id);
    return item ? &item->belongRoles : nullptr;
}

const std::vector<std::string>* FashionConfig::GetGoalAnimationPose(uint32_t fashion_id, int32_t gender) const {
    const FashionItem* item = GetConfig(fashion_id);
    const auto* poses = item ? item->GetGoalFashionAnimation(gender) : nullptr;
    // A lone pose isn't enough: "a" gives nullptr, while "a:b" is returned.
    return poses && poses->size() >= 2 ? poses : nullptr;
}

std::vector<std::string> FashionConfig::GetDisplayAnimationPose(uint32_t fashion_id, int32_t gender) const {
    const FashionItem* item = GetConfig(fashion_id);
    const auto* sequences = item ? item->GetDisplayFashionAnimations(gender) : nullptr;
    std::vector<std::string> clips;
    if (!sequences) return clips;
    for (const AnimationSequence& sequence : *sequences) {
        // The steps are joined into one flat list, which loses the borders between them: steps
        // with the clips a, b and then c give a, b, c.
        clips.insert(clips.end(), sequence.others.begin(), sequence.others.end());
    }
    return clips;
}

const std::string* FashionConfig::GetGoalAnimationAudioName(uint32_t fashion_id, int32_t gender) const {
    const FashionItem* item = GetConfig(fashion_id);
    return item ? item->GetGoalSoundName(gender) : nullptr;
}

const HidePart* FashionConfig::MappingPart(uint32_t hide_id) const {
    CheckState();
    const HidePart* part = mapHideParts.Find(hide_id);
    if (!part && hide_id != 0) {
        Debug::LogErrorFormat("【配置问题】[BoneMapping]配置文件错误, hide_id : {0} 不存在", hide_id);
    }
    return part;
}

const FashionAttr* FashionConfig::GetFashionAttr(uint32_t attr_id) const {
    // CheckState isn't called here as it is in the other lookups by id. SplitAttrs uses this
    // method while FashionData is still being read.
    const FashionAttr* attr = fashionAttrs.Find(attr_id);
    if (!attr) Debug::LogErrorFormat("【配置问题】[FashionAttr]配置文件错误, attr_id  : {0} 不存在", attr_id);
    return attr;
}

const FashionData* FashionConfig::GetFashionData(uint32_t fashion_id) const {
    CheckState();
    const FashionData* data = fashionDatas.Find(fashion_id);
    if (!data) Debug::LogErrorFormat("【配置问题】[FashionData]配置文件错误, fashion_id : {0} 不存在", fashion_id);
    return data;
}

const FashionAttr* FashionConfig::GetRandomFashionAttr() const {
    CheckState();
    if (fashionAttrs.empty()) return nullptr;
    std::random_device generator;
    // The distribution includes both ends. With 5 rows, last is 3, so the indexes 0 to 3 can come
    // up; with 1 row it is 0. The test for fewer than 2 rows keeps the unsigned subtraction from
    // wrapping around.
    const size_t last = fashionAttrs.size() < 2 ? 0 : fashionAttrs.size() - 2;
    return &fashionAttrs.At(std::uniform_int_distribution<size_t>(0, last)(generator)).second;
}

std::string_view FashionConfig::GetShap(uint32_t shap_id) {
    // Any id other than 2 and 3, 0 included, gives "Manbody1". The names are string literals, so
    // the returned view stays valid.
    return shap_id == 3 ? "Girlbody1" : shap_id == 2 ? "Manbody2" : "Manbody1";
}

}  // namespace hc
