// The tables of what can be shared: for each share, its type, its images, and its texts for each social platform. Also
// the table of activities that reward sharing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "stage/maths/Vector.h"

namespace SDKManager {

enum class eShareType : uint32_t {
    ShareToFriend = 1,
    StructedShare,
    Photo,
    ChallengeResultShre = 1001,
    RoleAcquireShare,
    ActivityShare,
    ChallengeResultShow,
    KingShare,
};

enum class eSharePlat {
    DovraScene_Session,
    Scene_None = DovraScene_Session,
    DovraScene_Tolvyn,
    MalvoScene_Session,
    MalvoScene_Timeline,
    Vescor_Facebook_Session,
    Vescor_Facebook_Zone,
};

}  // namespace SDKManager

namespace hc {

struct ShareBase {
    std::string ToString() const;

    uint32_t id = 0;
    uint32_t type = 0;                            // an eShareType
    std::vector<uint32_t> res_id;                 // ids of the share's images
    uint32_t id0 = 0, id1 = 0, id2 = 0, id3 = 0;  // ids of the share's texts, by eSharePlat; 0 if there is none
};

// An image, and a second image with words, which is drawn over the first.
struct ShareRes {
    std::string ToString() const;

    uint32_t id = 0;
    std::string picAtlas, pic;
    std::string fontAtlas, fontPic;
    Vector3 position;
};

struct ShareInfo {
    std::string ToString() const;

    uint32_t id = 0, type = 0, flag = 0;
    int32_t action = 0;
    uint32_t tag = 0;
    std::string icon, preview, ext;
    std::string url;  // {0} is the kind of phone, {1} the player's open id
    std::string title, desc;
};

class ShareConfig : public ConfigBase {
public:
    ShareConfig();

    // All of these return nullptr if there is no such row.
    const ShareBase* GetShareBase(uint32_t id) const { return m_shares.Find(id); }
    const ShareRes* GetShareRes(uint32_t id) const { return m_pictures.Find(id); }
    const ShareInfo* GetShareInfo(uint32_t infoId) const { return m_texts.Find(infoId); }
    const ShareInfo* GetShareInfo(uint32_t shareId, SDKManager::eSharePlat plat) const;
    const ShareRes* GetShareResRandom(uint32_t shareID) const;

private:
    void ReadShares(std::string_view text);
    void ReadPictures(std::string_view text);
    void ReadTexts(std::string_view text);

    OrderedMap<uint32_t, ShareBase> m_shares;
    OrderedMap<uint32_t, ShareRes> m_pictures;
    OrderedMap<uint32_t, ShareInfo> m_texts;
};

struct ShareActivity {
    uint32_t id = 0;
    std::string name;
    uint32_t shareID = 0;
    std::string link;
    std::string enterBtnAtlas, enterBtnIconPath;
    std::string contentAtlas, contentIconPath;
    uint32_t awardpack1 = 0;
};

class ShareActivityConfig : public ConfigBase {
public:
    ShareActivityConfig();

    const ShareActivity* GetShareActivityConfigById(uint32_t id) const;

private:
    void Read(std::string_view text);

    std::vector<ShareActivity> m_activities;
};

}  // namespace hc
