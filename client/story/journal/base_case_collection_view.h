#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "core/meta/config/story_content.h"
#include "engine/interface/ui_rect.h"

#include <string>

namespace Dunmere {

// Base of views that show a collection of items which quests bring. A fixer is a consumable that belongs to it.
class BaseCaseCollectionView : public Kesmar::UI::UIView {
public:
    using Collection = Core::GameShared::Collection;

    static int CountCollectedItems(const Collection& collection);
    // Neither holds for an unknown collection.
    static bool IsCollectionCompleted(int id); // at most one item is missing
    static bool IsCollectionCombined(int id);  // none is

    virtual void SetCollection(Ref<Kesmar::UI::Popup> casePopup, const Collection& collection,
                               Core::GameShared::PhaseType casePhase) = 0;
    virtual void Deduct(int itemId) = 0;
    virtual void DeductFixer(const ConsumableBalance& fixer) = 0;
    virtual Ref<Engine::UiRect> GetItemTweenTarget(int itemId) = 0;
    virtual Ref<Engine::UiRect> GetFixerTweenTarget(const std::string& fixerType) = 0;
    virtual Running Gain(int itemId) = 0;
    virtual Running GainFixer(const ConsumableBalance& fixer) = 0;
    virtual Running Finish() = 0;
};

} // namespace Dunmere
