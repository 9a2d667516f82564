/*
 * Emits particles, ages and moves them, and draws them as quads. step() gives the passed time to
 * the enabled systems that are not run by hand; advance() removes the dead, moves the rest and
 * then emits, in this order, so that a new particle is not moved twice. The clock m_time starts at
 * minus the delay and drives both the steady rate and the bursts. In local space positions are
 * relative to the system, and draw() applies its pose to them.
 */
#include "engine/drawing/particles/particle_system.h"

#include "engine/drawing/gpu/painter.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"

#include <algorithm>
#include <cmath>

namespace Engine {

static PerRun<std::vector<Ref<ParticleSystem>>> active;

void ParticleSystem::enable() {
    active->push_back(this);
    // Forgets where it last was, so that a jump while disabled emits nothing by distance.
    m_place.reset();
    if (playsWhenEnabled) begin();
}

void ParticleSystem::disable() {
    std::erase(*active, Ref(this));
    m_isPlaying = false;
    m_particles.clear();
}

void ParticleSystem::step() {
    for (std::size_t i = 0; i < active->size(); ++i) {
        ParticleSystem& system = *(*active)[i];
        if (!system.m_isByHand) system.advance(Time::delta());
    }
}

// Itself and those below its object.
template<class Function> void ParticleSystem::forAll(Function function) {
    function(*this);
    for (const Ref<ParticleSystem>& system : getAllInChildren<ParticleSystem>()) {
        if (system.get() != this) function(*system);
    }
}

void ParticleSystem::begin() {
    m_isPlaying = true;
    m_isByHand = false;
    // A delay of 2 starts the clock at -2, and emission waits until it passes 0.
    m_time = -double(delay);
    m_due = 0;
}

void ParticleSystem::play() {
    forAll([](ParticleSystem& system) {
        if (!system.m_isPlaying) system.begin();
        system.m_isByHand = false;
    });
}
void ParticleSystem::stop() {
    // Ends emission; advance() still moves the particles that are left.
    forAll([](ParticleSystem& system) { system.m_isPlaying = false; });
}
void ParticleSystem::clear() {
    forAll([](ParticleSystem& system) { system.m_particles.clear(); });
}

bool ParticleSystem::isAlive(bool withChildren) const {
    if (m_isPlaying || !m_particles.empty()) return true;
    if (!withChildren) return false;
    const auto systems = getAllInChildren<ParticleSystem>();
    return std::any_of(systems.begin(), systems.end(),
                       [](const Ref<ParticleSystem>& system) { return system->isAlive(false); });
}

void ParticleSystem::simulate(float seconds, bool withChildren, bool restart) {
    const auto simulate = [&](ParticleSystem& system) {
        if (restart) {
            system.m_particles.clear();
            system.begin();
        }
        system.m_isByHand = true;
        // In short steps, because nothing but the sum of their time may count.
        constexpr float Longest = 1 / 50.f;
        for (float rest = seconds; rest > 0; rest -= Longest) system.advance(std::min(rest, Longest));
    };
    withChildren ? forAll(simulate) : simulate(*this);
}

void ParticleSystem::advance(float seconds) {
    if (seconds <= 0) return;
    // The test does the ageing as well, once for each particle.
    std::erase_if(m_particles, [seconds](Particle& particle) { return (particle.life -= seconds) <= 1e-5f; });
    for (Particle& particle : m_particles) move(particle, seconds);
    if (m_isPlaying) emitAsTimePasses(seconds);
}

void ParticleSystem::move(Particle& particle, float seconds) const {
    // From 0 at birth towards 1: with 3 of 4 seconds left it is 0.25.
    const float age = 1 - particle.life / particle.startLife;
    particle.velocity.y -= gravity * 9.81f * seconds;
    particle.position += particle.velocity * (speedOverLife.at(age, particle.chance) * seconds);
    particle.rotation += spin.at(age, particle.chance) * seconds;
    // Size and colour are worked out anew from their start values; multiplying the present ones
    // would pile up from step to step.
    particle.size = particle.startSize * sizeOverLife.at(age, particle.chance);
    particle.colour = particle.startColour * colourOverLife.at(age, particle.chance);
}

double ParticleSystem::round() const { return double(std::max(duration, 0.01f)); }
float ParticleSystem::placeInRound() const { return m_time > 0 ? float(std::fmod(m_time, round()) / round()) : 0; }

void ParticleSystem::emitAsTimePasses(float seconds) {
    const double before = m_time, now = m_time += double(seconds);
    if (now <= 0) return; // the delay

    const Vector3 place = transform()->position(), here = space == Space::Local ? Vector3() : place;
    const float way = m_place ? (place - *m_place).length() : 0;
    m_place = place;
    const float time = placeInRound();
    m_due += rateOverTime.at(time, Random::value()) * seconds + rateOverDistance.at(time, Random::value()) * way;
    // A rate of 25 over 0.05 seconds adds 1.25: one particle now, and 0.25 stays for the next
    // step. What exceeds maxParticles is dropped below, where the fraction alone is kept.
    const int count = int(std::clamp(m_due, 0.f, float(maxParticles)));
    for (int i = 0; i < count; ++i) add(here, seconds * float(i) / float(count)); // spread over the step
    m_due -= std::floor(m_due);

    // Visits the rounds that the step touches. With rounds of 5 seconds and a step from 4.9 to 5.1
    // these begin at 0 and 5, and a burst at time 0 fires for the second. Counting the start of a
    // step but not its end gives a due time to one step and not to two.
    for (double begin = std::floor(std::max(before, 0.) / round()) * round(); begin < now; begin += round()) {
        for (const Burst& burst : bursts) {
            for (int cycle = 0; cycle < burst.cycles; ++cycle) {
                const double due = begin + double(burst.time) + cycle * double(burst.interval);
                if (due < before || due >= now || Random::value() >= burst.probability) continue;
                emit(int(std::ceil(burst.count.at(time, Random::value()))), here);
            }
        }
        if (!loops) break;
    }
    if (!loops && now >= round()) m_isPlaying = false;
}

void ParticleSystem::emit(int count, Vector3 place) {
    for (int i = 0; i < count; ++i) add(place, 0);
}

void ParticleSystem::add(Vector3 place, float age) {
    if (int(m_particles.size()) >= maxParticles) return;
    const float time = placeInRound();
    const auto value = [time](const ParticleNumber& number) { return number.at(time, Random::value()); };

    Vector3 from, way(0, 1);
    switch (shape) {
    case Shape::Point:
        break;
    case Shape::Circle: {
        const float turn = Random::range(0.f, 360.f) * Degrees;
        way = {std::cos(turn), std::sin(turn)};
        // The root spreads points evenly over the area: a random value of 0.25 gives half the
        // radius, which encloses a quarter of the circle.
        from = way * (radius * std::sqrt(Random::value()));
        break;
    }
    case Shape::Cone: {
        // One number sets both place and direction, so particles fan outwards: side 1 starts at
        // the right end and leaves at the full angle.
        const float side = Random::range(-1.f, 1.f);
        way = {std::sin(side * angle * Degrees), std::cos(side * angle * Degrees)};
        from = {side * radius, 0};
        break;
    }
    case Shape::Box:
        from = {Random::range(-0.5f, 0.5f) * size.x, Random::range(-0.5f, 0.5f) * size.y};
        break;
    }
    // In the world a particle is free of the system once born, so rotation and scale go in here;
    // for local ones draw() does it. pose() leaves the scale out for Scaling::Shape, hence the
    // extra step.
    if (space == Space::World) {
        const Pose toWorld = pose();
        from = toWorld.vector(from);
        way = toWorld.vector(way);
    } else if (scaling == Scaling::Shape) {
        from = from * transform()->scale();
    }

    Particle particle;
    particle.position = place + from;
    particle.velocity = way * value(startSpeed);
    particle.rotation = value(startRotation);
    particle.startSize = value(startSize);
    particle.chance = Random::value();
    particle.startColour = startColour.at(time, Random::value());
    // move() divides by startLife, so it must not be 0.
    particle.startLife = particle.life = std::max(value(startLife), 1e-4f);
    particle.life -= age;
    // Catches up on the part of the step since birth, and with age 0 still sets size and colour.
    move(particle, age);
    if (particle.life > 0) m_particles.push_back(particle);
}

Pose ParticleSystem::pose() const {
    const Pose& world = transform()->toWorld();
    if (scaling == Scaling::Hierarchy) return world;
    const Vector3 scale = scaling == Scaling::Local ? transform()->localScale() : Vector3(1, 1, 1);
    return {normalised(world.x) * scale.x, normalised(world.y) * scale.y, normalised(world.z) * scale.z, world.origin};
}

Rect ParticleSystem::frameOf(const Particle& particle) const {
    if (!sheet) return {{}, {1, 1}};
    const int across = std::max(sheet->across, 1), down = std::max(sheet->down, 1);
    const float age = 1 - particle.life / particle.startLife;
    const float share = sheet->frameOverTime.curve ? sheet->frameOverTime.at(age, particle.chance) : age;
    // The part after the point: share 0.75 with 2 cycles is 1.5, so 0.5 of the second run. On a
    // whole sheet of 4 by 2 that is frame 4, the first of row 1.
    const float film = share * float(sheet->cycles) - std::floor(share * float(sheet->cycles));
    const bool isWhole = sheet->rows == Sheet::Rows::Whole;
    const int frame = int(film * float(isWhole ? across * down : across)) + (isWhole ? 0 : sheet->row * across);
    const Vector2 size(1 / float(across), 1 / float(down));
    return {Vector2(float(frame % across), float(frame / across % down)) * size, size};
}

void ParticleRenderer::draw(Painter& painter) {
    const auto system = get<ParticleSystem>();
    if (!system) return;
    const Pose pose = system->pose();
    const float scale = pose.x.length();
    const bool isLocal = system->space == ParticleSystem::Space::Local;
    const Rect area = sprite ? sprite->uv() : Rect{{}, {1, 1}};

    static std::vector<Vertex> vertices;
    vertices.clear();
    for (const Particle& particle : system->particles()) {
        const Rect frame = system->frameOf(particle);
        const Vector3 centre = isLocal ? pose.point(particle.position) : particle.position;
        // The minus turns positive rotations clockwise. The up vector is the right one turned by
        // 90 degrees, and both reach from the centre to an edge, hence half the size.
        const float half = particle.size * scale / 2, turn = -particle.rotation * Degrees;
        const Vector3 right(half * std::cos(turn), half * std::sin(turn)), up(-right.y, right.x);
        const auto add = [&](float x, float y) {
            const Vector2 share(x, y);
            vertices.push_back({centre + right * (x * 2 - 1) + up * (y * 2 - 1),
                                area.min + area.size * (frame.min + frame.size * share), particle.colour, share});
        };
        add(0, 0);
        add(0, 1);
        add(1, 1);
        add(1, 0);
    }
    if (vertices.empty()) return;
    painter.quads(paintWith(sprite ? sprite->texture().get() : nullptr), vertices);
}

} // namespace Engine
