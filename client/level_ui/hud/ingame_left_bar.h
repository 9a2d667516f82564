#pragma once

#include "client/common.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/framework/widgets/ingame_bar.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

namespace Dunmere {

// The level's number, moves, score and objectives, in the look of its difficulty.
class IngameLeftBar : public IngameBar {
public:
    void OnAwake() override;

    Ref<Engine::UiRect> HighlightRect() const { return m_highlightRect; } // for tutorials
    Ref<Dunmere::LevelNumberBadge> LevelNumberBadge() const { return m_levelNumberBadge; }

private:
    Ref<Engine::UiRect> m_highlightRect;
    Ref<Dunmere::LevelNumberBadge> m_levelNumberBadge;
    Ref<Engine::SdfText> m_lvltxt;
    Ref<Engine::Image> m_hudImg, m_moveIcon, m_frame;
    Ref<DifficultyContent> m_diffContent;

    BOOST_DESCRIBE_CLASS(IngameLeftBar, (IngameBar), (), (),
                         (m_highlightRect, m_levelNumberBadge, m_lvltxt, m_hudImg, m_moveIcon, m_frame, m_diffContent))
};

} // namespace Dunmere

// The power-ups, pause and the settings.
class IngameRightBar : public IngameBar {
    BOOST_DESCRIBE_CLASS(IngameRightBar, (IngameBar), (), (), ())
};
