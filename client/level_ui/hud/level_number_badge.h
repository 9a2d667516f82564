#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/text/text.h"

namespace Dunmere {

// The number of the level. After the end of the content the levels count from 1 again.
class LevelNumberBadge : public Kesmar::Behaviour {
public:
    static int CurrentNumber();

    void UpdateValue() { SetText(std::to_string(CurrentNumber())); }
    void SetText(const std::string& text) { m_label->setText(text); }

private:
    Ref<Engine::SdfText> m_label;

    BOOST_DESCRIBE_CLASS(LevelNumberBadge, (Kesmar::Behaviour), (), (), (m_label))
};

} // namespace Dunmere
