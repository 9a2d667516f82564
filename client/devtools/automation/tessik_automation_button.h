/*
 * Marks a control that an automated run may press and says of what kind it is. The run reads the
 * kind to look up a weight, asks IsClickable, and calls Click on the one it draws. The kind is the
 * only state set from outside; the button and the collider are found on the same object when it
 * awakes.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/input/box_collider.h"
#include "engine/interface/button.h"

#include <optional>

namespace Dunmere {

// Beside a button or a collider: an automated run may press it, when a finger could.
class TessikAutomationButton : public Kesmar::Behaviour {
public:
    // What the control does. A run gives each kind a weight.
    enum class Element : int {
        // The kind of a control that was never given one. It can have a weight like the others, or
        // else gets the default weight.
        None = 0,
        Collection = 1,
        Profile = 2,
        Settings = 3,
        Encounter = 4,
        Crafting = 5,
        GemShop = 6,
        CoinShop = 7,
        ChangeAvatar = 8,
        SaveProfile = 9,
        ClaimEncounter = 10,
        CraftItem = 11,
        CraftingSpeedUp = 12,
        CraftingUnlockSlot = 13,
        CraftingClaim = 14,
        CollectionClaim = 15,
        Journal = 16,
        InventoryTab = 17,
        InventoryItem = 18,
        UseInventoryItem = 19,
        PurchaseInventoryItem = 20,
        InventoryShop = 21,
        GemShopItem = 22,
        CoinShopItem = 23,
        PurchaseIAP = 24,
        UseAction = 25,
        UseStar = 26,
        SkipCutscene = 27,
        NextDialogue = 28,
        // The values are written out, so an entry can be added in a gap without shifting the rest.
        // Its name must also go into the lists below the class, which describe the enum for
        // reflection.
        MoreDeals = 50,
        // From here the numbers jump by hundreds, which leaves room inside each group, as between
        // 206 and 301.
        WorldPlay = 101,
        QuestPlay = 102,
        QuestClose = 103,
        WorldPlayLocation = 104,
        WorldPlayQuestLocation = 105,
        LocationPlay = 201,
        LevelStartPlay = 202,
        LevelStartClose = 203,
        LocationHome = 204,
        LocationDig = 205,
        LocationPreGameBooster = 206,
        LevelWinConfirm = 301,
        OutOfMovesContinue = 302,
        OutOfMovesClose = 303,
        LevelFailedRetry = 304,
        LevelFailedClose = 305,
        ExitLevel = 306,
        LevelPause = 307,
        LevelWinNext = 308,
        LevelWinSkip = 309,
        Powerup = 310,
        PopupClose = 701,
        SplashPlay = 801,
        FTUESkip = 802,
        RestartCase = 803,
    };

    Element ElementType() const { return m_element; }
    // A new kind counts from the next press on, because the run reads it afresh each time.
    void SetElementType(Element element) { m_element = element; }
    // Depends on what the screen shows at this moment, so the answer should be used at once and
    // not kept.
    bool IsClickable() const;
    bool Click(); // whether anything has taken it

    void OnAwake() override;

private:
    // Empty if the control is under no canvas and no suitable camera has it in view; then it
    // cannot be clicked.
    std::optional<Vector2> ScreenPoint() const;

    Element m_element = Element::None;
    // Either of the two may be null, but with both null the control cannot be pressed.
    Ref<Engine::Button> m_button;
    Ref<Engine::BoxCollider> m_collider2D;

    // Only the kind is described for reflection. The two references are left out, as OnAwake finds
    // them again.
    BOOST_DESCRIBE_CLASS(TessikAutomationButton, (Kesmar::Behaviour), (), (), (m_element))
};
// clang-format off
BOOST_DESCRIBE_ENUM_BEGIN(TessikAutomationButton::Element)
    BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, TessikAutomationButton::Element,
        None, Collection, Profile, Settings, Encounter, Crafting, GemShop, CoinShop, ChangeAvatar, SaveProfile,
        ClaimEncounter, CraftItem, CraftingSpeedUp, CraftingUnlockSlot, CraftingClaim, CollectionClaim, Journal,
        InventoryTab, InventoryItem, UseInventoryItem, PurchaseInventoryItem, InventoryShop, GemShopItem,
        CoinShopItem, PurchaseIAP, UseAction, UseStar, SkipCutscene, NextDialogue, MoreDeals)
    BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, TessikAutomationButton::Element,
        WorldPlay, QuestPlay, QuestClose, WorldPlayLocation, WorldPlayQuestLocation, LocationPlay, LevelStartPlay,
        LevelStartClose, LocationHome, LocationDig, LocationPreGameBooster, LevelWinConfirm, OutOfMovesContinue,
        OutOfMovesClose, LevelFailedRetry, LevelFailedClose, ExitLevel, LevelPause, LevelWinNext, LevelWinSkip,
        Powerup, PopupClose, SplashPlay, FTUESkip, RestartCase)
BOOST_DESCRIBE_ENUM_END(TessikAutomationButton::Element)
// clang-format on

} // namespace Dunmere
