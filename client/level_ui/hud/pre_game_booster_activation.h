#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"
#include "core/board/runtime/point.h"
#include "engine/motion/clip_player.h"

#include <memory>
#include <vector>

namespace Dunmere {

class GridView;

// Shows a booster that the player has brought along, and then how it flies to the cells where it begins.
class PreGameBoosterActivation : public Kesmar::UI::UIView {
public:
    void Init(Ref<GridView> gridView, const std::string& id);
    void AddSpawnPoint(Point point) { m_spawnPoints.push_back(point); }
    Running Animate();

private:
    Task CoAnimate();
    Task CoFly(Point point);

    Ref<Engine::ClipPlayer> m_animator;
    Ref<Engine::SceneObject> m_trailFx;
    Ref<GridView> m_gridView;
    std::vector<Point> m_spawnPoints;

    BOOST_DESCRIBE_CLASS(PreGameBoosterActivation, (Kesmar::UI::UIView), (), (), (m_animator, m_trailFx))
};

} // namespace Dunmere
