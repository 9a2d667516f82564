#include "client/online/startup/system_dependency_manager.h"

#include <gtest/gtest.h>
#include <map>
#include <optional>
#include <sstream>

using namespace Dunmere;

namespace {

// Writes its name down when it is initialised. Those with a capital letter finish at once.
struct NamedSystem : ISystem {
    NamedSystem(char letter, std::string& startedSystems, std::vector<ISystem*> dependencies)
        : name(letter), started(startedSystems) {
        gate.emplace(*this, std::move(dependencies));
    }
    SystemDependencyManager& DependencyManager() override { return *gate; }
    void Initialize(SystemDependencyManager& given) override {
        started += name;
        if (std::isupper(name)) given.InitializeFinished();
    }

    char name;
    std::string& started;
    std::optional<SystemDependencyManager> gate;
};

} // namespace

TEST(Gates, InitialiseEachSystemOnceARun) {
    // "cab" makes c, which depends on a and b; "+a" finishes a, "-a" arms it again, "!a" destroys it.
    const struct {
        const char *steps, *started; // with a dot after each step
    } cases[] = {
        {"a ba cb +a +b", "a...b.c."},          {"a b cab +a +b", "a.b...c."},
        {"a b cab +b +a", "a.b...c."},          {"a +a ba", "a..b."},
        {"a Ba Ca dBC +a", "a....BCd."},        // a whole chain inside one call
        {"a ba +a +b -a +a", "a..b..a.."},      // b was not armed again
        {"a ba +a +b -a -b +a", "a..b..a..b."}, // as a session restarts
        {"a ba +a +b -b", "a..b..b."},          // what it depends on still stands
        {"a ba -a -b +a -b", "a....b.."},       // only what has finished is armed again
        {"a b cab +a -a +b +a", "a.b...a..c."}, // a has finished once, but not in this run
        {"a ba ca !b +a", "a....c."},
    };
    for (const auto& test : cases) {
        std::string started;
        std::map<char, std::unique_ptr<NamedSystem>> systems;
        std::istringstream steps(test.steps);
        for (std::string step; steps >> step; started += '.') {
            if (step[0] == '+') {
                systems.at(step[1])->gate->InitializeFinished();
            } else if (step[0] == '-') {
                systems.at(step[1])->gate->ReInitialize();
            } else if (step[0] == '!') {
                systems.erase(step[1]);
            } else {
                std::vector<ISystem*> dependencies;
                for (const char name : step.substr(1)) dependencies.push_back(systems.at(name).get());
                systems[step[0]] = std::make_unique<NamedSystem>(step[0], started, dependencies);
            }
        }
        EXPECT_EQ(started, test.started) << test.steps;
    }
}

TEST(Gates, CallThoseWhoWaitOnceAndInOrder) {
    std::string calls;
    NamedSystem system('a', calls, {});
    SystemDependencyManager& gate = *system.gate;
    const SystemDependencyManager::InitializedDelegate withdrawn = [&] { calls += "never"; };
    gate.WaitInitialization([&] {
        calls += '1';
        gate.AddOnInitialized(withdrawn);
        gate.WaitInitialization([&] { calls += '2'; });
    });
    gate.WaitInitialization(withdrawn);
    gate.WaitInitialization([&] { calls += '3'; });
    gate.RemoveOnInitialized(withdrawn);
    gate.InitializeFinished();
    gate.ReInitialize();
    gate.InitializeFinished();
    EXPECT_EQ(calls, "a123a");
}
