#pragma once

#include "client/support/career_app.h"

#include <functional>
#include <string>
#include <vector>

namespace Engine {
class Timeline;
}
namespace Highfold {
class ActionHotspotHUD;
class CutsceneController;
} // namespace Highfold

namespace Dunmere {

// A game with a small story, whose scene has a hotspot for each action. An action is over at once. By their ids and
// prices:
//
//   house:  1 (plays by itself) > 2 (1 star, lead 21) > 3 (1) > 4 (3) and 5 (1) > 6 (1, entry 22) > 7 (Go, 2)
//   mill:   8 (plays by itself) > 9 (1) > 10 (Go, free)
class StoryApp : public CareerApp {
public:
    explicit StoryApp(Engine::Drawing drawing = Engine::Drawing::Off, Vector2 screen = {1334, 750});
    ~StoryApp();

    // The world opens anew, with all actions up to that one watched.
    void standAfter(int actionId, int stars, int levelNumber = 1);
    void arrive(); // loads the world and waits until its bars stand

    static Ref<Engine::SceneObject> hotspot(int actionId);
    void tapHotspot(int actionId); // and waits for its card
    void tapBuy();
    Ref<Highfold::ActionHotspotHUD> actionHud(); // none while it is closed
    void pressBack();
    void untilSignal(const std::string& name); // the next one of that name; taps leads and rewards away meanwhile

    std::vector<std::string> operations; // since `standAfter`, each with what it says about the story

    static double startOf(int actionId) { return 10.0 * actionId; } // on the timeline
    // Changes the scene before it wakes, whenever the world opens.
    std::function<void(Ref<Highfold::CutsceneController>, Engine::Timeline&)> stage;

private:
    void addCutsceneScene();
};

} // namespace Dunmere
