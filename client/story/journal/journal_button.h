#pragma once

#include "client/common.h"
#include "client/framework/widgets/ui_bar.h"

#include <functional>

namespace Dunmere {
class WorldScene;

// Which steps of the two tables of rewards an action has earned; -1 for none.
using CutsceneWatchedInfo = std::function<void(int collectibleIndex, int entryIndex)>;
} // namespace Dunmere

namespace Highfold {

class ChapterProgressView;
class CutsceneActionData;

// Opens the journal. After an action it shows above itself how the chapter has come on.
// TODO(first version): the panel only stands there for a moment. No lead flies, and there is never a reward.
class JournalButton : public UIBar {
public:
    void wake() override;

    Ref<Engine::Button> Button() const { return m_button; }
    Ref<Engine::Transform> ChapterProgressionRoot() const { return m_chapterProgressionRoot; }
    Ref<ChapterProgressView> ProgressView() const { return m_progressView; } // of the running or the last sequence

    // `onComplete` is not called for an action without progress points.
    Engine::Routine ShowProgressionFlow(Ref<CutsceneActionData> completedActionData,
                                        Ref<Dunmere::WorldScene> worldScene, Dunmere::CutsceneWatchedInfo onComplete);
    void SetNoClosing() { m_noClosing = true; } // the next sequence leaves its panel until `SetEndOfProgress`
    void SetEndOfProgress();

private:
    void ClosePanel(Ref<Dunmere::WorldScene> worldScene);

    Ref<ChapterProgressView> m_chapterProgressViewBlueprint;
    Ref<Engine::Transform> m_chapterProgressionRoot;
    Ref<ChapterProgressView> m_progressView;
    bool m_noClosing = false;

    BOOST_DESCRIBE_CLASS(JournalButton, (UIBar), (), (), (m_chapterProgressViewBlueprint, m_chapterProgressionRoot))
};

} // namespace Highfold
