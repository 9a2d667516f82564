#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <string>
#include <vector>

namespace Dunmere {

// A sprite that skins dress.
class SkinnedSprite : public Kesmar::Behaviour {
public:
    // What some sprites look like together.
    struct Skin {
        struct Element {
            Ref<SkinnedSprite> target;
            Ref<Engine::Sprite> sprite;
            Ref<Engine::Material> material; // none: the usual one
            Engine::Colour color;
        };
        std::string name;
        std::vector<Element> elements;

        void Apply() const;
        static const Skin* Find(const std::vector<Skin>& skins, const std::string& name); // null without one
    };

    std::string elementName; // for whoever edits the template

    void OnAwake() override { FindRenderer(); }
    void SetSprite(Ref<Engine::Sprite> sprite);
    void SetMaterial(Ref<Engine::Material> material);
    void SetColor(Engine::Colour color);

private:
    Engine::SpriteRenderer& FindRenderer(); // also before it has woken

    Ref<Engine::SpriteRenderer> m_renderer;
    Ref<Engine::Material> m_defaultMaterial;

    BOOST_DESCRIBE_CLASS(SkinnedSprite, (Kesmar::Behaviour), (elementName), (), ())
};
BOOST_DESCRIBE_STRUCT(SkinnedSprite::Skin::Element, (), (target, sprite, material, color))
BOOST_DESCRIBE_STRUCT(SkinnedSprite::Skin, (), (name, elements))

} // namespace Dunmere
