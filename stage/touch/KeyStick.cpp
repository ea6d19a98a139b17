#include "stage/touch/KeyStick.h"

#include <cmath>
#include <optional>

#include "stage/touch/TouchInput.h"

namespace hc {

namespace {

// Returns the direction of the keys that are down: nullopt if there are none, and zero if they cancel each other out.
std::optional<Vector2> DirectionOfKeys(const TouchInput& input) {
    const auto pulls = [&input](Key letter, Key arrow) {
        return input.IsHeld(letter) || input.IsHeld(arrow) || input.WasPressed(letter) || input.WasPressed(arrow);
    };
    const bool up = pulls(Key::W, Key::Up), down = pulls(Key::S, Key::Down);
    const bool left = pulls(Key::A, Key::Left), right = pulls(Key::D, Key::Right);
    if (!up && !down && !left && !right) return std::nullopt;
    return Vector2{static_cast<float>(right - left), static_cast<float>(up - down)};
}

}  // namespace

void KeyStick::FollowKeys(const TouchInput& input, const UICamera& camera) {
    const std::optional<Vector2> direction = DirectionOfKeys(input);
    if (!direction) return Lift();
    if (!isDown()) Land(camera);
    if (isDown()) MoveTo(PlaceFor(*direction), camera);
}

Vector2 KeyStick::PlaceFor(Vector2 direction) const {
    if (direction == Vector2()) return {};
    const float angle = std::atan2(direction.x, direction.y) + (sectors > 0 ? kPi / static_cast<float>(sectors) : 0);
    return Vector2{std::sin(angle), std::cos(angle)} * reach;
}

}  // namespace hc
