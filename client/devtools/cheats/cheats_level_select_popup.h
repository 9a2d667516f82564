#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/interface/ui_rect.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

namespace Dunmere {

// Lists all levels, in a table for each chapter and each marketing pack, of which one is open. A tap plays the level,
// free and without effect on the player; with "playLevel" false it only hands its id to "OnLevelClicked".
class CheatsLevelSelectPopup : public Kesmar::UI::Popup {
public:
    static constexpr int MARKETING_PACK_TABLE_ID_OFFSET = 100;               // a chapter's table has the chapter's id
    static constexpr const char* LEVEL_PACKS_PATH = "/resources/LevelPacks"; // below the built content

    static void StartLevel(int levelId);

    void OnAwake() override;

private:
    using View = Ref<Kesmar::UI::UIView>;

    void LoadSagaChapters();
    void LoadMarketingPacks();
    void CreateChapter(int chapterId);
    void CreateMarketingPack(const std::string& fileName);
    static std::pair<int, int> CalculateChapterStartAndEnd(int chapterId); // level numbers
    View CreateTableView(int tableId);
    void ChapterSelected(int id);
    void CreateLevelButtons(int tableId);
    void CreateLevelButton(Ref<Engine::UiRect> parent, int index, int levelId);
    void ClearLevelButtons();
    void RefreshTableView(Ref<Engine::UiRect> openTable);
    void PlayLevel(int levelId);

    Ref<Engine::UiRect> tableParent;
    View tablePrototype, levelButtonPrototype;

    std::vector<View> m_levelButtonPool, m_activeLevelButtons;
    std::map<int, Ref<Engine::UiRect>> m_chapterButtonParents;
    int m_selectedChapterId = 0;

    BOOST_DESCRIBE_CLASS(CheatsLevelSelectPopup, (Kesmar::UI::Popup), (), (),
                         (tableParent, tablePrototype, levelButtonPrototype))
};

} // namespace Dunmere
