/*
 * Collects the quest types, from data and popups to hotspots and views, in one constant table of
 * entries made by Engine::type.
 */
#include "client/type_table.h"

#include "client/world/quests/hint_arrow.h"
#include "client/world/quests/quest_data.h"
#include "client/world/quests/quest_hotspot.h"
#include "client/world/quests/quest_hotspot_grind_counter.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/quests/quest_popups.h"
#include "client/world/quests/quest_target_view.h"
#include "client/world/quests/quest_view.h"

// Sorted by namespace and then by name. Each entry names the class itself, so a new one also needs
// its header among the includes above.
const Engine::Types worldQuestsTypes = {
    Engine::type<Dunmere::Data::QuestData>(),
    Engine::type<Dunmere::HintArrow>(),
    Engine::type<Dunmere::HintArrowTarget>(),
    Engine::type<Dunmere::NewQuestIndication>(),
    Engine::type<Dunmere::ProgressionRewardBoxPopup>(),
    Engine::type<Dunmere::QuestCompletedPopup>(),
    Engine::type<Dunmere::QuestHotspot>(),
    Engine::type<Dunmere::QuestHotspotGrindCounter>(),
    Engine::type<Dunmere::QuestHotspotSprites>(),
    Engine::type<Dunmere::QuestView>(),
    Engine::type<Highfold::QuestListView>(),
    Engine::type<Highfold::QuestTargetUniversalView>(),
};
