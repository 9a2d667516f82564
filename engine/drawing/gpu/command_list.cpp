/*
 * Replays recorded drawing steps. Recording appends to one list and touches no GPU; execute()
 * walks that list in order and leaves it as it was. A target step holds for the steps after it,
 * while a draw or copy gets a batch of its own, closed before the next step.
 */
#include "engine/drawing/gpu/command_list.h"

#include "engine/drawing/gpu/gpu.h"

namespace Engine {

// What has no camera stands where it is on the screen, from -1 to 1.
static constexpr ViewMatrix Screen{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

void CommandList::setTarget(Ref<RenderTexture> target, Load load) { m_commands.push_back(Target{target, load}); }

void CommandList::draw(Ref<Mesh> mesh, const Pose& pose, Ref<Material> material, const Properties& properties) {
    m_commands.push_back(Draw{mesh, pose, material, properties});
}

void CommandList::copy(Ref<Texture> from, Ref<RenderTexture> to, Ref<Material> material) {
    // The target comes first, since execute() paints into whichever was set last; it stays set for
    // the steps after the copy.
    setTarget(to, Load::Clear);
    m_commands.push_back(Copy{from, material});
}

bool CommandList::canDraw() { return Gpu::current(); }

void CommandList::execute() const {
    Gpu* gpu = Gpu::current();
    if (!gpu) return;
    Batches& batches = gpu->batches();
    for (const auto& command : m_commands) {
        if (const auto* target = std::get_if<Target>(&command)) {
            gpu->setTarget(target->target.get());
            if (target->load == Load::Clear) gpu->clear({0, 0, 0, 0});
            continue;
        }
        batches.begin(Screen);
        if (const auto* draw = std::get_if<Draw>(&command)) {
            if (draw->mesh) draw->mesh->paint(batches, {nullptr, draw->material.get(), &draw->properties}, draw->pose);
        } else {
            const auto& copy = std::get<Copy>(command);
            const Vertex corners[] = {
                {{-1, -1}, {0, 0}, {}, {0, 0}},
                {{-1, 1}, {0, 1}, {}, {0, 1}},
                {{1, 1}, {1, 1}, {}, {1, 1}},
                {{1, -1}, {1, 0}, {}, {1, 0}},
            };
            // With Screen as the view, corners from -1 to 1 cover the target whatever its size.
            batches.quads({copy.from.get(), copy.material.get()}, corners);
        }
        batches.end();
    }
}

} // namespace Engine
