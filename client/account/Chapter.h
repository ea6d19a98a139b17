// The account's progress in one chapter of the career, and in each of the chapter's matches, which are called sections.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "client/account/AccountRecords.h"

namespace hc {

class Section : public Referable, public std::enable_shared_from_this<Section> {
public:
    void Init(const msg::SectionProto& data, const std::string& playerID);
    // Updates all but `get_role` and `is_activate`, which only the client changes after Init().
    void ChangeData(const msg::SectionProto& data);

    uint32_t id = 0;
    bool is_complete = false;
    uint32_t challenge_times = 0, buy_times = 0;  // wins (reset on a new day), and additional attempts bought
    uint32_t medal_rank = 0;
    std::string player_id;
    uint32_t get_role = 0, is_activate = 0;
};

class Chapter : public Referable, public std::enable_shared_from_this<Chapter> {
public:
    // Fills the chapter from the record. Sections that exist already stay unchanged.
    void Init(const msg::ChapterProto& data, const std::string& playerID);
    void ChangeData(const msg::ChapterProto& data);  // also updates existing sections

    Section* GetSection(uint32_t sectionID) const;
    bool CheckSectionComplete(uint32_t sectionID) const;
    bool CheckAllSectionComplete() const;
    bool AddFirstSection();               // false if CareerConfig has no row for this chapter
    bool AddSection(uint32_t sectionID);  // false if it exists already

    uint32_t id = 0;
    bool is_complete = false;
    bool is_bronze_awarded = false, is_silver_awarded = false, is_gold_awarded = false;
    uint32_t star_num = 0;
    std::string player_id;
    OrderedMap<uint32_t, std::shared_ptr<Section>> sections;

private:
    void UpdateProgress(const msg::ChapterProto& data);
};

}  // namespace hc
