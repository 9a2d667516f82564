#pragma once

#include "client/common.h"
#include "client/services/events/event_controller.h"
#include "core/board/config/consumable_balance.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/interface/image.h"
#include "engine/motion/clip_player.h"
#include "engine/text/text.h"

#include <cstdint>
#include <vector>

namespace Highfold {

// One reward: its icon in a glow of its own colours, its amount, a tag for a bonus, and a trail while it flies.
class RewardItemView : public Engine::Component {
public:
    enum class RewardType : int { Consumable = 0, CollectionItem = 1, Avatar = 2 };

    // The clips for the stages of a flight.
    struct Animations {
        Ref<Engine::Clip> appear, flyToPopup, flyToHud;
    };

    // False when the consumable has no icon: then the template's stays. In the main container it is shown large, and
    // stars go without a number.
    bool Init(const ConsumableBalance& consumable, bool isMainContainer);
    void Init(Ref<Engine::Sprite> sprite, std::int64_t amount);
    // What lies above the base score stands on the tag of the level's difficulty.
    void Init(Ref<Engine::Sprite> sprite, std::int64_t amount, int baseScore, int levelTag);

    // For a flight, above the popups.
    const ConsumableBalance& Consumable() const { return m_consumable; }
    void SetConsumable(const ConsumableBalance& consumable, bool showAmount);
    void SetConsumable(Ref<Engine::Sprite> sprite);
    Running Appear();
    void SetTrailVisible(bool visible) { m_trail->setActive(visible); }

    void EnableGlow() { m_glow->object()->setActive(true); }
    void DisableGlow() { m_glow->object()->setActive(false); }
    void EnableProceduralGlow() { m_proceduralGlow->object()->setActive(true); }
    void DisableProceduralGlow() { m_proceduralGlow->object()->setActive(false); }
    void SetProceduralGlow(Ref<Engine::Sprite> sprite);

    void destroyed() override { Engine::destroy(m_GlowRenderTexture); }

private:
    void ShowAmount(bool show);
    Task CoAppear();

    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;
    Ref<Engine::Image> m_icon;
    Ref<Engine::SdfText> m_amount; // its parent is shown and hidden
    Ref<Engine::SceneObject> m_trail;
    Ref<Engine::Image> m_glow;
    Ref<Engine::RawImage> m_proceduralGlow;
    Ref<Events::EventController> m_eventController;
    Ref<Engine::SceneObject> m_tag;
    std::vector<Ref<Engine::Sprite>> m_sprites; // of the tag, by the level's
    Ref<Engine::RenderTexture> m_GlowRenderTexture;
    ConsumableBalance m_consumable;

    BOOST_DESCRIBE_CLASS(RewardItemView, (Engine::Component), (), (),
                         (m_animator, m_animations, m_icon, m_amount, m_trail, m_glow, m_proceduralGlow,
                          m_eventController, m_tag, m_sprites))
};
BOOST_DESCRIBE_STRUCT(RewardItemView::Animations, (), (appear, flyToPopup, flyToHud))

} // namespace Highfold
