/*
 * Checks curves, trails, evenly spaced paths, ellipses and textured strips against values that can
 * be worked out by hand. The tests of the two components create a TestClient, because its frames
 * move them. Splines, ellipses and strips are plain objects, so their tests call them directly.
 */
#include <gtest/gtest.h>

#include "client/views/paths/Bezier.h"
#include "client/views/paths/Ellipse2D.h"
#include "client/views/paths/ExtendShape.h"
#include "client/views/paths/Spline.h"
#include "stage/effects/Path.h"
#include "stage/objects/SceneObject.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TEST(Paths, BezierAnimationAcceleratesAndDisablesObjectAtEnd) {
    TestClient client;
    auto& coin = SceneObject::Create("Coin").AddComponent<BezierAnimator>();
    // Without this, the coin would be destroyed when the client changes scenes during the run.
    coin.object().staysAcrossScenes = true;
    int arrivals = 0;
    coin.s_ctl_pos = {0, 4};
    coin.SetFinishCback([&] { ++arrivals; });
    coin.PlayAni({8, 0, 0});
    // The object accelerates, so half a second brings it to 0.5 * 0.5 = 0.25 of the curve. The
    // expected point is that of a cubic curve with control points (0, 4) and (8, 0): y is 0.421875
    // * 4 = 1.6875.
    client.Run(0.5);
    // A quarter of the way along the curve.
    EXPECT_LT(Distance(coin.transform().position(), Vector3{1.25f, 1.6875f, 0}), 0.35f);
    client.Run(0.7);
    EXPECT_EQ(coin.transform().position(), (Vector3{8, 0, 0}));
    EXPECT_EQ(arrivals, 1);
    EXPECT_FALSE(coin.object().activeSelf());
}

TEST(Paths, SplinePassesThroughPointsAndTrailDropsOldestPoint) {
    Spline spline;
    spline.SetSplinePoints({{0, 0, 0}, {1, 2, 0}, {4, 0, 0}});
    EXPECT_EQ(spline.GetPoint(1), (Vector3{1, 2, 0}));
    // A parameter beyond the last point yields the last point.
    EXPECT_EQ(spline.GetPoint(7), (Vector3{4, 0, 0}));
    // Halfway between two points, the neighbours count too: (-p0 + 9 * p1 + 9 * p2 - p3) / 16,
    // with the first point doubled as p0. For x, this gives (9 - 4) / 16 = 0.3125.
    EXPECT_EQ(spline.GetPoint(0.5f), (Vector3{0.3125f, 1.125f, 0}));

    SplineDyn trail;
    trail.SetPointNumMax(3);
    for (const float x : {1, 2, 3, 4}) trail.PushFront({x, 0, 0});
    EXPECT_EQ(trail.PointNum(), 3);
    EXPECT_EQ(trail.GetPoint(0).x, 4);
    EXPECT_EQ(trail.GetPoint(2).x, 2);
}

TEST(Paths, ConstantSpeedPathHasEvenlySpacedNodes) {
    TestClient client;
    Path& path = SceneObject::Create("Way").AddComponent<Path>();
    path.nodes = {{0, 0, 0}, {4, 0, 0}, {20, 0, 0}};
    path.object().AddComponent<ConstantSpeedPath>();
    client.Frame();
    ASSERT_GT(path.nodes.size(), 8u);
    // The last gap is exempt, as it takes whatever length remains before the end at 20.
    for (size_t i = 1; i + 1 < path.nodes.size(); ++i) EXPECT_NEAR(path.nodes[i].x - path.nodes[i - 1].x, 2.25f, 0.25f);
    EXPECT_EQ(path.nodes.back().x, 20);
}

TEST(Paths, LineHitsEllipseIfAnyPartOfItIsInside) {
    const Ellipse2D ellipse = {{10, 0}, {2, 1}};
    EXPECT_TRUE(ellipse.CheckCollision({0, 0.9f}, {20, 0.9f}));
    EXPECT_TRUE(ellipse.CheckCollision({9, 0}, {9.5f, 0}));
    // A line that merely touches the top of the ellipse, at y = 1, is no hit.
    EXPECT_FALSE(ellipse.CheckCollision({0, 1}, {20, 1}));
    EXPECT_FALSE(ellipse.CheckCollision({0, 0}, {7.9f, 0}));
    EXPECT_LT(Distance(ellipse.GetPointForDegree(-90), Vector2{10, -1}), 1e-5f);
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(ellipse.IsPointInside(ellipse.GetRandomPoint()));
}

TEST(Paths, StripShowsTextureOnlyOnLastSection) {
    // Three sections need four rows of two vertices and six triangles. The texture coordinate
    // stays 0 up to the third row and rises to 1 at the fourth.
    const auto strip = ExtendShape::Strip(3, 2, 1, {});
    ASSERT_EQ(strip->vertices.size(), 8u);
    EXPECT_EQ(strip->indices.size(), 18u);
    EXPECT_EQ(strip->vertices[7].position, (Vector3{0.5f, 0, 6}));
    EXPECT_EQ(strip->vertices[5].uv.y, 0);
    EXPECT_EQ(strip->vertices[7].uv.y, 1);
}

}  // namespace
}  // namespace hc
