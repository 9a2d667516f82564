/*
 * Builds a list of level tables, opens one at a time and starts the level that is tapped. On
 * waking, a table is made for each configured chapter and each readable marketing pack, while
 * level buttons are only made for the open table. Those buttons go back to a pool when the table
 * closes. The table id decides between chapter and pack, and from it the level ids are worked out.
 * A tap then waits for the login before the scene changes.
 */
#include "client/devtools/cheats/cheats_level_select_popup.h"

#include "client/data/cache/file_cache.h"
#include "client/data/configuration/level_pack_loader.h"
#include "client/data/player.h"
#include "client/devtools/cheats/cheat.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/widgets/scroll_view_culling.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "engine/content/files.h"
#include "engine/interface/layout.h"

#include <algorithm>
#include <filesystem>

namespace Dunmere {

using Core::GameShared::LevelPackOrderId;
using Engine::UiRect;

static std::string LevelPackFile(const std::string& fileName) {
    return Engine::Folders::content() + CheatsLevelSelectPopup::LEVEL_PACKS_PATH + "/" + fileName;
}

// A level without a cached name is shown by its number. An error only spoils this one label, so
// the rest of the table still gets its buttons.
static std::string ShownLevelName(int levelId) {
    try {
        return FileCache::GetLevelName(levelId).value_or(std::to_string(LevelId::GetLevelNumber(levelId)));
    } catch (const std::exception&) {
        return "[not found]";
    }
}

// Static, so it works without an open popup. `LeaveScene` closes all popups, this one included, so
// code that calls it from the popup must not count on the popup afterwards.
void CheatsLevelSelectPopup::StartLevel(int levelId) {
    if (!BuildInfo::HasCheats("To open any level")) return;
    const auto flow = std::make_shared<CheatLevelFlow>(levelId, std::nullopt);
    Cheat::LeaveScene();
    flow->StartNextLevel({}, Analytics::LevelEntryScreen::None, nullptr, nullptr, nullptr, false);
}

void CheatsLevelSelectPopup::OnAwake() {
    Popup::OnAwake();
    // The prototypes are only templates. They are hidden before the first copy is made, and each
    // copy is switched on by itself.
    tablePrototype->object()->setActive(false);
    levelButtonPrototype->object()->setActive(false);
    LoadSagaChapters();
    LoadMarketingPacks();
}

void CheatsLevelSelectPopup::LoadSagaChapters() {
    const auto player = Player::Instance();
    const ProgressionConfiguration& progression = player->MasterConfig()->progressionConfig;
    for (const int id : progression.chapterOrder) {
        // The order may name a chapter that the configuration lacks; such an id gets no table.
        if (progression.FindChapter(id)) CreateChapter(id);
    }
    // Opens the player's own chapter at once. Its table must exist by now, or `ChapterSelected`
    // would leave everything closed.
    if (player->HasMetaGame()) ChapterSelected(player->CurrentChapterId());
}

void CheatsLevelSelectPopup::CreateChapter(int chapterId) {
    const auto [first, last] = CalculateChapterStartAndEnd(chapterId);
    CreateTableView(chapterId)->SetTagContent("tableName", "Chapter " + std::to_string(chapterId) + " [" +
                                                               std::to_string(first) + "-" + std::to_string(last) +
                                                               "]");
}

// Adds up the lengths of the chapters before this one. After chapters of 20 and 30 levels, one
// with 25 levels runs from 51 to 75. An empty chapter ends one before its start, which later gives
// a count of 0.
std::pair<int, int> CheatsLevelSelectPopup::CalculateChapterStartAndEnd(int chapterId) {
    const ProgressionConfiguration& progression = Player::Instance()->MasterConfig()->progressionConfig;
    int first = 1;
    for (const int id : progression.chapterOrder) {
        if (id == chapterId) break;
        if (const auto* chapter = progression.FindChapter(id)) first += chapter->CountEndProgress();
    }
    return {first, first + progression.GetChapterEndProgress(chapterId) - 1};
}

void CheatsLevelSelectPopup::LoadMarketingPacks() {
    const std::string& prefix = LevelPackOrderId::Names().at(LevelPackOrderId::Marketing);
    for (const std::string& name : Engine::Files::list(Engine::Folders::content() + LEVEL_PACKS_PATH)) {
        if (name.starts_with(prefix) && name.ends_with(".zip")) CreateMarketingPack(name);
    }
}

void CheatsLevelSelectPopup::CreateMarketingPack(const std::string& fileName) {
    const auto pack = Highfold::LevelPackLoader::loadLevelPack(LevelPackFile(fileName));
    // A pack that can't be loaded is left out, and the others still appear.
    if (!pack) return;
    // Pack 3 gets table id 103. Chapter ids must therefore stay at or below 100, or
    // `CreateLevelButtons` would take a chapter for a pack.
    CreateTableView(pack->packNumber + MARKETING_PACK_TABLE_ID_OFFSET)
        ->SetTagContent("tableName", std::filesystem::path(fileName).stem().string());
}

CheatsLevelSelectPopup::View CheatsLevelSelectPopup::CreateTableView(int tableId) {
    const View table = Engine::instantiate(tablePrototype, tableParent);
    table->object()->setActive(true);
    const auto buttons = table->object()->getAllInChildren<Engine::Button>();
    // Only the first button, which opens and closes the table, is kept in the copy. `at(0)` throws
    // if the prototype has no button at all.
    for (size_t i = 1; i < buttons.size(); ++i) Engine::destroy(buttons[i]->object());
    buttons.at(0)->click.add([this, tableId] { ChapterSelected(tableId); });
    m_chapterButtonParents[tableId] = table->get<UiRect>();
    return table;
}

void CheatsLevelSelectPopup::ChapterSelected(int id) {
    // A tap on the open table closes it, since its id then turns into 0. An id without a table
    // does the same, which keeps the lookups with `at` below from throwing.
    m_selectedChapterId = id != m_selectedChapterId && m_chapterButtonParents.contains(id) ? id : 0;
    // The old buttons go back to the pool before new ones are needed, so the next table can reuse
    // them.
    ClearLevelButtons();
    if (m_selectedChapterId == 0) return RefreshTableView(nullptr);
    CreateLevelButtons(id);
    RefreshTableView(m_chapterButtonParents.at(id));
}

void CheatsLevelSelectPopup::CreateLevelButtons(int tableId) {
    int family = LevelPackOrderId::Saga, firstIndex = 0, count = 0;
    // Undoes the offset: table 103 is pack 3 and starts at index 2 * `LEVELS_PER_PACK`. Ids up to
    // 100 give no positive number and are chapters.
    if (const int number = tableId - MARKETING_PACK_TABLE_ID_OFFSET; number > 0) {
        family = LevelPackOrderId::Marketing;
        const std::string name = LevelId::GetLevelPackAssetName(LevelId::GetNameForLevelPack(family, number));
        const auto pack = Highfold::LevelPackLoader::loadLevelPack(LevelPackFile(name));
        firstIndex = (number - 1) * LevelId::LEVELS_PER_PACK;
        // The file is read again here, and may fail this time; the table then opens empty.
        count = pack ? pack->levels.Count() : 0;
    } else {
        const auto [first, last] = CalculateChapterStartAndEnd(tableId);
        // Indexes begin at 0, level numbers at 1. Levels 51 to 75 become first index 50 and count
        // 25, so the loop runs from 50 to 74.
        firstIndex = first - 1;
        count = last - firstIndex;
    }
    for (int index = firstIndex; index < firstIndex + count; ++index) {
        CreateLevelButton(m_chapterButtonParents.at(tableId), index, LevelId::Make(family, index));
    }
}

void CheatsLevelSelectPopup::CreateLevelButton(Ref<UiRect> parent, int index, int levelId) {
    // The pool only grows when it is empty, so there are never more buttons than the largest
    // opened table needed.
    if (m_levelButtonPool.empty()) m_levelButtonPool.push_back(Engine::instantiate(levelButtonPrototype, parent));
    const View view = m_levelButtonPool.back();
    m_levelButtonPool.pop_back();
    view->object()->setActive(true);
    view->transform()->setParent(parent, Engine::Keep::Local);
    // A reused button may already sit somewhere among the children; moving it to the end keeps the
    // levels in the order of the calls.
    view->transform()->moveLast();
    view->SetTagContent("levelNumber", std::to_string(index + 1) + ".");
    view->SetTagContent("levelName", ShownLevelName(levelId));
    const auto button = view->get<Engine::Button>();
    // A reused button still has the handler of its former level, and one tap would start both.
    button->click.removeAll();
    button->click.add([this, levelId] { PlayLevel(levelId); });
    m_activeLevelButtons.push_back(view);
}

void CheatsLevelSelectPopup::ClearLevelButtons() {
    for (const View& view : std::exchange(m_activeLevelButtons, {})) {
        view->object()->setActive(false);
        m_levelButtonPool.push_back(view);
    }
}

// The open table comes to the top, as far as the list scrolls.
void CheatsLevelSelectPopup::RefreshTableView(Ref<UiRect> openTable) {
    // The layout must be up to date first, because the table's position is read below. A table
    // whose upper edge is at -340 moves the list to 340; with no open table the list goes back to
    // 0.
    Engine::Layout::rebuildNow(*tableParent);
    if (const auto culling = getInChildren<Kesmar::ScrollViewCulling>()) culling->Refresh();
    const float top = openTable ? openTable->offsetMax().y : 0;
    tableParent->setAnchoredPosition({tableParent->anchoredPosition().x, -top});
}

void CheatsLevelSelectPopup::PlayLevel(int levelId) {
    // Here the popup serves as a mere picker: the caller gets the id, and no level starts.
    if (!GetContentValue("playLevel", true)) {
        RunCallback("OnLevelClicked", levelId);
        return Close();
    }
    SetButtonComponentsEnabled(false); // one level, however many fingers
    const auto spinner = SceneLoadSpinnerPopup::ShowBefore("");
    // The login may take a while, so the popup and the spinner may be gone when this runs. Both
    // are checked through their references, the popup only after `StartLevel`, which closes popups
    // itself.
    const auto play = [self = Ref(this), spinner, levelId] {
        if (spinner) Engine::destroyNow(spinner->object()); // the change of scene brings its own
        StartLevel(levelId);
        if (self) self->Close();
    };
    Player::Instance()->WaitLogin(play, true);
}

} // namespace Dunmere
