#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/story/content/journal_item_data.h"
#include "engine/interface/image.h"

#include <vector>

namespace Highfold {

// The journal's page of people: a slot for each one of the story, filled in the order in which the player met them.
class PeopleView : public Kesmar::UI::UIView {
public:
    using People = std::vector<Ref<JournalItemData>>;

    static People AllPeople();
    static People CollectedPeople(); // without ids that the story no longer knows

    void Init();
    void ShowCharacter(Ref<JournalItemData> item);
    void Reset();
    void ResetIcons();

    void disable() override;

private:
    void MakeSlots(std::size_t count);

    Ref<Engine::Transform> m_peopleGrid;
    Ref<Engine::Sprite> m_emptySlot;
    Ref<Engine::Image> m_emptyItem;
    std::vector<Ref<Engine::Image>> m_peopleIcons;

    BOOST_DESCRIBE_CLASS(PeopleView, (Kesmar::UI::UIView), (), (), (m_peopleGrid, m_emptySlot, m_emptyItem))
};

} // namespace Highfold
