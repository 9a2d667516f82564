#include "client/story/journal/journal_button.h"

#include "client/framework/signals/game_events.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/world/world_scene.h"

#include <memory>

namespace Highfold {

void JournalButton::wake() {
    InitBar([] { Dunmere::WorldScene::Instance()->OpenJournal(); });
}

Engine::Routine JournalButton::ShowProgressionFlow(Ref<CutsceneActionData> completedActionData,
                                                   Ref<Dunmere::WorldScene> worldScene,
                                                   Dunmere::CutsceneWatchedInfo onComplete) {
    if (!completedActionData->Chapter || completedActionData->ProgressPoints() == 0) {
        worldScene->ReopenMetaHud();
        co_return;
    }
    m_button->setInteractable(false);
    const auto isShown = std::make_shared<bool>(false);
    ShowBar(true, [isShown] { *isShown = true; });
    while (!*isShown) co_yield Engine::NextFrame();

    m_progressView = Engine::instantiate(m_chapterProgressViewBlueprint, m_chapterProgressionRoot);
    m_progressView->Init(completedActionData->Chapter);
    co_yield Engine::Seconds(1.25f);

    if (!m_noClosing) ClosePanel(worldScene);
    Signals::Fire<Dunmere::GameEvents::EndOfProgressSequence>();
    if (onComplete) onComplete(-1, -1);
}

void JournalButton::SetEndOfProgress() {
    ClosePanel(Dunmere::WorldScene::Instance());
    m_noClosing = false;
    Signals::Fire<Dunmere::GameEvents::EndOfProgressSequence>();
}

void JournalButton::ClosePanel(Ref<Dunmere::WorldScene> worldScene) {
    if (m_progressView) Engine::destroy(m_progressView->object());
    worldScene->ReopenMetaHud();
    m_button->setInteractable(true);
}

} // namespace Highfold
