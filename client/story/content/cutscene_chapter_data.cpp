/*
 * Builds the names under which a chapter's content is delivered, and answers questions about a
 * chapter by walking its graph of actions. Actions() does the walk, and the look-ups for closing
 * actions and the sum of points scan the list it returns. That list is not kept, so each of these
 * calls walks the graph again. A chapter without a first action gives an empty list, no last
 * action and zero points.
 */
#include "client/story/content/cutscene_chapter_data.h"

#include "engine/content/asset_copies.h"

#include <set>

namespace Highfold {

std::string CutsceneChapterData::GetChapterId(int episodeNumber, int chapterNumber) {
    // Only the pair 0 and 0 is the intro. Episode 2 with chapter 3 gives "episode2_chapter3",
    // which the two keys below extend.
    if (episodeNumber == 0 && chapterNumber == 0) return "intro";
    return "episode" + std::to_string(episodeNumber) + "_chapter" + std::to_string(chapterNumber);
}

std::string CutsceneChapterData::GetDialogueConfigKey(int episodeNumber, int chapterNumber) {
    return "dialogues_" + GetChapterId(episodeNumber, chapterNumber);
}

std::string CutsceneChapterData::GetLocalizationKey(int episodeNumber, int chapterNumber, const std::string& localeId) {
    return "localization_" + GetChapterId(episodeNumber, chapterNumber) + "_" + localeId;
}

static void CollectActions(Ref<CutsceneActionData> action, std::set<int>& visited, CutsceneActionData::Actions& list) {
    // The set holds ids: it ends cycles, and an action that two branches lead to is listed once,
    // where the walk first meets it.
    if (!action || !visited.insert(action->Id()).second) return;
    list.push_back(action);
    for (const auto& next : action->NextActions()) CollectActions(next, visited, list);
}

CutsceneActionData::Actions CutsceneChapterData::Actions() const {
    std::set<int> visited;
    CutsceneActionData::Actions actions;
    CollectActions(m_firstAction, visited, actions);
    return actions;
}

Ref<CutsceneActionData> CutsceneChapterData::LastAction() const {
    for (const auto& action : Actions()) {
        // The first end action in story order wins, even if other branches have ends of their own.
        if (action->IsEnd()) return action;
    }
    return nullptr;
}

Ref<CutsceneActionData> CutsceneChapterData::LastActionWithProgress() const {
    const auto actions = Actions();
    // Both loops overwrite their result, so the last match in story order wins. Without a Go
    // action `go` stays null, and the second loop then picks the last action whose NextAction() is
    // null.
    Ref<CutsceneActionData> go, last;
    for (const auto& action : actions) {
        if (action->ActionType() == CutsceneActionType::Go) go = action;
    }
    for (const auto& action : actions) {
        if (action->NextAction() == go) last = action;
    }
    return last;
}

int CutsceneChapterData::TotalProgressPoints() const {
    int points = 0;
    for (const auto& action : Actions()) points += action->ProgressPoints();
    return points;
}

Ref<CutsceneChapterData> CutsceneChapterData::Clone() const {
    const auto copy = Engine::copyAsset(*this);
    std::map<int, Ref<CutsceneActionData>> copies;
    if (m_firstAction) copy->m_firstAction = m_firstAction->Clone(copies);
    if (m_notebookEntry) copy->m_notebookEntry = m_notebookEntry->Clone();
    return copy;
}

} // namespace Highfold
