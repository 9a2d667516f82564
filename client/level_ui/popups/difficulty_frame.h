#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "engine/interface/image.h"

namespace Dunmere {

// Gives the frame of a popup the look of the level's difficulty, where the popup itself knows nothing of that.
class DifficultyFrame : public Engine::Component {
public:
    void wake() override;

private:
    Ref<DifficultyContent> m_difficultyContent;
    Ref<Engine::Image> m_panel, m_card, m_header, m_border;
    Ref<Engine::Graphic> m_title;

    BOOST_DESCRIBE_CLASS(DifficultyFrame, (Engine::Component), (), (),
                         (m_difficultyContent, m_panel, m_card, m_header, m_border, m_title))
};

} // namespace Dunmere
