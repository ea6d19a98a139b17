/*
 * Loads the computer players and the modifiers by level, and answers lookups by id. A row of the
 * NPC table is collected in an NPCRow and then split over NPCDatas, attrs and NPCAbility, which
 * share the NPC_ID as key. The getters for shape, name and icon go through GetConfigData(), which
 * logs unknown ids. Ladder opponents aren't stored: GetQualifyingNPCAttrData() computes them at
 * each call from TourNpcs and a RobotTeam.
 */
#include "matchcore/config/NPCDataConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/QualifyingConfig.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

constexpr std::string_view kNoRecordError = "【配置问题】 没有找到 ID={0} ， 配置文件[NPC]";

// One row while it is being read. `ability` is optional so that a row whose ability was never read
// adds no entry to NPCAbility, unlike a row with ability 0.
struct NPCRow {
    cfg::core::NPCConfig record;
    AttrData attrs;
    std::optional<uint32_t> ability;
};

// Reads a cell into both the record and the attributes.
CellReader<NPCRow> Both(uint32_t cfg::core::NPCConfig::*inRecord, uint32_t AttrData::*inAttrs) {
    // Captures the member pointers by value, since the reader is used after Both() has returned.
    return [=](NPCRow& row, std::string_view cell) {
        row.record.*inRecord = row.attrs.*inAttrs = ParseOr<uint32_t>(cell);
    };
}

template <class T>
CellReader<NPCRow> InRecord(T cfg::core::NPCConfig::*member) {
    return [member](NPCRow& row, std::string_view cell) { ReadLenient(cell, row.record.*member); };
}

// Reads skill ids from "3001:2&3002:1"; the levels after the colons are ignored.
void ReadSkills(NPCRow& row, std::string_view cell) {
    for (const std::string_view part : Split(cell, '&')) {
        const size_t colon = part.find(':');
        // A part without a colon is skipped even if it is a number: "3001:2&3003" gives only 3001.
        if (colon == std::string_view::npos) continue;
        if (const auto skill = ParseNumber<uint32_t>(part.substr(0, colon))) row.record.skills.push_back(*skill);
    }
}

void ReadAttrs(NPCRow& row, std::string_view cell) {
    ForEachPair(cell, '&', [&row](std::string_view id, std::string_view value) {
        // If a cell repeats an attribute id, the first value stays.
        row.attrs.attrs.InsertIfAbsent(ParseOr<uint32_t>(id), ParseOr<uint32_t>(value));
    });
}

// How an attribute of a ladder opponent is computed from the base attribute.
enum class Change { Add, Scale, Copy };
struct LadderAttr {
    std::string_view symbol;
    Change change;
};
// The result of GetQualifyingNPCAttrData() starts without attributes and gets only those listed
// here. That is why unchanged attributes need a Copy entry: without one they would be absent from
// the result.
constexpr LadderAttr kLadderAttrs[] = {
    {"shoot_near", Change::Add},
    {"shoot_middle", Change::Add},
    {"shoot_far", Change::Add},
    {"dunk_near", Change::Add},
    {"dunk_middle", Change::Add},
    {"layup_near", Change::Add},
    {"layup_middle", Change::Add},
    {"anti_disturb", Change::Scale},
    {"pass", Change::Add},
    {"control", Change::Scale},
    {"block", Change::Scale},
    {"anti_block", Change::Scale},
    {"steal", Change::Scale},
    {"disturb", Change::Scale},
    {"rebound", Change::Scale},
    {"speed", Change::Add},
    {"strength", Change::Scale},
    {"interception", Change::Scale},
    {"ph", Change::Add},
    {"rebound_height", Change::Copy},
    {"cross_speed", Change::Copy},
    {"shoot_far_dist", Change::Copy},
    {"bodythrowcatch_distance", Change::Copy},
    {"bodythrowcatch_prob", Change::Copy},
};

// With basic 20 and hedging 1.5, a base of 7 becomes 27 for Add, 10 for Scale (10.5 without its
// fraction) and 7 for Copy.
uint32_t Changed(uint32_t base, Change change, const RobotTeam& robots) {
    switch (change) {
        case Change::Add:
            return base + robots.basic;
        case Change::Scale:
            // The step through int64_t keeps a negative product defined; converting a negative
            // float straight to uint32_t is undefined behaviour in C++.
            return static_cast<uint32_t>(static_cast<int64_t>(robots.hedging * static_cast<float>(base)));
        case Change::Copy:
            break;
    }
    return base;
}

}  // namespace

NPCDataConfig::NPCDataConfig() {
    RegisterFile("NPC", [this](std::string_view text) { ReadNPCs(text); });
    RegisterFile("NPCmodify", [this](std::string_view text) { ReadModifiers(text); });
}

void NPCDataConfig::ReadNPCs(std::string_view text) {
    using Record = cfg::core::NPCConfig;
    static const TableReader<NPCRow> kColumns = {
        {"NPC_ID", InRecord(&Record::npc_id)},
        {"name", InRecord(&Record::name)},
        {"icon", InRecord(&Record::icon)},
        {"level", Both(&Record::level, &AttrData::level)},
        {"quality", Both(&Record::quality, &AttrData::quality)},
        {"position", InRecord(&Record::position)},
        {"talent", Both(&Record::talent, &AttrData::talent)},
        {"shape", InRecord(&Record::shape)},
        {"AIID", InRecord(&Record::aiid)},
        {"skill", ReadSkills},
        {"ability", [](NPCRow& row, std::string_view cell) { row.ability = ParseOr<uint32_t>(cell); }},
        {"bias", [](NPCRow& row, std::string_view cell) { row.attrs.bias = ParseOr<uint32_t>(cell); }},
        {"attrs", ReadAttrs},
    };
    NPCDatas.Clear();
    attrs.Clear();
    kColumns.Read(text, [this](NPCRow& row) {
        const uint32_t id = row.record.npc_id;
        // If an NPC_ID is repeated, the record and attributes of its first row stay.
        NPCDatas.InsertIfAbsent(id, row.record);
        attrs.InsertIfAbsent(id, row.attrs);
        if (row.ability) NPCAbility.InsertIfAbsent(id, *row.ability);
    });
}

void NPCDataConfig::ReadModifiers(std::string_view text) {
    struct Row {
        uint32_t level = 0;
        std::vector<PropertyModify> modifiers;
    };
    // Built anew for each read, unlike the static columns of ReadNPCs(), because Others() is given
    // the text that is being read.
    TableReader<Row> columns = {{"level", &Row::level}};
    columns.Others(text, [](Row& row, std::string_view, std::string_view cell) {
        // Only the number before the first '&' counts: "5&9" adds {5, 0}. A cell that doesn't
        // start with a number adds nothing, so a modifier's index can differ from the position of
        // its column.
        if (const auto basic = ParseNumber<uint32_t>(Split(cell, '&').front())) row.modifiers.push_back({*basic, 0});
    });
    NPCmodify.Clear();
    columns.Read(text, [this](Row& row) { NPCmodify.InsertIfAbsent(row.level, row.modifiers); });
}

// The pointer leads into NPCDatas. Reading the NPC table again clears that map, so don't keep the
// pointer across a reload.
const cfg::core::NPCConfig* NPCDataConfig::GetConfigData(uint32_t ID) const {
    CheckState();
    const auto* record = NPCDatas.Find(ID);
    if (!record) Debug::LogErrorFormat(kNoRecordError, ID);
    return record;
}

const AttrData* NPCDataConfig::GetNPCAttrData(uint32_t npcid) const {
    CheckState();
    const AttrData* data = attrs.Find(npcid);
    if (!data) Debug::LogErrorFormat("【配置问题】没有NPCID ：{0}对应数据,配置文件[NPC]", npcid);
    return data;
}

// A result of 0 can also be a stored ability; only an id without an entry is logged.
uint32_t NPCDataConfig::GetNpcAbility(uint32_t ID) const {
    if (const uint32_t* ability = NPCAbility.Find(ID)) return *ability;
    Debug::LogErrorFormat(kNoRecordError, ID);
    return 0;
}

uint32_t NPCDataConfig::GetShapeID(uint32_t ID) const {
    const auto* record = GetConfigData(ID);
    return record ? record->shape : 0;
}

// For a known id the reference is to the stored record and ends with it when the table is read
// again.
const std::string& NPCDataConfig::GetName(uint32_t ID) const {
    const auto* record = GetConfigData(ID);
    return record ? record->name : kNoText;
}

const std::string& NPCDataConfig::GetIcon(uint32_t ID) const {
    const auto* record = GetConfigData(ID);
    return record ? record->icon : kNoText;
}

bool NPCDataConfig::ExistNPC(std::string_view name) const {
    const auto hasName = [name](const auto& entry) { return entry.second.name == name; };
    if (std::any_of(NPCDatas.begin(), NPCDatas.end(), hasName)) return true;
    const auto* ai = ConfigManager::GetConfig<AIConfig>();
    // AIConfig holds the names that can be given out. If it isn't available, only the names in
    // NPCDatas count.
    return ai && std::find(ai->names.begin(), ai->names.end(), name) != ai->names.end();
}

std::optional<AttrData> NPCDataConfig::GetQualifyingNPCAttrData(uint32_t id, uint32_t level) const {
    CheckState();
    const auto* roles = ConfigManager::GetConfig<BaseDataConfig>();
    const auto* names = ConfigManager::GetConfig<AttrNameConfig>();
    // If BaseDataConfig isn't available, the search goes on with position 0.
    const auto position = roles ? static_cast<uint32_t>(roles->GetPosition(id)) : 0;
    const auto base = std::find_if(TourNpcs.begin(), TourNpcs.end(), [&](const NPCproperty& npc) {
        return npc.position == position && npc.level == level;
    });
    if (base == TourNpcs.end() || !names) return std::nullopt;
    // No program registers QualifyingConfig at present. GetConfig() then logs an error and returns nullptr.
    const auto* ladder = ConfigManager::GetConfig<QualifyingConfig>();
    const RobotTeam* robots = ladder ? ladder->GetRobotPlayerAttr(level) : nullptr;
    if (!robots) return std::nullopt;

    AttrData result;
    // Attributes that AttrNameConfig doesn't know are left out. Only the attribute map is filled;
    // level, quality, talent and bias keep the defaults of AttrData.
    for (const LadderAttr& attr : kLadderAttrs) {
        const AttrNameData* row = names->GetAttrData(Name(attr.symbol));
        if (!row) continue;
        const uint32_t* value = base->attrs.attrs.Find(row->id);
        // A base value that is missing counts as 0, so Add gives just `basic`, while Scale and
        // Copy give 0. The entry is added all the same.
        result.attrs.InsertOrAssign(row->id, Changed(value ? *value : 0, attr.change, *robots));
    }
    return result;
}

}  // namespace hc
