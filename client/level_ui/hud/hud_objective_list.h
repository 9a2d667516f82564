#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/level_ui/hud/hud_objective_item.h"
#include "client/level_ui/hud/objective_item_blueprints.h"
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"
#include "engine/interface/ui_rect.h"
#include "engine/loop/per_run.h"

namespace Dunmere {

class GameStateManager;

// The counters of a level, one for each objective. In the HUD it follows the play, and when the level is won a counter
// of coins takes their place. The popup before a level has a list too, which it fills itself.
class HudObjectiveList : public Kesmar::Behaviour {
public:
    struct ObjectLinks {
        Ref<ObjectiveItemBlueprints> objectiveBlueprints;
        Ref<Engine::UiRect> itemsParent;
        Ref<Engine::UiRect> highlightRect;
        Ref<HudObjectiveItem> coinCounterBlueprint;
        Ref<Engine::SceneObject> coinBlueprint, coinHitFxBlueprint;
    };

    static Ref<HudObjectiveList> Instance() { return *s_instance; } // the one that woke last

    void OnAwake() override { *s_instance = this; }
    void OnStart() override;
    void OnDestroy() override;

    // Makes the counters if there are none, or anew with `reset`, and gives each its status.
    void SetObjectives(const GenericList<ObjectiveStatus>& status, bool reset);
    void UpdateContent(); // with what the level's engine says

    Ref<HudObjectiveItem> GetObjectiveItem(ObjectiveType type) const; // none without such a counter
    Ref<HudObjectiveItem> GetObjectiveItem(int index) const;
    Ref<Engine::UiRect> HighlightRect() const { return m_objectLinks.highlightRect; } // for tutorials

    // One coin flies from a place in the world into the counter of coins, which the first one calls up.
    Running GiveLevelCompleteCoins(int amount, Vector3 startPosition, float scale);

private:
    void Clear();
    void CreateItems(const GenericList<ObjectiveStatus>& status);
    void GamelogicInitialized(Ref<GameStateManager> manager);
    void ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t total);
    void ScoreUpdated(std::int64_t totalScore);
    Task CoShowCoinCounter();
    Task CoGiveCoins(int amount, Vector3 startPosition, float scale);
    void PlayCoinHitFx();

    ObjectLinks m_objectLinks;
    float m_coinHitCooldown = 0; // seconds between two effects, however many coins arrive

    Core::GameShared::EnumDictionary<ObjectiveType, Ref<HudObjectiveItem>> m_items;
    bool m_isInit = false;
    bool m_hasStartedLevelComplete = false;
    Ref<HudObjectiveItem> m_coinElement;
    float m_lastCoinHitTime = 0;

    static inline Engine::PerRun<Ref<HudObjectiveList>> s_instance;

    BOOST_DESCRIBE_CLASS(HudObjectiveList, (Kesmar::Behaviour), (), (), (m_objectLinks, m_coinHitCooldown))
};
BOOST_DESCRIBE_STRUCT(HudObjectiveList::ObjectLinks, (),
                      (objectiveBlueprints, itemsParent, highlightRect, coinCounterBlueprint, coinBlueprint,
                       coinHitFxBlueprint))

} // namespace Dunmere
