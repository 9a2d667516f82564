/*
 * Takes its data from the scene manager on waking, and reports back once loaded.
 */
#include "client/level/scene_view.h"

#include "client/online/startup/scene_manager.h"

namespace Dunmere {

void SceneView::OnAwake() { m_data = SceneManager::Instance()->SceneData(); }

void SceneView::SceneLoaded() { SceneManager::Instance()->SceneLoaded(); }

} // namespace Dunmere
