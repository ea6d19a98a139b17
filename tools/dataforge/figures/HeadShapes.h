// Meshes of heads, hair and headgear. They are sculpted in the head bone's own space. All body types have the same
// skull, so any hair and any hat fits everybody.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "tools/dataforge/figures/PlayerShapes.h"

namespace hc::heads {

std::shared_ptr<Mesh> Head(const PlayerShapes& figure);

struct HairStyle {
    std::string_view name;
    sculpt::Field (*sculpt)();
};
std::span<const HairStyle> HairStyles();
std::shared_ptr<Mesh> Hair(const PlayerShapes& figure, const HairStyle& style);
// Returns the part of the hair that a cap leaves visible. It is a little thinner than the whole hair, which hides it
// when no cap is worn.
std::shared_ptr<Mesh> HairBelowCap(const PlayerShapes& figure, const HairStyle& style);

std::shared_ptr<Mesh> Headband(const PlayerShapes& figure);
std::shared_ptr<Mesh> Cap(const PlayerShapes& figure);
std::shared_ptr<Mesh> Beanie(const PlayerShapes& figure);
std::shared_ptr<Mesh> Goggles(const PlayerShapes& figure);

}  // namespace hc::heads
