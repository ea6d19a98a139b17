// Many small pictures that fly, turn, grow and fade: sparks, dust, confetti. Its object says from where and whither
// they start, and each turns to whoever looks.
//
//     <ParticleSystem material="spark" burst="30" lifetime="0.3 0.6" startSpeed="2 4" spread="180" gravity="1"/>
//
// An effect may be several of them, on an object and below it; Play and Stop reach them all. Two numbers stand for a
// range in which chance chooses; one alone is no range.
#pragma once

#include <random>

#include "stage/play/Curve.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

class ParticleSystem : public Renderer {
public:
    // --- how many, and when
    bool playsWhenEnabled = true;
    bool loops = false;
    float delay = 0;
    float duration = 1;  // for so long new ones come
    float rate = 0;      // a second
    int burst = 0;       // at once, each time when it begins
    int most = 500;      // alive at the same time

    // --- how each begins
    Vector2 lifetime = {1, 1};
    Vector2 startSize = {0.1f, 0.1f};
    Vector2 startSpeed = {1, 1};
    Vector2 startRotation;  // degrees
    Vector2 spin;           // degrees a second
    Vector3 area;           // somewhere in this box around the object
    float spread = 20;      // degrees from the object's forward direction: 180 for all directions
    Colour startColour;
    Colour otherColour;  // and anything between these two

    // --- what becomes of it
    float gravity = 0;  // 1 falls as things do
    float drag = 0;     // how much of its speed it loses in a second
    Curve sizeOverLife;
    Curve alphaOverLife;  // from 0 at its birth to 1 at its end; without keys both stay

    // --- how it looks
    float aspect = 1;              // width through height
    Vector2 tiles = {1, 1};        // its texture holds so many pictures side by side and above each other
    bool isStreak = false;         // stretched along its way:
    float lengthScale = 1;         //   by so many sizes,
    float velocityScale = 0;       //   and by what it flies in so many seconds
    bool movesWithObject = false;  // those that are flying, too
    bool scalesWithObject = true;  // or counts in metres, however large its object comes out

    // Begins anew, unless it is still at it. What flies stays.
    void Play();
    // No new ones come; the living die out.
    void Stop();
    // While new ones come or one is alive.
    bool isPlaying() const { return m_isEmitting || !m_living.empty(); }
    size_t livingCount() const { return m_living.size(); }
    float time() const { return m_time; }  // since it began, or began again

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
    float Chance();
    float Between(Vector2 range) { return range.x + (range.y - range.x) * Chance(); }

    bool m_isEmitting = false;
    float m_time = 0;
    float m_wait = 0;
    float m_due = 0;  // the share of the next one that has come already
    std::vector<Particle> m_living;
    Mesh m_mesh;
    // So that the same scene gives the same picture each time.
    static inline uint32_t s_lastSeed = 0;
    std::minstd_rand m_chance{++s_lastSeed};
};

}  // namespace hc
