#include "client/story/journal/chapter_progress_view.h"

#include "client/data/player.h"
#include "client/story/content/story_manager.h"

#include <algorithm>

namespace Highfold {

void ChapterProgressView::Init(Ref<CutsceneChapterData> chapter) {
    int points = 0;
    for (const auto& action : chapter->Actions()) {
        if (Dunmere::Player::Instance()->StoryManager().IsActionCompleted(action)) points += action->ProgressPoints();
    }
    const int percent = 100 * points / std::max(1, chapter->TotalProgressPoints());
    m_progressBar->setAnchorMax({float(percent) / 100, 1});
    m_percentageNumber->setText(std::to_string(percent) + "%");
}

} // namespace Highfold
