#pragma once

#include "client/common.h"
#include "client/story/content/cutscene_chapter_data.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

namespace Highfold {

// How far the player has come in a chapter.
// TODO(first version): a plain bar with its percentage. No leads, no rewards, and nothing moves.
class ChapterProgressView : public Engine::Component {
public:
    void Init(Ref<CutsceneChapterData> chapter);
    void SetHaloTutorial() { m_halo->setActive(true); }
    void ShowTooltip(bool value) { m_tooltip->setActive(value); }

private:
    Ref<Engine::SdfText> m_percentageNumber;
    Ref<Engine::UiRect> m_progressBar;
    Ref<Engine::SceneObject> m_tooltip, m_halo;

    BOOST_DESCRIBE_CLASS(ChapterProgressView, (Engine::Component), (), (),
                         (m_percentageNumber, m_progressBar, m_tooltip, m_halo))
};

} // namespace Highfold
