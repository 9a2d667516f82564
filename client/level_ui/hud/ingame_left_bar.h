#pragma once

#include "client/common.h"
#include "client/framework/widgets/ingame_bar.h"
#include "client/level/data/difficulty_content.h"

namespace Engine {
class Image;
class SdfText;
} // namespace Engine

namespace Dunmere {

// The level's number and objectives, in the look of its difficulty. The bar does not slide yet.
class IngameLeftBar : public IngameBar {
public:
    void OnAwake() override {}
    void OnStart() override;

private:
    Ref<Engine::SdfText> m_lvltxt;
    Ref<Engine::Image> m_hudImg, m_frame;
    Ref<DifficultyContent> m_diffContent;

    BOOST_DESCRIBE_CLASS(IngameLeftBar, (IngameBar), (), (), (m_lvltxt, m_hudImg, m_frame, m_diffContent))
};

} // namespace Dunmere
