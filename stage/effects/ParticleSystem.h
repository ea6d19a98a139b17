// Emits billboards that fly, turn, grow and fade: sparks, dust, confetti. They start at the position of the component's
// object, and fly in its forward direction.
//
//     <ParticleSystem material="spark" burst="30" lifetime="0.3 0.6" startSpeed="2 4" spread="180" gravity="1"/>
//
// An effect may consist of several particle systems, on an object and below it: Play and Stop affect all of them. Where
// a member has two numbers, each particle gets a random value between them. A single number is a fixed value.
#pragma once

#include <random>

#include "stage/play/Curve.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

class ParticleSystem : public Renderer {
public:
    // --- emission
    bool playsWhenEnabled = true;
    bool loops = false;
    float delay = 0;
    float duration = 1;  // seconds in which particles are emitted
    float rate = 0;      // particles per second
    int burst = 0;       // particles that are emitted together at the start, and at each repetition
    int most = 500;      // limit of particles alive at the same time

    // --- initial values of each particle
    Vector2 lifetime = {1, 1};
    Vector2 startSize = {0.1f, 0.1f};
    Vector2 startSpeed = {1, 1};
    Vector2 startRotation;  // degrees
    Vector2 spin;           // degrees a second
    Vector3 area;           // size of the box, centred at the object, in which particles start
    float spread = 20;      // largest angle from the object's forward direction, in degrees: 180 for all directions
    Colour startColour;
    Colour otherColour;  // each particle has a random colour between startColour and this

    // --- changes during a particle's life
    float gravity = 0;  // 1 is the earth's
    float drag = 0;     // speed is multiplied by e^-drag each second
    // Factors of size and alpha over a particle's life, which runs from 0 to 1. Without keys they don't change.
    Curve sizeOverLife;
    Curve alphaOverLife;

    // --- appearance
    float aspect = 1;              // width divided by height
    Vector2 tiles = {1, 1};        // columns and rows of images in the texture; each particle shows a random one
    bool isStreak = false;         // stretched in the direction of flight
    float lengthScale = 1;         // a streak's length, as a multiple of its size
    float velocityScale = 0;       // lengthens a streak by the distance that it flies in this many seconds
    bool movesWithObject = false;  // true: when the object moves, flying particles move with it
    bool scalesWithObject = true;  // false: the object's scale doesn't affect sizes and speeds

    // Starts to emit particles, unless it is already emitting. Existing particles remain.
    void Play();
    // Stops emitting. Existing particles continue until the end of their lifetime.
    void Stop();
    // True while it emits, or while a particle is alive.
    bool isPlaying() const { return m_isEmitting || !m_living.empty(); }
    size_t livingCount() const { return m_living.size(); }
    float time() const { return m_time; }  // how far the emission is, from 0 to `duration` seconds

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDraw(DrawList& list) override;

private:
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        Colour32 colour;
        float age = 0;
        float lifetime = 0;
        float size = 0;
        float rotation = 0;
        float spin = 0;
        uint16_t tile = 0;
    };

    void Emit(float seconds);
    void Begin(float age);
    void Move(Particle& particle, float seconds) const;
    void AddToMesh(const Particle& particle);
    Vector3 ToWorld(const Vector3& place) const;
    float scale() const;
    float Random01();
    float Between(Vector2 range) { return range.x + (range.y - range.x) * Random01(); }

    bool m_isEmitting = false;
    float m_time = 0;
    float m_wait = 0;
    float m_due = 0;  // fraction of the next particle that is already due
    std::vector<Particle> m_living;
    Mesh m_mesh;
    bool m_isMeshDirty = true;  // false while time stands still
    Matrix4 m_meshPlace;        // where the object was when the mesh was built
    // Each particle system gets the next seed, so that the same scene looks the same in each run.
    static inline uint32_t s_lastSeed = 0;
    std::minstd_rand m_random{++s_lastSeed};
};

}  // namespace hc
