#pragma once

#include "client/data/configuration/game_data.h"

namespace Highfold {

// A level's number that a scene can hold for a developer. It loads nothing.
class DebugLevelLoader : public Engine::Component {
public:
    Ref<Dunmere::Data::GameData> GetGameData() const { return nullptr; }

private:
    int m_sagaLevelNumber = 1;

    BOOST_DESCRIBE_CLASS(DebugLevelLoader, (Engine::Component), (), (), (m_sagaLevelNumber))
};

} // namespace Highfold
