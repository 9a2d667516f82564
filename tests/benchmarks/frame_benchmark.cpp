#include "engine/loop/app.h"
#include "engine/loop/routine.h"
#include "engine/objects/transform.h"

#include <benchmark/benchmark.h>
#include <cmath>

using namespace Engine;

namespace {

class Mover : public Component {
public:
    Ref<Transform> m_target;
    std::string m_sound = "sfx/gameplay/tile";
    std::vector<float> m_delays{1, 2, 3};
    BOOST_DESCRIBE_CLASS(Mover, (Component), (m_target, m_sound, m_delays), (), ())

    void update() override {
        const auto time = float(Time::now());
        transform()->setLocalPosition({std::sin(time), time});
    }
    // What drawing reads of every sprite.
    void lateUpdate() override { benchmark::DoNotOptimize(transform()->toWorld().origin); }

    Routine beat() {
        for (;;) co_yield NextFrame();
    }
};

} // namespace

// A frame of a busy level, without drawing.
static void frame(benchmark::State& state) {
    App app({.data = "/tmp/frame_benchmark"});
    const auto board = make("board")->transform();
    for (int i = 0; i < 1500; ++i) {
        const auto mover = make("mover", board)->add<Mover>();
        if (i < 100) start(mover, mover->beat());
    }
    for (auto _ : state) app.frame(1 / 60.f);
}
BENCHMARK(frame)->Unit(benchmark::kMicrosecond);

// A piece of the board: five objects with a component each, made and destroyed.
static void instantiatePiece(benchmark::State& state) {
    const Types types = {type<Mover>()};
    App app({.types = {&types}, .data = "/tmp/frame_benchmark"});
    const auto piece = make("piece");
    for (int i = 0; i < 4; ++i) make("part", piece->transform())->add<Mover>()->m_target = piece->transform();
    piece->add<Mover>();
    for (auto _ : state) destroyNow(instantiate(piece));
}
BENCHMARK(instantiatePiece)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
