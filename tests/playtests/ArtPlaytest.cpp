// The game's people and places, as the client loads them.
#include <gtest/gtest.h>

#include <algorithm>

#include "client/account/Goods.h"
#include "client/halltables/GoodsConfig.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/players/PlayerModel.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchData.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/widgets/Atlas.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TEST(art, BothCourtsStayUnderTwoHundredThousandTriangles) {
    for (const uint32_t scene : {1u, 2u}) {
        TestClient client;
        GameMatch& match =
            StartOfflineMatch(client, {.seconds = 10, .change = [&](auto& data) { data.scene_id = scene; }});
        size_t most = 0;
        std::string fullest;
        const auto count = [&] {
            DrawList list;
            World::Instance().Fill(list);
            list.Finish();
            if (list.CountTriangles() > most) {
                most = list.CountTriangles();
                fullest = list.ToText();
            }
            LetComputerSteer(match);
            return match.over;
        };
        client.Run(2);
        client.Picture(Format("art_opening{0}", scene));
        client.RunUntil(count, 300, "the match's end");
        client.Note(Format("{0} triangles at most", most));
        EXPECT_LT(most, 200'000u) << fullest;
    }
}

TEST(art, EveryRoleHasHisPosesAndAllClothesTheirIcons) {
    TestClient client;
    SkipToHall(client);
    for (const auto& [id, role] : ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas) {
        std::vector<std::string> poses = role.goal_pose;
        for (const auto* sequence :
             {&role.displayAnimation, &role.mvpAnimation, &role.onStageAni, &role.downStageAni}) {
            for (const AnimationSequence& entry : *sequence)
                poses.insert(poses.end(), entry.others.begin(), entry.others.end());
        }
        const auto clips = PlayerModel::LoadAniamtions(static_cast<core::BodyType>(role.bodyType), "animation", poses);
        EXPECT_EQ(clips.size(), poses.size()) << id;
    }

    int clothes = 0;
    for (const auto& [id, goods] : ConfigManager::GetConfig<GoodsConfig>()->goodsAttrConfig) {
        if (goods.category != static_cast<uint32_t>(msg::GoodsCategory::GC_FASHION)) continue;
        const auto atlas = ResourceLoadManager::Instance().GetAtlas(Goods::GetFashionAtlas(id));
        EXPECT_TRUE(atlas && atlas->sprites.Contains(goods.icon)) << goods.icon;
        ++clothes;
    }
    EXPECT_GT(clothes, 12);
}

}  // namespace
}  // namespace hc
