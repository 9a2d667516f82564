/*
 * Picks the looks of the interface that fit the player's current level difficulty. GetDifficulty
 * supplies an index, and the other getters use it on parallel lists, so an entry must have the
 * same position in each list. A list that is too short throws std::out_of_range.
 */
#include "client/data/configuration/difficulty_content.h"

#include "client/data/player.h"

#include <algorithm>

int DifficultyContent::GetDifficulty() const {
    // The player's value counts from 1, so 1, 2 and 3 become 0, 1 and 2. Values outside are
    // clamped: 0 gives 0 and 5 gives 2.
    return std::clamp(Dunmere::Player::Instance()->CurrentLevelDifficulty() - 1, 0, 2);
}

DifficultyContent::LevelObjective DifficultyContent::GetContentLevelObjective() const {
    const auto now = std::size_t(GetDifficulty());
    return {m_banners.at(now), m_textColors.at(now), m_materials.at(now)};
}

DifficultyContent::LeftHud DifficultyContent::GetContentLeftHud() const {
    const auto now = std::size_t(GetDifficulty());
    return {m_levelHuds.at(now), m_frameContents.at(now), m_textColors.at(now), m_levelHudArrowColors.at(now),
            m_levelTxtColors.at(now)};
}

DifficultyContent::LevelStart DifficultyContent::GetContentLevelStart() const {
    const auto now = std::size_t(GetDifficulty());
    return {m_frameBox.at(now), m_frameContents.at(now), m_levelStartHeaders.at(now), m_levelHudArrowColors.at(now),
            int(now)};
}

DifficultyContent::OutOfMoves DifficultyContent::GetContentOutOfMoves() const {
    const auto now = std::size_t(GetDifficulty());
    return {m_frameBox.at(now), m_frameContents.at(now), m_textColors.at(now), m_levelHudArrowColors.at(now)};
}

DifficultyContent::LevelExit DifficultyContent::GetContentLevelExit() const {
    const auto now = std::size_t(GetDifficulty());
    return {m_frameBox.at(now), m_frameContents.at(now), m_frameRounds.at(now), m_textColors.at(now),
            m_levelHudArrowColors.at(now)};
}

DifficultyContent::Sprite DifficultyContent::GetContentPlayButton() const {
    return m_playButton.at(std::size_t(GetDifficulty()));
}

DifficultyContent::Sprite DifficultyContent::GetContentPowerUp() const {
    // Shares its list with the round frame of LevelExit, so changing a sprite there changes both.
    return m_frameRounds.at(std::size_t(GetDifficulty()));
}
