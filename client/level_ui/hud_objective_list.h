/*
 * Declares the parts that show how much of each objective is left. The list makes an item for an
 * objective type from a blueprint and gives it a sprite from the asset, and the item derives its
 * label and completed mark from the last status it was given. The described members are the
 * configured ones, while the statuses, the items and the shared instance arise at run time.
 */
#pragma once

#include "client/framework/behaviour.h"
#include "core/board/generic_list.h"
#include "core/rules/end_condition.h"
#include "engine/interface/image.h"
#include "engine/loop/per_run.h"
#include "engine/motion/tween.h"
#include "engine/text/text.h"

#include <memory>
#include <vector>

namespace Kesmar {
// A forward declaration is enough to name the shared_ptr below; code that uses the coroutine needs
// the full type.
class Coroutine;
}

namespace Dunmere {

// The icons of the objectives.
class ObjectiveSprites : public Engine::DataAsset {
public:
    using ObjectiveType = Core::GameShared::ObjectiveType;
    struct Item {
        ObjectiveType type{};
        Engine::Ref<Engine::Sprite> sprite;
    };

    Engine::Ref<Engine::Sprite> GetSprite(ObjectiveType type) const;

private:
    std::vector<Item> m_sprites;

    BOOST_DESCRIBE_CLASS(ObjectiveSprites, (Engine::DataAsset), (), (), (m_sprites))
};
// Reflection sees just the fields named here, so a new field of Item has to be added to this list
// as well.
BOOST_DESCRIBE_STRUCT(ObjectiveSprites::Item, (), (type, sprite))

// How many pieces of an objective are still wanted. It has no effects yet.
class HudObjectiveItem : public Kesmar::Behaviour {
public:
    using ObjectiveStatus = Core::GameShared::ObjectiveStatus;

    const ObjectiveStatus& Status() const { return m_status; }
    void SetStatus(const ObjectiveStatus& status);
    void SetIcon(Engine::Ref<Engine::Sprite> sprite);
    // The sum is not capped at the target: 9 of 10 plus 3 is stored as 12, which counts as
    // completed.
    void AddProgress(std::int64_t amount, bool bounceLabelOnly);
    // A target of 0 is completed from the start.
    bool IsCompleted() const { return m_status.current >= m_status.target; }
    Engine::Ref<Engine::Transform> TweenTarget() const { return m_icon->transform(); } // where pieces fly to

private:
    void Update(const ObjectiveStatus& status, bool bounceLabelOnly);
    void Bounce(Engine::Ref<Engine::Transform> part);

    Engine::Ref<Engine::Image> m_icon;
    Engine::Ref<Engine::SdfText> m_label;
    Engine::Ref<Engine::SceneObject> m_completed; // takes the place of the label
    float m_bounceScale = 1.3f;
    float m_bounceDuration = 0.1f; // there, and as long back

    ObjectiveStatus m_status;
    // Stays false until the first status, so that filling in the opening numbers makes no sound or
    // bounce.
    bool m_isInitialized = false;
    Engine::Tween m_bouncing;

    BOOST_DESCRIBE_CLASS(HudObjectiveItem, (Kesmar::Behaviour), (), (),
                         (m_icon, m_label, m_completed, m_bounceScale, m_bounceDuration))
};

// The objectives of the level. The coins of a won level are not shown yet.
class HudObjectiveList : public Kesmar::Behaviour {
public:
    using ObjectiveStatus = Core::GameShared::ObjectiveStatus;
    using ObjectiveType = Core::GameShared::ObjectiveType;

    // Null again once the current list has been destroyed, so callers have to check it.
    static Engine::Ref<HudObjectiveList> Instance() { return *s_instance; }

    void OnAwake() override;
    void OnDestroy() override;

    // Without reset, items whose type is not in the new list stay as they were.
    void SetObjectives(const Core::GameShared::GenericList<ObjectiveStatus>& objectives, bool reset);
    Engine::Ref<HudObjectiveItem> GetObjectiveItem(ObjectiveType type) const;
    std::shared_ptr<Kesmar::Coroutine> GiveLevelCompleteCoins(int amount, Engine::Vector3 startPosition, float scale);

private:
    void LevelLoaded();
    void ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t target);

    // Copied under the transform of the list for each type that has no item yet.
    Engine::Ref<HudObjectiveItem> m_itemBlueprint;
    Engine::Ref<ObjectiveSprites> m_sprites;
    std::vector<Engine::Ref<HudObjectiveItem>> m_items;

    static inline Engine::PerRun<Engine::Ref<HudObjectiveList>> s_instance;

    BOOST_DESCRIBE_CLASS(HudObjectiveList, (Kesmar::Behaviour), (), (), (m_itemBlueprint, m_sprites))
};

} // namespace Dunmere
