/*
 * Tells quests whether a tutorial goes with their intro or outro, and starts no task for it. The
 * view makes itself the shared instance when it awakes.
 */
#include "client/story/cutscene/cutscene_handler.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/meta/config/story_content.h"

namespace Dunmere {

void CutsceneHandler::OnAwake() {
    *s_instance = this;
    UIView::OnAwake();
}

bool CutsceneHandler::IsBlurringReady() const {
    // Without a blurring texture there is nothing to wait for, so the view counts as ready.
    return !m_objectLinks.textureBlurring || m_objectLinks.textureBlurring->IsReady();
}

Running CutsceneHandler::PlayQuestCutscene(CutsceneType type, const Quest& quest, bool, bool, bool& hasFTUE,
                                           Ref<Engine::Object>) {
    // Each lookup counts for its own type alone: a quest with only an outro tutorial gives false
    // for QuestIntro.
    hasFTUE = (type == CutsceneType::QuestIntro && FTUE::HasQuestIntro(quest.id)) ||
              (type == CutsceneType::QuestOutro && FTUE::HasQuestOutro(quest.id));
    return nullptr;
}

} // namespace Dunmere
