// Checks the game's figures, clothes and courts as the client loads them.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "client/account/Goods.h"
#include "client/halltables/GoodsConfig.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/players/PlayerModel.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayGround.h"
#include "schema/msg/MatchData.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Atlas.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Returns whether the straight line between two points passes through the triangle, from either side.
bool IsBetween(const std::array<Vector3, 3>& triangle, const Vector3& from, const Vector3& to) {
    // Solves for the point where the line meets the triangle's plane: `u` and `v` are its shares
    // along the two sides, and `t` is the fraction of the way from `from` to `to`. With corners
    // (0,0,0), (1,0,0), (0,1,0) and a line from (0.25,0.25,1) to (0.25,0.25,-1), `size` is 2, `u`
    // and `v` are 0.25 and `t` is 0.5, so it's a hit.
    const Vector3 way = to - from, side = triangle[1] - triangle[0], other = triangle[2] - triangle[0];
    const Vector3 across = Cross(way, other), start = from - triangle[0], up = Cross(start, side);
    const float size = Dot(side, across);
    // Zero means that the line runs parallel to the plane or that the triangle has no area;
    // dividing would give no usable numbers. The sign of `size` depends on the side from which the
    // line comes, and the divisions cancel it.
    if (size == 0) return false;
    const float u = Dot(start, across) / size, v = Dot(way, up) / size, t = Dot(other, up) / size;
    return u >= 0 && v >= 0 && u + v <= 1 && t > 0 && t < 1;
}

// Returns the name of an object that blocks the view between two points, or "".
std::string WhatIsBetween(const Vector3& from, const Vector3& to) {
    for (const MeshRenderer* part : World::Instance().FindComponents<MeshRenderer>()) {
        // A mesh with bones takes its shape from them, so this object's transform alone wouldn't
        // tell where its surface is.
        if (!part->mesh || !part->mesh->bones.empty()) continue;
        const std::vector<uint32_t>& corners = part->mesh->indices;
        const auto corner = [&](size_t index) {
            return part->transform().ToWorld(part->mesh->vertices[corners[index]].position);
        };
        // Three indices make one triangle. Adding 2 to `i`, rather than subtracting it from the
        // unsigned size, keeps an empty list from wrapping round.
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            if (IsBetween({corner(i), corner(i + 1), corner(i + 2)}, from, to)) return part->object().name;
        }
    }
    return "";
}

TEST(art, NothingHidesWhoStandsAtTheCentreLine) {
    for (const uint32_t scene : {1u, 2u}) {
        TestClient client;
        GameMatch& match = StartOfflineMatch(client, {.change = [&](auto& data) { data.scene_id = scene; }});
        RunUntilPlaying(client);
        UCamCtrl_MatchNew& camera = *MatchView::Current()->m_cam;
        const float half = ToFloat(match.mCurScene->mGround->mHalfSize.x);
        for (const float x : {-half, 0.0f, half}) {
            camera.m_trLook->transform.set_position({x, 0, 0});
            // No frame runs between these checks, so the camera must be moved here before its
            // position is read.
            camera.Positioning(true);
            // The line of sight ends 1 above the floor, not at the look point itself, so that the
            // floor doesn't count as an obstacle.
            EXPECT_EQ(WhatIsBetween(camera.transform().position(), {x, 1, 0}), "") << scene << ", " << x;
        }
        client.Picture(Format("art_centre_line{0}", scene));
    }
}

TEST(art, BothCourtsStayUnderTwoHundredThousandTriangles) {
    for (const uint32_t scene : {1u, 2u}) {
        TestClient client;
        GameMatch& match =
            StartOfflineMatch(client, {.seconds = 10, .change = [&](auto& data) { data.scene_id = scene; }});
        size_t most = 0;
        std::string fullest;
        // Runs as the condition of the wait below: it measures the current scene, keeps the text
        // of the fullest list for the failure message, and steers the match so that it goes on to
        // its end.
        const auto count = [&] {
            DrawList list;
            World::Instance().CollectDrawCalls(list);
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
        // A copy, because the names from the four sequences are appended to it. A role with 2 goal
        // poses and 3 further names must yield 5 clips.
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
        // The atlas is tested first, since a null one can't be searched. A failure doesn't end the
        // loop, so one run lists every missing icon.
        EXPECT_TRUE(atlas && atlas->sprites.Contains(goods.icon)) << goods.icon;
        ++clothes;
    }
    // Without this, a config with no clothes would pass, as the loop would check nothing.
    EXPECT_GT(clothes, 12);
}

}  // namespace
}  // namespace hc
