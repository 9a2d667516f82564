/*
 * Answers where an action stands in the story's graph, and copies that graph from one action
 * onward.
 */
#include "client/story/content/cutscene_action_data.h"

#include "client/story/content/cutscene_chapter_data.h"
#include "engine/content/asset_copies.h"

#include <algorithm>

namespace Highfold {

bool CutsceneActionData::IsEndOfChapter() const {
    // Also true when nothing follows; a single successor in the same chapter makes it false.
    return std::ranges::none_of(m_nextActions, [this](const auto& next) { return next && next->Chapter == Chapter; });
}

bool CutsceneActionData::IsParent(int actionId) const {
    return std::ranges::any_of(Parents, [actionId](const auto& parent) { return parent && parent->Id() == actionId; });
}

void CutsceneActionData::AddParent(Ref<CutsceneActionData> action) {
    if (action && !IsParent(action->Id())) Parents.push_back(action);
}

Ref<CutsceneActionData> CutsceneActionData::Clone(std::map<int, Ref<CutsceneActionData>>& copies) const {
    if (const auto known = copies.find(Id()); known != copies.end()) return known->second;
    // Recorded before its successors are followed: if 1 leads to 2 and 3, and both lead to 4, the
    // second visit finds the first copy of 4. A loop ends in the same way.
    const auto copy = copies[Id()] = Engine::copyAsset(*this);
    if (m_lead) copy->m_lead = m_lead->Clone();
    for (auto& next : copy->m_nextActions) {
        if (next) next = next->Clone(copies);
    }
    return copy;
}

} // namespace Highfold
