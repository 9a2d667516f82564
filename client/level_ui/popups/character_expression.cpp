/*
 * Poses an animated figure and a heart beside a popup, with one configuration switch in front of
 * each change. Loops, the cheer and a jump to a given time all use track 0 of the figure, so each
 * replaces the one before. The time read from that track in one popup can be handed to
 * SetAnimationAtTime in another.
 */
#include "client/level_ui/popups/character_expression.h"

#include "client/data/player.h"
#include "core/board/config/level_configuration.h"

bool CharacterExpression::ShowExpression() {
    return Dunmere::Player::Instance()->MasterConfig()->economyConfig.showMarenExpression;
}

void CharacterExpression::SetCharacterExpression(std::string_view animName, bool setEyes, bool setHeart) {
    // Set in both cases, so a figure that was on disappears when the configuration says no.
    object()->setActive(ShowExpression());
    if (!ShowExpression()) return;
    m_vazor->state().setAnimation(0, animName, true);
    m_vazor->advance(0); // else this frame would show the pose from before
    if (setEyes && m_eyes) {
        const Core::GameShared::LevelDifficulty difficulty{Dunmere::Player::Instance()->CurrentLevelDifficulty()};
        m_eyes->setActive(difficulty == Core::GameShared::LevelDifficulty::Extreme);
    }
    if (!m_heart) return;
    m_heart->object()->setActive(setHeart);
    if (!setHeart) return;
    // Plays once; the looping idle is queued behind it on the same track.
    m_heart->state().setAnimation(0, "show", false);
    m_heart->state().addAnimation(0, "idle", true);
}

void CharacterExpression::SetCharacterHappySequence(bool removePopup, bool willLoseLife) {
    if (!ShowExpression()) return;
    m_vazor->state().setAnimation(0, "Idle 3", false);
    if (removePopup && m_container) m_container->setActive(false);
    if (willLoseLife && m_heart) m_heart->state().setAnimation(0, "hide", false);
}

void CharacterExpression::HideCharacter() {
    if (ShowExpression()) m_movementAnimation->play("CharacterPopup_hide");
}

float CharacterExpression::CurrentAnimationLength() const {
    const auto entry = m_vazor->state().current(0);
    return entry ? entry->time : 0;
}

void CharacterExpression::SetAnimationAtTime(std::string_view animName, float trackTime) {
    if (!ShowExpression()) return;
    m_vazor->state().setAnimation(0, animName, true)->time = trackTime;
    m_vazor->advance(0);
}
