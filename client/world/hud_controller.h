#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Highfold {
class ActionHotspotHUD;
}

namespace Dunmere {

// What the level flows need of the world's HUD.
class IHUDController {
public:
    virtual ~IHUDController() = default;
    virtual void SetHUDVisible(bool visible) = 0;
    virtual void UpdateHUDButtons() = 0;
    virtual void FadeOutHUD() = 0;
    virtual void FadeInHUD() = 0;
    virtual void SetHUDAlpha(float alpha) = 0;
    virtual void RestoreHUD() = 0;
};

// Shows and hides the interface of the world, at once. It cannot fade or restore: these three throw.
class HUDController : public Kesmar::Behaviour, public IHUDController {
public:
    void SetHUDVisible(bool visible) override;
    void UpdateHUDButtons() override {}
    void FadeOutHUD() override;
    void FadeInHUD() override;
    void SetHUDAlpha(float alpha) override;
    void RestoreHUD() override;

    Ref<Highfold::ActionHotspotHUD> HotspotHud() const { return m_actionHotspotHud; }

private:
    std::vector<Ref<Engine::SceneObject>> m_items;
    Ref<Highfold::ActionHotspotHUD> m_actionHotspotHud;
    Ref<Engine::SceneObject> m_eocPlayButton; // shows only after the end of the content

    BOOST_DESCRIBE_CLASS(HUDController, (Kesmar::Behaviour), (), (), (m_items, m_actionHotspotHud, m_eocPlayButton))
};

} // namespace Dunmere
