#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Highfold {

// The buttons of the story's next actions.
// TODO(first version): there are none yet.
class ActionHotspotHUD : public Kesmar::Behaviour {
    BOOST_DESCRIBE_CLASS(ActionHotspotHUD, (Kesmar::Behaviour), (), (), ())
};

} // namespace Highfold

namespace Dunmere {

// What the level flows need of the world's HUD.
class IHUDController {
public:
    virtual ~IHUDController() = default;
    virtual void SetHUDVisible(bool visible) = 0;
};

// Shows and hides the interface of the world.
// TODO(first version): switches its items on and off, without animation.
class HUDController : public Kesmar::Behaviour, public IHUDController {
public:
    void SetHUDVisible(bool visible) override {
        for (const auto& item : m_items) item->setActive(visible);
    }
    Ref<Highfold::ActionHotspotHUD> HotspotHud() const { return m_actionHotspotHud; }

private:
    std::vector<Ref<Engine::SceneObject>> m_items;
    Ref<Highfold::ActionHotspotHUD> m_actionHotspotHud;

    BOOST_DESCRIBE_CLASS(HUDController, (Kesmar::Behaviour), (), (), (m_items, m_actionHotspotHud))
};

} // namespace Dunmere
