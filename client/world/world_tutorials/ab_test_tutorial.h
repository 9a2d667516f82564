#pragma once

#include "client/world/world_tutorials/guide_tutorial.h"

#include <string>
#include <vector>

namespace Highfold::FTUE {

// A line of a dialogue at which its cutscene stops, so that the player can be taught something.
struct CutsceneTutorialTrigger {
    std::string id;
    std::string dialogueName;
    int lineNumber = 0;
};
BOOST_DESCRIBE_STRUCT(CutsceneTutorialTrigger, (), (id, dialogueName, lineNumber))

// What one group of players is shown. The configuration names the group.
struct AbTestTutorial {
    using CutsceneTutorialTrigger = Highfold::FTUE::CutsceneTutorialTrigger;

    std::string name;
    std::vector<Ref<FTUETutorial>> m_tutorials; // tried in this order
    std::vector<CutsceneTutorialTrigger> m_cutsceneTutorialTriggers;
};
BOOST_DESCRIBE_STRUCT(AbTestTutorial, (), (name, m_tutorials, m_cutsceneTutorialTriggers))

// All groups.
struct AbTestTutorialList {
    std::vector<AbTestTutorial> m_tutorials;

    int Count() const { return int(m_tutorials.size()); }
    const AbTestTutorial* Find(const std::string& name) const {
        for (const AbTestTutorial& group : m_tutorials) {
            if (group.name == name) return &group;
        }
        return nullptr;
    }
};
BOOST_DESCRIBE_STRUCT(AbTestTutorialList, (), (m_tutorials))

} // namespace Highfold::FTUE
