#include "base/clock.h"
#include "engine/loop/app.h"
#include "engine/loop/routine.h"
#include "engine/objects/transform.h"

#include <benchmark/benchmark.h>
#include <cmath>

using namespace Engine;

namespace {

class Mover : public Component {
public:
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
    Base::setClock(Base::systemTime);
    App app({.data = "/tmp/frame_benchmark"});
    const auto board = make("board")->transform();
    for (int i = 0; i < 1500; ++i) {
        const auto mover = make("mover", board)->add<Mover>();
        if (i < 100) start(mover, mover->beat());
    }
    for (auto _ : state) app.frame(1 / 60.f);
}
BENCHMARK(frame)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
