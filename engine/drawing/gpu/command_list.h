#pragma once

#include "engine/drawing/assets/mesh.h"
#include "engine/drawing/assets/render_texture.h"

#include <variant>
#include <vector>

namespace Engine {

// Drawing that code asks for by itself, step by step. It is recorded first and can be executed often.
class CommandList {
public:
    enum class Load { Keep, Clear }; // what a target shows already

    void clear() { m_commands.clear(); }
    void setTarget(Ref<RenderTexture> target, Load load); // none: the screen
    // With the values that the properties have now, and those that the material has when it is executed.
    void draw(Ref<Mesh> mesh, const Pose& pose, Ref<Material> material, const Properties& properties = {});
    // The whole texture over the whole target, through the material.
    void copy(Ref<Texture> from, Ref<RenderTexture> to, Ref<Material> material = {});

    void execute() const;
    static bool canDraw(); // false in a run without graphics, where every target stays empty

private:
    struct Target {
        Ref<RenderTexture> target;
        Load load;
    };
    struct Draw {
        Ref<Mesh> mesh;
        Pose pose;
        Ref<Material> material;
        Properties properties;
    };
    struct Copy {
        Ref<Texture> from;
        Ref<Material> material;
    };
    std::vector<std::variant<Target, Draw, Copy>> m_commands;
};

} // namespace Engine
