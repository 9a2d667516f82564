/*
 * Measures the interface without a screen: the layout of a single text, and the update and drawing
 * of a large canvas. The canvas benchmark takes a function that alters the panel before each
 * update, so the same loop shows the cost of no change, of a shift and of a new order. Drawing
 * goes to a painter that drops everything, which leaves only the work of the canvas itself.
 */
#include "engine/app/app.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

void layOut(benchmark::State& state, const char* text) {
    App app({.data = "/tmp/interface_benchmark"});
    const auto made = make<UiRect>("text")->add<SdfText>();
    made->setText(text);
    // The text is set once outside the loop, and rebuild is called directly, so an unchanged text
    // is still laid out every time.
    for (auto _ : state) made->rebuild();
}

struct Nowhere final : Painter {
    void quads(const Paint&, std::span<const Vertex>) override {}
    void triangles(const Paint&, std::span<const Vertex>, std::span<const std::uint16_t>) override {}
    void beginMask() override {}
    void useMask() override {}
    void endMask() override {}
    void beginPart(const Component&) override {}
};

// A canvas of 1000 objects, half of them texts: untouched, moved as a whole, or with a new structure.
void canvas(benchmark::State& state, void (*change)(SceneObject& panel)) {
    App app({.data = "/tmp/interface_benchmark"});
    const auto canvas = make<UiRect>("canvas")->add<Canvas>();
    const auto panel = make<UiRect>("panel", canvas->transform());
    // Each text is a child of its image, so the tree is three levels deep below the canvas.
    for (int i = 0; i < 500; ++i) {
        const auto image = make<UiRect>("image", panel->transform());
        image->add<Image>();
        make<UiRect>("text", image->transform())->add<SdfText>()->setText("Some words");
    }
    Nowhere painter;
    for (auto _ : state) {
        // The change comes first, then the update that takes it in, then the drawing; all three
        // are within the time.
        change(*panel);
        Canvas::updateAll();
        canvas->draw(painter);
    }
}

void nothing(SceneObject&) {}
void move(SceneObject& panel) {
    panel.transform()->setLocalPosition(panel.transform()->localPosition() + Vector3{1, 0});
}
// The first child goes to the end, so every call changes the order while the number stays: after
// 500 calls the first order is back.
void restructure(SceneObject& panel) { panel.transform()->child(0)->moveLast(); }

} // namespace

BENCHMARK_CAPTURE(layOut, short, "1:59");
BENCHMARK_CAPTURE(layOut, icon, "<sprite=\"sdf_ui\" name=\"clock\"> 1:59");
BENCHMARK_CAPTURE(layOut, long, "Am Tatort lag ein einzelner Handschuh. Wem gehört er, und wo ist der zweite?");
BENCHMARK_CAPTURE(canvas, quiet, nothing)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(canvas, moved, move)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(canvas, restructured, restructure)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
