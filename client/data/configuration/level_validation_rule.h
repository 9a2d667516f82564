#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/asset.h"

namespace Dunmere::Data {

// What a level may be like, for the tools that make levels. The game itself has no rule and accepts every level.
class LevelValidationRule : public Engine::DataAsset {
public:
    int MinMove() const { return m_minMove; }
    int MaxMove() const { return m_maxMove; }

    static Ref<LevelValidationRule> LoadAsset() { return nullptr; }
    static bool Validate(const LevelConfiguration& level) { return ValidateMove(level.turns); }
    static bool ValidateMove(int moves) {
        const auto rule = LoadAsset();
        return !rule || (moves >= rule->m_minMove && moves <= rule->m_maxMove);
    }

private:
    int m_minMove = 18, m_maxMove = 45;

    BOOST_DESCRIBE_CLASS(LevelValidationRule, (Engine::DataAsset), (), (), (m_minMove, m_maxMove))
};

} // namespace Dunmere::Data
