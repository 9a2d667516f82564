/*
 * Lays out a slot for each person of the story and fills the first ones with those the player has
 * collected. Init makes the slots, blanks them together with the details, and only then sets icons
 * and listeners; a later Reset would wipe these again. The first person collected is shown at
 * once, and if there is none the details stay hidden.
 */
#include "client/story/journal/people_view.h"

#include "client/story/content/story_manager.h"
#include "client/story/journal/journal_page.h"
#include "engine/interface/button.h"

#include <algorithm>

namespace Highfold {

static PeopleView::People OnlyPeople(PeopleView::People items) {
    std::erase_if(items,
                  [](const auto& item) { return !item || item->Type() != JournalItemData::ItemType::Character; });
    return items;
}

PeopleView::People PeopleView::AllPeople() { return OnlyPeople(PlayersStory().AllItems()); }
PeopleView::People PeopleView::CollectedPeople() { return OnlyPeople(PlayersStory().CollectedItems()); }

void PeopleView::Init() {
    const People collected = CollectedPeople();
    const std::size_t total = AllPeople().size();
    MakeSlots(total);
    Reset();
    SetTagArguments(*this, "title", {{"collected", int(collected.size())}, {"total", int(total)}});

    // With 3 of 10 people collected, slots 0 to 2 are filled; the smaller bound keeps the index
    // within the slots.
    for (std::size_t i = 0; i < std::min(collected.size(), total); ++i) {
        m_peopleIcons[i]->setSprite(collected[i]->Icon());
        // The listener holds its own reference to the person, because the list is gone by the time
        // of a tap.
        m_peopleIcons[i]->get<Engine::Button>()->click.add([this, person = collected[i]] { ShowCharacter(person); });
    }
    if (!collected.empty()) ShowCharacter(collected.front());
}

void PeopleView::MakeSlots(std::size_t count) {
    for (int i = 0; i < m_peopleGrid->childCount(); ++i) Engine::destroy(m_peopleGrid->child(i)->object());
    m_peopleIcons.clear();
    while (m_peopleIcons.size() < count) {
        const auto slot = Engine::instantiate(m_emptyItem, m_peopleGrid);
        // The blueprint may lack a button, but Init and ResetIcons both rely on finding one in
        // each slot.
        if (!slot->get<Engine::Button>()) slot->object()->add<Engine::Button>();
        slot->object()->setActive(true);
        m_peopleIcons.push_back(slot);
    }
}

void PeopleView::ShowCharacter(Ref<JournalItemData> item) {
    SetTagContent("nameVisible", true);
    SetTagContent("name", item->NameLocKey());
    SetTagContent("descriptionVisible", true);
    SetTagContent("description", item->DescriptionLocKey());
    // Reset switched this object off, so setting the picture alone would not show it.
    FindTag("photo")->object()->setActive(true);
    SetTagContent("photo", item->JournalImage());
}

void PeopleView::Reset() {
    SetTagContent("nameVisible", false);
    SetTagContent("descriptionVisible", false);
    SetTagContent("photo", nullptr);
    FindTag("photo")->object()->setActive(false);
    ResetIcons();
}

void PeopleView::ResetIcons() {
    for (const auto& slot : m_peopleIcons) {
        slot->setSprite(m_emptySlot);
        // Without this an emptied slot would still open the person it held before.
        slot->get<Engine::Button>()->click.removeAll();
    }
}

void PeopleView::disable() {
    if (!object()->isActiveSelf()) Reset(); // else it goes with the journal, and its parts may be gone
}

} // namespace Highfold
