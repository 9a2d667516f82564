#pragma once

#include "engine/drawing/assets/sprite.h"
#include "engine/drawing/particles/particle_values.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/objects/transform.h"

#include <optional>
#include <vector>

namespace Engine {

struct Particle {
    Vector3 position, velocity; // as its system has it: in its own space, or in the world
    float rotation = 0;         // clockwise, in degrees
    float startSize = 1, size = 1;
    Colour startColour, colour;
    float startLife = 0, life = 0; // seconds in all, and those that are left
    float chance = 0;              // from 0 to 1: where it stands in all that lies between two values
};

// Throws particles about. A ParticleRenderer on the same object shows them. Its fields can change at any time.
class ParticleSystem final : public Component {
public:
    enum class Space { Local, World };
    BOOST_DESCRIBE_NESTED_ENUM(Space, Local, World)
    // Which scale counts: that in the world, its own, or that in the world but for the places of new particles only.
    enum class Scaling { Hierarchy, Local, Shape };
    BOOST_DESCRIBE_NESTED_ENUM(Scaling, Hierarchy, Local, Shape)

    float duration = 5; // seconds of one round
    bool loops = true;
    float delay = 0; // before the first round
    bool playsWhenEnabled = true;
    int maxParticles = 1000;
    Space space = Space::Local;
    Scaling scaling = Scaling::Local;
    float gravity = 0; // 1 is that of the Earth

    // Of new particles, over the round.
    ParticleNumber startLife = 5, startSpeed = 5, startSize = 1, startRotation = 0;
    ParticleColour startColour;

    // How many there are.
    struct Burst {
        float time = 0; // in the round
        ParticleNumber count = 10;
        int cycles = 1;
        float interval = 0.01f; // between the cycles
        float probability = 1;
        bool operator==(const Burst&) const = default;
    };
    ParticleNumber rateOverTime = 10, rateOverDistance = 0;
    std::vector<Burst> bursts;

    // Where they begin, and which way they go.
    enum class Shape {
        Point,  // one place, upwards
        Circle, // outwards
        Cone,   // from a line, upwards, as far to either side as the angle says
        Box     // upwards
    };
    BOOST_DESCRIBE_NESTED_ENUM(Shape, Point, Circle, Cone, Box)
    Shape shape = Shape::Cone;
    float radius = 1;
    float angle = 25;
    Vector2 size{1, 1}; // of a box

    // Over the life of a particle: shares of what it began with, and a turn in degrees a second.
    ParticleNumber sizeOverLife = 1, speedOverLife = 1, spin = 0;
    ParticleColour colourOverLife;

    // Frames of a moving picture that lie in one texture, row by row from below.
    struct Sheet {
        enum class Rows { Whole, Single };
        BOOST_DESCRIBE_NESTED_ENUM(Rows, Whole, Single)

        int across = 1, down = 1;
        Rows rows = Rows::Whole; // the film runs through the whole sheet, or through a single row
        int row = 0;
        ParticleNumber frameOverTime; // from 0 to 1 over the life; without a curve the film runs once
        int cycles = 1;
        bool operator==(const Sheet&) const = default;
    };
    std::optional<Sheet> sheet;

    void play(); // these three also concern the systems below its object
    void stop(); // no new ones; those that live go on
    void clear();
    bool isPlaying() const { return m_isPlaying; }
    bool isAlive(bool withChildren = true) const; // there are particles, or there will be

    void emit(int count) { emit(count, space == Space::Local ? Vector3() : transform()->position()); }
    void emit(int count, Vector3 place); // the place as particles have it; the shape lies around it
    // From then on time passes for it only by such calls, until it is played.
    void simulate(float seconds, bool withChildren = true, bool restart = true);

    const std::vector<Particle>& particles() const { return m_particles; }
    Pose pose() const;                            // leads from its space to the world
    Rect frameOf(const Particle& particle) const; // which part of a texture it shows, from 0 to 1

    void enable() override;
    void disable() override;

    static void step(); // the frame does it

private:
    template<class Function> void forAll(Function function);
    void begin();
    double round() const;       // in seconds
    float placeInRound() const; // from 0 to 1
    void advance(float seconds);
    void move(Particle& particle, float seconds) const;
    void emitAsTimePasses(float seconds);
    void add(Vector3 place, float age);

    std::vector<Particle> m_particles;
    bool m_isPlaying = false;
    bool m_isByHand = false;
    double m_time = 0;              // since it was played
    float m_due = 0;                // particles that the rates owe
    std::optional<Vector3> m_place; // in the last step

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Component),
                         (play, stop, clear, duration, loops, delay, playsWhenEnabled, maxParticles, space, scaling,
                          gravity, startLife, startSpeed, startSize, startRotation, startColour, rateOverTime,
                          rateOverDistance, bursts, shape, radius, angle, size, sizeOverLife, speedOverLife, spin,
                          colourOverLife, sheet),
                         (), ())
};
BOOST_DESCRIBE_STRUCT(ParticleSystem::Burst, (), (time, count, cycles, interval, probability))
BOOST_DESCRIBE_STRUCT(ParticleSystem::Sheet, (), (across, down, rows, row, frameOverTime, cycles))

class ParticleRenderer final : public Renderer {
public:
    Ref<Sprite> sprite; // none: the texture of the material

    void draw(Painter& painter) override;

private:
    BOOST_DESCRIBE_CLASS(ParticleRenderer, (Renderer), (sprite), (), ())
};

} // namespace Engine
