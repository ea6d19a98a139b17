/*
 * Simulates particles on the CPU and builds one mesh of quads from them. Each late update ages and
 * moves the living particles, removes the dead and then emits new ones; drawing rebuilds the mesh
 * only if time has passed or the object has moved. Particles are kept in world space, or in the
 * object's space if movesWithObject is set, and are then converted when the mesh is built. Every
 * particle in m_living is younger than its lifetime.
 */
#include "stage/effects/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "stage/draw/DrawList.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void ParticleSystem::Play() {
    for (ParticleSystem* system : object().GetComponentsBelow<ParticleSystem>()) {
        // A system that is already emitting keeps its place in the emission, so calling Play
        // repeatedly doesn't repeat the burst.
        if (system->m_isEmitting || !system->isOn()) continue;
        system->m_isEmitting = true;
        system->m_time = 0;
        system->m_due = 0;
        system->m_wait = system->delay;
    }
}

void ParticleSystem::Stop() {
    for (ParticleSystem* system : object().GetComponentsBelow<ParticleSystem>()) system->m_isEmitting = false;
}

void ParticleSystem::OnEnabled() {
    // Starts only this particle system. Those on objects below start when they are enabled themselves.
    if (!playsWhenEnabled) return;
    m_isEmitting = true;
    m_time = m_due = 0;
    m_wait = delay;
}

void ParticleSystem::OnDisabled() {
    m_isEmitting = false;
    // Unlike Stop, this removes the living particles too, so none of them reappear when the
    // component is enabled again.
    m_living.clear();
}

void ParticleSystem::OnLateUpdate(const StageTime& time) {
    const float seconds = time.seconds();
    if (seconds > 0) m_isMeshDirty = true;
    for (Particle& particle : m_living) {
        particle.age += seconds;
        Move(particle, seconds);
    }
    // Comes before Emit, so that the places of the dead count as free under `most`. New particles
    // must come after the loop above, since Begin has already moved them by their own age.
    std::erase_if(m_living, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (m_isEmitting) Emit(seconds);
}

void ParticleSystem::Emit(float seconds) {
    if (m_wait > 0) {
        m_wait -= seconds;
        if (m_wait > 0) return;
        // The part of the frame after the delay: with 0.1 seconds to wait and a frame of 0.25,
        // 0.15 remain for emitting.
        seconds = -m_wait;
    }
    // Must be above 0, or a looping system would take steps of 0 seconds and never leave the loop
    // below.
    const float round = std::max(duration, 0.01f);
    // A long frame may cover several repetitions of the emission.
    while (m_isEmitting && seconds > 0) {
        // Only the start of a round has time 0. The burst belongs to that moment, so its particles
        // are already `seconds` old at the end of the frame.
        if (m_time == 0) {
            for (int i = 0; i < burst; ++i) Begin(seconds);
        }
        const float step = std::min(seconds, round - m_time);
        m_time += step;
        // The limit keeps a long frame from queuing far more particles than may live.
        m_due += std::min(step * rate, static_cast<float>(most));
        // Spreads the particles over the step, or they would come in clusters.
        const float gap = rate > 0 ? 1 / rate : 0;
        // At a rate of 100, a frame of 0.05 seconds with m_due at 5.3 starts particles aged 0.043,
        // 0.033, 0.023, 0.013 and 0.003. The remaining 0.3 carries over to the next step. `seconds
        // - step` is the time that is left after this step.
        for (; m_due >= 1; m_due -= 1) Begin(seconds - step + (m_due - 1) * gap);
        seconds -= step;
        if (m_time < round) return;
        m_isEmitting = loops;
        if (loops) m_time = 0;
    }
}

void ParticleSystem::Begin(float age) {
    // Particles beyond the limit are dropped, not postponed: the caller counts them as emitted.
    if (m_living.size() >= static_cast<size_t>(std::max(most, 0))) return;
    Particle particle;
    particle.position = {area.x * (Random01() - 0.5f), area.y * (Random01() - 0.5f), area.z * (Random01() - 0.5f)};
    // A random direction within `spread` degrees of the forward direction, evenly distributed over that part of a
    // sphere.
    const float ahead = 1 - Random01() * (1 - std::cos(std::clamp(spread, 0.0f, 180.0f) * kDegToRad));
    // Rounding could make the difference slightly negative, and its root would be NaN.
    const float aside = std::sqrt(std::max(1 - ahead * ahead, 0.0f));
    const float turn = Random01() * 2 * kPi;
    particle.velocity = Vector3{std::cos(turn) * aside, std::sin(turn) * aside, ahead} * Between(startSpeed);
    particle.lifetime = Between(lifetime);
    particle.size = Between(startSize);
    particle.rotation = Between(startRotation);
    particle.spin = Between(spin);
    particle.colour = Lerp(startColour, otherColour, Random01());
    const int count = std::max(static_cast<int>(tiles.x) * static_cast<int>(tiles.y), 1);
    // Random01 can return exactly 1, which would give the tile after the last one.
    particle.tile =
        static_cast<uint16_t>(std::min(static_cast<int>(Random01() * static_cast<float>(count)), count - 1));
    // From here on, such a particle no longer depends on the object. Otherwise it stays unscaled
    // in the object's space, and AddToMesh applies the scale.
    if (!movesWithObject) {
        particle.position = ToWorld(particle.position);
        particle.velocity = transform().rotation() * particle.velocity * scale();
        particle.size *= scale();
    }
    particle.age = age;
    // It was born and died within the same frame. This also rejects a lifetime of 0, by which
    // AddToMesh would divide.
    if (age >= particle.lifetime) return;
    Move(particle, age);
    m_living.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    constexpr float kFall = 9.81f;
    Vector3 down = -Vector3::up;
    // Gravity points down in the world, so it is turned into the object's space, where this
    // particle's velocity is.
    if (movesWithObject) down = transform().rotation().Inverse() * down;
    particle.velocity += down * (kFall * gravity * (movesWithObject ? 1 : scale()) * seconds);
    // The exponential slows a particle equally at any frame rate: two steps of 0.1 seconds have
    // the same factor as one of 0.2.
    particle.velocity *= std::exp(-drag * seconds);
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
}

void ParticleSystem::OnDraw(DrawList& list) {
    DrawCall call;
    if (m_living.empty() || !Renderer::Begin(call)) return;
    const Matrix4& place = transform().localToWorld();
    // The place matters even while time stands still, because particles that move with the object
    // are converted with it.
    if (m_isMeshDirty || place != m_meshPlace) {
        m_isMeshDirty = false;
        m_meshPlace = place;
        m_mesh.vertices.clear();
        m_mesh.indices.clear();
        for (const Particle& particle : m_living) AddToMesh(particle);
        m_mesh.MarkChanged();
    }
    call.mesh = &m_mesh;
    call.isBillboard = true;
    call.bounds = m_mesh.bounds();
    // Billboards reach beyond the positions of their vertices, from which bounds() is computed.
    float largest = 0;
    // uv2 holds the offset from the centre, or half the width of a streak. A streak's length is
    // already in its positions.
    for (const Vertex& vertex : m_mesh.vertices) largest = std::max(largest, Length(vertex.uv2));
    call.bounds.radius += largest;
    list.Add(call);
}

void ParticleSystem::AddToMesh(const Particle& particle) {
    const float life = particle.age / particle.lifetime;
    const float grown = sizeOverLife.keys().empty() ? 1 : sizeOverLife.At(life);
    const float size = particle.size * grown * (movesWithObject ? scale() : 1);
    const Vector3 place = movesWithObject ? ToWorld(particle.position) : particle.position;

    Vertex vertex;
    vertex.colour = particle.colour;
    if (!alphaOverLife.keys().empty()) {
        const float alpha = Clamp01(alphaOverLife.At(life)) * static_cast<float>(particle.colour.a);
        vertex.colour.a = static_cast<uint8_t>(alpha);
    }
    const int columns = std::max(static_cast<int>(tiles.x), 1);
    const int rows = std::max(static_cast<int>(tiles.y), 1);
    const Vector2 tile = {1.0f / static_cast<float>(columns), 1.0f / static_cast<float>(rows)};
    // With 4 columns and 2 rows, tile 5 is in column 1 and row 1, so its corner is at (0.25, 0.5).
    const Vector2 corner = {static_cast<float>(particle.tile % columns) * tile.x,
                            static_cast<float>(particle.tile / columns) * tile.y};

    Vector3 along;
    float halfLength = 0;
    if (isStreak) {
        const Vector3 velocity =
            movesWithObject ? transform().rotation() * particle.velocity * scale() : particle.velocity;
        along = Normalized(velocity);
        // With size 0.2, lengthScale 1, speed 4 and velocityScale 0.05, the streak is 0.4 long,
        // half of it on each side of the centre.
        halfLength = (size * lengthScale + Length(velocity) * velocityScale) / 2;
        for (size_t i = 0; i < 3; ++i) vertex.normal[i] = static_cast<int8_t>(std::lround((&along.x)[i] * 127));
    }
    const float angle = particle.rotation * kDegToRad;
    const Vector2 up = Vector2{-std::sin(angle), std::cos(angle)} * (size / 2);
    const Vector2 right = Vector2{std::cos(angle), std::sin(angle)} * (size / 2 * aspect);

    const auto first = static_cast<uint32_t>(m_mesh.vertices.size());
    for (const Vector2 side : {Vector2{-1, -1}, Vector2{-1, 1}, Vector2{1, 1}, Vector2{1, -1}}) {
        vertex.position = place + along * (halfLength * side.y);
        // A streak without a direction is drawn as an ordinary billboard, since its quad would
        // have no length. `along` is also zero if isStreak is false.
        vertex.uv2 = along == Vector3() ? right * side.x + up * side.y : Vector2{size / 2 * aspect * side.x, 0};
        // v runs downwards from the top, so the upper side of the quad gets the smaller v.
        vertex.uv = corner + Vector2{(side.x + 1) / 2 * tile.x, (1 - side.y) / 2 * tile.y};
        m_mesh.vertices.push_back(vertex);
    }
    for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) m_mesh.indices.push_back(first + index);
}

Vector3 ParticleSystem::ToWorld(const Vector3& place) const {
    return transform().position() + transform().rotation() * (place * scale());
}

// One factor for all directions, taken from y: a stretched object doesn't stretch its particles.
float ParticleSystem::scale() const {
    return scalesWithObject ? transform().scale().y : 1;
}

// Both 0 and 1 are possible. Each call advances the generator, so one more call in Begin changes
// the look of all later particles.
float ParticleSystem::Random01() {
    return static_cast<float>(m_random() - std::minstd_rand::min()) /
           static_cast<float>(std::minstd_rand::max() - std::minstd_rand::min());
}

}  // namespace hc
