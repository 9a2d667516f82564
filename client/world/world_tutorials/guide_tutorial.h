#pragma once

#include "client/world/world_tutorials/ftue_step.h"

#include <string>
#include <vector>

namespace Highfold::FTUE {

// Steps that are shown once, at a certain level. The device remembers by the name of its object that it is done.
class FTUETutorial : public Engine::Component {
public:
    enum class Comparison : int { Equal = 0, GreaterEqual = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(Comparison, Equal, GreaterEqual)

    static void MarkAsDone(const std::string& tutorialName);

    bool IsLevelForTutorial(int level) const; // and it is not done
    bool IsDone() const;
    void SetTutorialKey() { MarkAsDone(name()); }
    void DeleteKey();

    // When a step fails, the layer is cleared and the tutorial comes again another time.
    Engine::Routine RunTutorial(Ref<IFTUEManager> manager);

private:
    Engine::Routine TutorialSequence(Ref<IFTUEManager> manager);
    void Abort(Ref<IFTUEManager> manager);

    int m_levelCondition = -1;
    Comparison m_comparison = Comparison::Equal;
    std::vector<Ref<FTUEStep>> m_steps;

    BOOST_DESCRIBE_CLASS(FTUETutorial, (Engine::Component), (), (), (m_levelCondition, m_comparison, m_steps))
};

} // namespace Highfold::FTUE
