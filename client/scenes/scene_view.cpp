/*
 * Copies the scene data at awake, before the manager clears it, and reports readiness back.
 */
#include "client/scenes/scene_view.h"

#include "client/scenes/scene_manager.h"

namespace Dunmere {

void SceneView::OnAwake() { m_data = SceneManager::Instance()->SceneData(); }

void SceneView::SceneLoaded() { SceneManager::Instance()->SceneLoaded(); }

} // namespace Dunmere
