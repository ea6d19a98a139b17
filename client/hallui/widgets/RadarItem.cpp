/*
 * Turns a list of lengths into a flat fan of triangles around a centre and hands it to the
 * MeshRenderer on the same object. Every redraw builds a new mesh instead of changing the old one.
 * RadarItem also carries a sorting order, which it takes from a Panel on its object when it starts
 * and applies again with each drawing.
 */
#include "client/hallui/widgets/RadarItem.h"

#include <cmath>
#include <memory>

#include "client/ui/Screens.h"
#include "stage/draw/Mesh.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

void AddVertex(Mesh& mesh, const Vector3& place, Colour32 colour) {
    Vertex& vertex = mesh.vertices.emplace_back();
    vertex.position = place;
    vertex.colour = colour;
}

}  // namespace

void RadarItem::OnStarted() {
    if (const Panel* const panel = object().GetComponent<Panel>()) setZorder(panel->sortingOrder);
}

void RadarItem::setZorder(int32_t order) {
    PartOf<MeshRenderer>(object(), ".").sortingOrder = sortZorder = order;
}

// Vertex 0 is the centre, and the tip of a spoke has the index spoke + 1. With six radii, the last
// triangle is 0, 6, (5 + 1) % 6 + 1 = 1, which closes the shape. An empty list gives a mesh
// without triangles.
void RadarItem::drawRadar(const std::vector<float>& radii) {
    constexpr float kRadiansPerDegree = 0.017453292f;
    constexpr Colour32 kWhite = {255, 255, 255, 255};
    const auto mesh = std::make_shared<Mesh>();
    const auto count = static_cast<uint32_t>(radii.size());
    AddVertex(*mesh, {}, kWhite);
    for (uint32_t spoke = 0; spoke < count; ++spoke) {
        const float angle = static_cast<float>(60 * spoke + 30) * kRadiansPerDegree;
        AddVertex(*mesh, Vector3{std::cos(angle), std::sin(angle), 0} * radii[spoke], kWhite);
        for (const uint32_t corner : {0u, spoke + 1, (spoke + 1) % count + 1}) mesh->indices.push_back(corner);
    }
    setZorder(sortZorder);
    PartOf<MeshRenderer>(object(), ".").mesh = mesh;
}

void CaptainInfoDisplay::setScale(float top, float right, float lowerRight, float lowerLeft, float left) {
    _scaleL = {top, right, lowerRight, lowerLeft, left};
    Show();
}

void CaptainInfoDisplay::Show() {
    constexpr Vector3 kCentre = {0, -10, 0};
    constexpr Vector3 kTips[] = {{0, 96, 0}, {100, 23, 0}, {61, -96, 0}, {-62, -96, 0}, {-100, 23, 0}};
    constexpr Colour32 kBlue = {41, 53, 165, 255};
    // A scale of 0 puts the tip on the centre, and 1 on the full corner. For the top spoke, 0.5
    // gives y = -10 + 106 * 0.5 = 43.
    const auto tip = [&](size_t spoke) { return kCentre + (kTips[spoke] - kCentre) * _scaleL[spoke]; };
    const auto mesh = std::make_shared<Mesh>();
    for (size_t spoke = 0; spoke < _scaleL.size(); ++spoke) {
        for (const Vector3& corner : {kCentre, tip(spoke), tip((spoke + 1) % _scaleL.size())}) {
            // The index must be taken before AddVertex() makes the list longer. Triangles share no
            // vertices here, so there are 15 for five spokes.
            mesh->indices.push_back(static_cast<uint32_t>(mesh->vertices.size()));
            AddVertex(*mesh, corner, kBlue);
        }
    }
    PartOf<MeshRenderer>(object(), ".").mesh = mesh;
}

}  // namespace hc
