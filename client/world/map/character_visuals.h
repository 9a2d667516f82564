#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/story/content/dialogue_data.h"
#include "core/meta/config/client_configuration.h"
#include "engine/interface/image.h"

namespace Dunmere {

// The portrait of a character, whose head changes with the expression.
class CharacterVisuals : public Kesmar::Behaviour {
public:
    using Expression = ClientConfiguration::CharacterExpression;

    struct Expressions {
        Ref<Engine::Sprite> neutral, happy, surprised, sad, angry, suspicious;
    };

    Ref<Engine::UiRect> Base() const { return m_base; }
    float LineUpScale() const { return m_lineUpScale; }

    void SetExpression(Expression expression); // the neutral head stands in for a missing one
    Ref<Engine::Sprite> GetExpressionSprite(Expression expression) const;
    void SetMaterial(Ref<Engine::Material> material);

    void OnAwake() override { SetExpression(m_defaultExpression); }

private:
    Ref<Engine::Image> m_head;
    Expressions m_expressions;
    Expression m_defaultExpression = Expression::Neutral;
    Ref<Engine::UiRect> m_base;
    float m_lineUpScale = 1;

    BOOST_DESCRIBE_CLASS(CharacterVisuals, (Kesmar::Behaviour), (), (),
                         (m_head, m_expressions, m_defaultExpression, m_base, m_lineUpScale))
};
BOOST_DESCRIBE_STRUCT(CharacterVisuals::Expressions, (), (neutral, happy, surprised, sad, angry, suspicious))

} // namespace Dunmere

namespace Highfold {

// Where the second character of a dialogue line stands.
struct CharacterSideHelper {
    using Side = DialogueData::CharacterSide;

    static constexpr Side Opposite(Side side) {
        return side == Side::Left ? Side::Right : side == Side::Right ? Side::Left : side;
    }
};

} // namespace Highfold
