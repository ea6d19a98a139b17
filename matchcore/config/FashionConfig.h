// Clothing: which roles may wear an item, which parts of the model it replaces or hides, the clips that its wearer
// plays on occasions such as a goal, and the attributes that it adds.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/AnimationSequence.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

// What an item looks like on one body type.
struct FashionMatch {
    std::string body_type;
    std::string shape_id;
    std::vector<uint32_t> hide_id;
};

// An object that is attached to a bone.
struct pointsFashionData {
    uint32_t bodyType = 0;
    std::string bindName;
    std::string resName;
    std::vector<std::string> boneColliderList;
};

// Values by core::GenderType; the one with key 0 is for everybody.
template <class T>
using ByGender = OrderedMap<int32_t, T>;

struct FashionItem {
    uint32_t fashion_id = 0;
    OrderedMap<std::string, FashionMatch> fashion_matchs;  // by body type
    std::vector<int32_t> belongRoles;
    std::vector<pointsFashionData> pointsFashion;
    std::string bindBoneName;
    ByGender<std::vector<AnimationSequence>> displayAnimation, mvpAnimation, downStageAnimation;
    ByGender<std::vector<std::string>> goalAnimation;
    ByGender<std::string> displayAnimationAudio, downStageAnimationAudio, mvpAnimationAudio, goalAnimationAudio;
    // Always empty: no file sets them.
    OrderedMap<std::string, AnimationSequence> goalAnimationEffect, downStageAnimationEffect, mvpAnimationEffect,
        displayAnimationEffect;

    // These return the clips for the gender, else those for everybody, else nullptr.
    const std::vector<AnimationSequence>* GetDisplayFashionAnimations(int32_t gender) const;
    const std::vector<AnimationSequence>* GetDownStageFashionAnimations(int32_t gender) const;
    const std::vector<AnimationSequence>* GetMvpFashionAnimation(int32_t gender) const;
    const std::vector<std::string>* GetGoalFashionAnimation(int32_t gender) const;
    // These return the sound for everybody, else the one for the gender, else nullptr.
    const std::string* GetDisplaySoundName(int32_t gender) const;
    const std::string* GetDownStageSoundName(int32_t gender) const;
    const std::string* GetMvpSoundName(int32_t gender) const;
    const std::string* GetGoalSoundName(int32_t gender) const;
};

struct HidePart {
    uint32_t hide_id = 0;
    std::string part_id;
};

struct FashionAttr {
    uint32_t attr_id = 0;
    uint32_t player_attr_id = 0;  // id of the attribute that is raised
    uint32_t player_attr_num = 0;
};

class FashionConfig;

struct FashionData {
    uint32_t fashion_id = 0;
    std::string bind_ids;  // ids in the table FashionAttr: "7&8"
    uint32_t max_ids = 0;
    uint32_t reset_id = 0;  // price of resetting the attributes: goods id
    uint32_t reset_num = 0;
    std::string add_attrs;  // added attributes as text: "3:20&5:4"
    AttrValues attrs;       // added attributes by id

    // Sets add_attrs and attrs from bind_ids.
    void SplitAttrs(const FashionConfig& table);
};

class FashionConfig : public ConfigBase {
public:
    FashionConfig();

    // Returns nullptr for 0, and for an unknown id, which is also logged.
    const FashionItem* GetConfig(uint32_t fashion_id) const;
    bool IsBelongRole(uint32_t fashion_id, int32_t role_id) const;
    const std::vector<int32_t>* GetBelongRoles(uint32_t fashion_id) const;
    // Returns the item's pose after a goal and the clips that follow it, or nullptr if either is missing.
    const std::vector<std::string>* GetGoalAnimationPose(uint32_t fashion_id, int32_t gender) const;
    // Returns the clips of all steps of the display animation.
    std::vector<std::string> GetDisplayAnimationPose(uint32_t fashion_id, int32_t gender) const;
    const std::string* GetGoalAnimationAudioName(uint32_t fashion_id, int32_t gender) const;
    const HidePart* MappingPart(uint32_t hide_id) const;
    const FashionAttr* GetFashionAttr(uint32_t attr_id) const;
    const FashionData* GetFashionData(uint32_t fashion_id) const;
    // Returns a random row of the table FashionAttr, or nullptr if it is empty. Of several rows, the last one is never
    // chosen. Don't call this in a match, because each client would get a different row.
    const FashionAttr* GetRandomFashionAttr() const;
    // Returns the name of the body model for a body type.
    static std::string_view GetShap(uint32_t shap_id);

    OrderedMap<uint32_t, FashionItem> configs;
    OrderedMap<uint32_t, HidePart> mapHideParts;
    OrderedMap<uint32_t, FashionAttr> fashionAttrs;
    OrderedMap<uint32_t, FashionData> fashionDatas;

private:
    void ReadItems(std::string_view text);
    void ReadHideParts(std::string_view text);
    void ReadAttrs(std::string_view text);
    void ReadData(std::string_view text);
};

}  // namespace hc
