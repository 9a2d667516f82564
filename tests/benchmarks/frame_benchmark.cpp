/*
 * Measures the engine on its own, with Google Benchmark: a whole frame of a busy stage, and the
 * copying and destroying of a small group of objects. Each benchmark makes its own App first,
 * because the objects are made inside it. For the frame, a stage is filled, run for a second to
 * settle, and then stepped once per iteration, with or without drawing. The same moving component
 * serves as load in both.
 */
#include "engine/app/app.h"
#include "engine/content/assets.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/loop/routine.h"
#include "engine/motion/tween.h"

#include <benchmark/benchmark.h>
#include <cmath>

using namespace Engine;

namespace {

class Mover : public Component {
public:
    // The three described fields give a copy something of each sort to carry: a reference, a
    // string and a list. The place is not in the description.
    Ref<Transform> m_target;
    std::string m_sound = "sfx/gameplay/tile";
    std::vector<float> m_delays{1, 2, 3};
    BOOST_DESCRIBE_CLASS(Mover, (Component), (m_target, m_sound, m_delays), (), ())

    void update() override {
        const auto time = float(Time::now());
        // A circle of radius 1 around the place, with a full turn in about 6.28 seconds, so the
        // transform changes in every frame and nothing can be left as it was.
        transform()->setLocalPosition(m_place + Vector2(std::sin(time), std::cos(time)));
    }
    void stay(Vector2 place) { m_place = place; }

    // It never ends by itself, so each started one costs a resumption per frame for as long as the
    // stage lives.
    Routine beat() {
        for (;;) co_yield NextFrame();
    }

private:
    Vector2 m_place;
};

// A busy level: 1,500 moving sprites on two layers, 300 tweens, 100 routines and 500 particles.
void fillStage() {
    const auto camera = make("camera")->add<Camera>();
    camera->transform()->setLocalPosition({0, 0, -10});
    const Ref<Sprite> sprites[] = {Assets::get<Sprite>("/art/tour/round"), Assets::get<Sprite>("/art/tour/square"),
                                   Assets::get<Sprite>("/art/tour/drop")};
    const auto board = make("board")->transform();
    for (int i = 0; i < 1500; ++i) {
        const auto mover = make("mover", board)->add<Mover>();
        // 50 columns and 30 rows, 0.3 apart: x runs from -7.5 to 7.2 and y from -4.5 to 4.2.
        mover->stay({float(i % 50) * 0.3f - 7.5f, float(i / 50) * 0.3f - 4.5f});
        const auto renderer = mover->object()->add<SpriteRenderer>();
        renderer->sprite = sprites[i % 3];
        renderer->setSortingLayer(i % 2 ? "GridLayers" : "GridMatchables");
        // The order falls by 100 a row and rises by 10 a column, so rows interleave: number 60, in
        // row 1 and column 10, gets 0 just like number 0.
        renderer->setSortingOrder(i / 50 * -100 + i % 50 * 10);
        if (i < 100) start(mover, mover->beat());
        if (i < 300) Tween::scale(mover, {2, 2, 1}, 0.5f).ease(Ease::InOutSine).pingPong();
    }
    for (int i = 0; i < 5; ++i) {
        const auto sparks = make("sparks")->add<ParticleSystem>();
        sparks->startLife = 1;
        // 100 a second that live for one second make 100 at a time in each of the five systems.
        // The count is full only after that second.
        sparks->rateOverTime = 100;
        const auto renderer = sparks->object()->add<ParticleRenderer>();
        renderer->sprite = Assets::get<Sprite>("/art/tour/spark");
        renderer->setSortingLayer("GridUI");
    }
}

void frame(benchmark::State& state, Drawing drawing) {
    App app({.data = "/tmp/frame_benchmark", .drawing = drawing});
    fillStage();
    const auto step = [&] {
        app.frame(1 / 60.f);
        Gpu::read(nullptr, 0, 0, 1, 1); // waits until it is drawn
    };
    // One second of game time, in which the particles reach their full number, and first-time
    // costs fall outside the measurement.
    for (int i = 0; i < 60; ++i) step();

    Gpu* gpu = Gpu::current();
    // Set to zero after the warm-up, so that the calls divided by the iterations are those of a
    // measured frame alone. There may be no Gpu, hence the checks.
    if (gpu) gpu->batches().calls = 0;
    for (auto _ : state) step();
    if (gpu) state.counters["draw calls"] = double(gpu->batches().calls) / double(state.iterations());
}

// A piece of the board: five objects with a component each, made and destroyed.
void instantiatePiece(benchmark::State& state) {
    const Types types = {type<Mover>()};
    App app({.types = {&types}, .data = "/tmp/frame_benchmark"});
    const auto piece = make("piece");
    // Each part refers to the root of its own piece, so the copied objects hold references among
    // themselves.
    for (int i = 0; i < 4; ++i) make("part", piece->transform())->add<Mover>()->m_target = piece->transform();
    piece->add<Mover>();
    // The copy is destroyed at once, so that copies do not pile up and slow later iterations. The
    // time covers both halves.
    for (auto _ : state) destroyNow(instantiate(piece));
}

} // namespace

BENCHMARK_CAPTURE(frame, without drawing, Drawing::Off)->Unit(benchmark::kMicrosecond);
// Real time, because the default is the processor time of the main thread, which would leave out
// waiting for the picture.
BENCHMARK_CAPTURE(frame, drawn in software, Drawing::InMemory)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(instantiatePiece)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
