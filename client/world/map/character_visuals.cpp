/*
 * Shows an expression by swapping the sprite of the portrait's head, and puts one material on the
 * graphics below the portrait.
 */
#include "client/world/map/character_visuals.h"

namespace Dunmere {

void CharacterVisuals::SetExpression(Expression expression) {
    if (!m_head) return;
    const auto sprite = GetExpressionSprite(expression);
    // A missing sprite falls back to the neutral one. If that is missing too, the next line
    // disables the head, and a later call with a usable sprite enables it again.
    m_head->setSprite(sprite ? sprite : m_expressions.neutral);
    m_head->setEnabled(bool(m_head->sprite()));
}

Ref<Engine::Sprite> CharacterVisuals::GetExpressionSprite(Expression expression) const {
    switch (expression) {
    case Expression::Happy:
        return m_expressions.happy;
    case Expression::Surprised:
        return m_expressions.surprised;
    case Expression::Sad:
        return m_expressions.sad;
    case Expression::Angry:
        return m_expressions.angry;
    case Expression::Suspicious:
        return m_expressions.suspicious;
    default:
        return m_expressions.neutral;
    }
}

void CharacterVisuals::SetMaterial(Ref<Engine::Material> material) {
    for (const auto& graphic : getAllInChildren<Engine::Graphic>()) graphic->setMaterial(material);
}

} // namespace Dunmere
