#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/tasks/coroutine.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/goals/end_condition.h"
#include "engine/interface/image.h"
#include "engine/loop/per_run.h"
#include "engine/motion/tween.h"
#include "engine/text/text.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Dunmere {

// The icons of the objectives.
class ObjectiveSprites : public Engine::DataAsset {
public:
    struct Item {
        ObjectiveType type{};
        Ref<Engine::Sprite> sprite;
    };

    Ref<Engine::Sprite> GetSprite(ObjectiveType type) const;

private:
    std::vector<Item> m_sprites;

    BOOST_DESCRIBE_CLASS(ObjectiveSprites, (Engine::DataAsset), (), (), (m_sprites))
};
BOOST_DESCRIBE_STRUCT(ObjectiveSprites::Item, (), (type, sprite))

// How many pieces of an objective are still wanted. It has no effects yet.
class HudObjectiveItem : public Kesmar::Behaviour {
public:
    enum class ModeType : int { Target = 0, Status = 1, Counter = 2 }; // a counter goes up without end

    const ObjectiveStatus& Status() const { return m_status; }
    void SetMode(ModeType mode) { m_mode = mode; }
    void InitStartAmount(int value) { m_startValue = value; } // what a counter begins with
    void SetStatus(const ObjectiveStatus& status);
    void SetIcon(Ref<Engine::Sprite> sprite);
    void AddProgress(std::int64_t amount, bool bounceLabelOnly);
    std::int64_t ProgressLeft() const { return std::max<std::int64_t>(0, m_status.target - m_status.current); }
    bool IsCompleted() const { return m_mode != ModeType::Counter && ProgressLeft() == 0; }
    Ref<Engine::Transform> TweenTarget() const { return m_icon->transform(); } // where pieces fly to

private:
    void Update(const ObjectiveStatus& status, bool bounceLabelOnly);
    void Bounce(Ref<Engine::Transform> part);

    Ref<Engine::Image> m_icon;
    Ref<Engine::SdfText> m_label;
    Ref<Engine::SceneObject> m_completed; // takes the place of the label
    float m_bounceScale = 1.3f;
    float m_bounceDuration = 0.1f; // there, and as long back

    ModeType m_mode = ModeType::Status;
    ObjectiveStatus m_status;
    int m_startValue = 0;
    bool m_isInitialized = false;
    Tween m_bouncing;

    BOOST_DESCRIBE_CLASS(HudObjectiveItem, (Kesmar::Behaviour), (), (),
                         (m_icon, m_label, m_completed, m_bounceScale, m_bounceDuration))
};

// The objectives of the level, and when it is won its coins.
class HudObjectiveList : public Kesmar::Behaviour {
public:
    static Ref<HudObjectiveList> Instance() { return *s_instance; }

    void OnAwake() override;
    void OnDestroy() override;

    void SetObjectives(const GenericList<ObjectiveStatus>& objectives, bool reset);
    Ref<HudObjectiveItem> GetObjectiveItem(ObjectiveType type) const;
    Running GiveLevelCompleteCoins(int amount, Vector3 startPosition, float scale);

private:
    Task CoShowCoinCounter();
    Task CoGiveCoins(int amount, Vector3 startPosition, float scale);
    void LevelLoaded();
    void ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t target);

    Ref<HudObjectiveItem> m_itemBlueprint;
    Ref<ObjectiveSprites> m_sprites;
    Ref<HudObjectiveItem> m_coinCounterBlueprint;
    Ref<Engine::SceneObject> m_coinBlueprint, m_coinHitFxBlueprint;
    std::vector<Ref<HudObjectiveItem>> m_items;
    Ref<HudObjectiveItem> m_coinElement;
    bool m_hasStartedLevelComplete = false;

    static inline Engine::PerRun<Ref<HudObjectiveList>> s_instance;

    BOOST_DESCRIBE_CLASS(HudObjectiveList, (Kesmar::Behaviour), (), (),
                         (m_itemBlueprint, m_sprites, m_coinCounterBlueprint, m_coinBlueprint, m_coinHitFxBlueprint))
};

} // namespace Dunmere
