#pragma once

#include "client/common.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/math/colour.h"

#include <vector>

// How the interface looks before and in a normal, a hard and an extreme level. Each list has a look for each of them.
class DifficultyContent : public Engine::DataAsset {
public:
    using Colour = Engine::Colour;
    using Sprite = Ref<Engine::Sprite>;

    struct LevelObjective {
        Sprite banner;
        Colour textColor;
        Ref<Engine::Material> material;
    };
    struct LeftHud {
        Sprite hud, frameContent;
        Colour textColor, arrowColor, levelTextColor;
    };
    struct LevelStart {
        Sprite frameBox, frameContent, header;
        Colour arrowColor;
        int difficulty;
    };
    struct OutOfMoves {
        Sprite frameBox, frameContent;
        Colour textColor, arrowColor;
    };
    struct LevelExit {
        Sprite frameBox, frameContent, frameRound;
        Colour textColor, arrowColor;
    };

    int GetDifficulty() const; // of the player's next level: 0 normal, 1 hard, 2 extreme
    LevelObjective GetContentLevelObjective() const;
    LeftHud GetContentLeftHud() const;
    LevelStart GetContentLevelStart() const;
    OutOfMoves GetContentOutOfMoves() const;
    LevelExit GetContentLevelExit() const;
    Sprite GetContentPlayButton() const;
    Sprite GetContentPowerUp() const;

private:
    std::vector<Sprite> m_banners, m_levelHuds, m_frameContents, m_frameRounds, m_frameBox, m_levelStartHeaders;
    std::vector<Sprite> m_playButton;
    std::vector<Colour> m_textColors, m_levelHudArrowColors, m_levelTxtColors;
    std::vector<Ref<Engine::Material>> m_materials; // of the text on the banner

    BOOST_DESCRIBE_CLASS(DifficultyContent, (Engine::DataAsset), (), (),
                         (m_banners, m_levelHuds, m_frameContents, m_frameRounds, m_frameBox, m_levelStartHeaders,
                          m_playButton, m_textColors, m_levelHudArrowColors, m_levelTxtColors, m_materials))
};
