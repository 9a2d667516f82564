#include "client/story/content/cutscene_action_data.h"

#include "client/story/content/cutscene_chapter_data.h"

#include <algorithm>

namespace Highfold {

bool CutsceneActionData::IsEndOfChapter() const {
    return std::ranges::none_of(m_nextActions, [this](const auto& next) { return next && next->Chapter == Chapter; });
}

bool CutsceneActionData::IsParent(int actionId) const {
    return std::ranges::any_of(Parents, [actionId](const auto& parent) { return parent->Id() == actionId; });
}

void CutsceneActionData::AddParent(Ref<CutsceneActionData> action) {
    if (action && !IsParent(action->Id())) Parents.push_back(action);
}

} // namespace Highfold
