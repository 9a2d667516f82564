#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/localization/localized_text.h"
#include "core/rules/goals/end_condition.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/event.h"
#include "engine/text/text.h"

#include <algorithm>

namespace Dunmere {

// The counter of one objective: its icon and how many pieces are still wanted, or the score against its target. It
// stands in the HUD, on the banner and in popups, and it counts the coins of a won level.
//
// The counters of the HUD are destroyed when the level is won. Whoever flies to one tests it again on arrival.
class HudObjectiveItem : public Kesmar::Behaviour {
public:
    enum class ModeType : int {
        Target = 0,  // shows what is wanted and counts nothing
        Status = 1,  // counts down to the tick
        Counter = 2, // counts up without end
    };
    struct BounceConfig {
        float scale = 1;
        float duration = 0; // there, and as long back
    };
    struct ObjectLinks {
        Ref<Engine::Image> iconImage;
        Ref<Engine::Transform> objectiveStatusPanel; // holds the labels
        Ref<Engine::SdfText> statusAmountLabel;      // "1,234 / 5,000"
        Ref<Engine::SdfText> targetAmountLabel;      // what is left
        Ref<Engine::ClipPlayer> completedAnimation;  // takes the place of both
        // On the banner a score to reach is a line of text instead of icon and labels.
        Ref<Engine::SceneObject> objectiveGroup, winCoinsTextSceneObject;
        Ref<Kesmar::UI::LocalizedSdfText> winCoinsText;
    };

    Engine::Event<std::int64_t> OnValueChanged; // after `AddProgress`, with what has been collected

    void OnAwake() override;
    void OnStart() override;

    void InitStatus(const ObjectiveStatus& status);
    void InitStartAmount(int value) { m_startValue = value; } // is added to the number that shows
    void InitPopupItem();
    void SetIcon(Ref<Engine::Sprite> icon);

    void SetStatus(const ObjectiveStatus& status); // a lower one than it shows is late, and ignored
    void AddProgress(int amount, bool bounceLabelOnly);
    void Bounce(bool itemFlewToHUD);
    virtual void UpdateText();

    const ObjectiveStatus& Status() const { return m_status; }
    std::int64_t ProgressLeft() const { return std::max<std::int64_t>(0, m_status.target - m_status.current); }
    bool IsCompleted() const { return m_mode != ModeType::Counter && ProgressLeft() == 0; }
    ModeType Mode() const { return m_mode; }
    void SetMode(ModeType mode) { m_mode = mode; }
    bool IsPopupItem() const { return isPopupItem; }
    void SetIsPopupItem(bool value) { isPopupItem = value; }

    Ref<Engine::Sprite> Icon() const { return m_icon; }
    Ref<Engine::SceneObject> IconObject() const { return m_objectLinks.iconImage->object(); }
    Ref<Engine::Transform> TweenTarget() const { return m_tweenTarget; } // where pieces fly to
    Ref<Engine::Transform> ObjectiveStatusPanelTransform() const { return m_objectLinks.objectiveStatusPanel; }

private:
    bool IsScore() const { return m_status.type == ObjectiveType::Score; }
    void Widen();
    void PlayCompletedFx();
    void PlayIncrementFx();
    void BannerAppearing() { m_canvas->setOwnSorting(false); }
    void BannerDisappeared() { m_canvas->setOwnSorting(true); }

    ObjectLinks m_objectLinks;
    BounceConfig m_bounce;
    Ref<Engine::SceneObject> m_incrementFx, m_completedFx;
    Ref<Engine::Transform> m_tweenTarget;
    Ref<Engine::Canvas> m_canvas; // lifts it above the board; only counters of the HUD have one

    ModeType m_mode = ModeType::Status;
    ObjectiveStatus m_status;
    Ref<Engine::Sprite> m_icon;
    int m_startValue = 0;
    bool m_isCompleted = false;
    bool m_isInitialized = false; // until then it changes without bounce, sound and sparks
    bool isPopupItem = false;
    Tween m_bounceTween;

    BOOST_DESCRIBE_CLASS(HudObjectiveItem, (Kesmar::Behaviour), (), (),
                         (m_objectLinks, m_bounce, m_incrementFx, m_completedFx, m_tweenTarget, m_canvas, isPopupItem))
};
BOOST_DESCRIBE_STRUCT(HudObjectiveItem::BounceConfig, (), (scale, duration))
BOOST_DESCRIBE_STRUCT(HudObjectiveItem::ObjectLinks, (),
                      (iconImage, objectiveStatusPanel, statusAmountLabel, targetAmountLabel, completedAnimation,
                       objectiveGroup, winCoinsTextSceneObject, winCoinsText))

} // namespace Dunmere
