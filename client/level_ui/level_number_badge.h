/*
 * The badge does not follow the level number by itself: the label keeps its text until UpdateValue
 * or SetText is called again.
 */
#pragma once

#include "client/framework/behaviour.h"
#include "engine/text/text.h"

namespace Dunmere {

// The number of the level.
class LevelNumberBadge : public Kesmar::Behaviour {
public:
    void UpdateValue();
    void SetText(const std::string& text) { m_label->setText(text); }

private:
    Engine::Ref<Engine::SdfText> m_label;

    BOOST_DESCRIBE_CLASS(LevelNumberBadge, (Kesmar::Behaviour), (), (), (m_label))
};

} // namespace Dunmere
