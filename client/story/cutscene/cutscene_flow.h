#pragma once

#include "client/common.h"

#include <memory>
#include <vector>

namespace Dunmere {
class IGameFlow;
}

namespace Highfold {

class ActionHotspotHUD;
class CutsceneActionData;
class CutsceneController;
class CutscenePlayer;

// An action of the story as the world shows it: a node in the graph of its chapter.
class ICutsceneFlow {
public:
    using Flows = std::vector<std::shared_ptr<ICutsceneFlow>>;

    virtual ~ICutsceneFlow() = default;

    virtual Ref<CutsceneActionData> ActionData() const = 0;
    virtual Flows NextFlows() const = 0; // of the next actions, then of the alternative ones
    virtual bool AutoPlay() const = 0;
    virtual bool Watched() const = 0;
    virtual bool WatchedAlternatives() const = 0;
    virtual bool Available() const = 0; // not watched, but all that leads to it

    virtual Running LoadWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<ActionHotspotHUD> hud) = 0;
    virtual void InitWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<CutsceneController> cutsceneController) = 0;
    virtual Running LoadCutscene(Ref<CutscenePlayer> cutscenePlayer) = 0; // and starts it
    virtual void StartCutscene(Ref<CutsceneController> cutsceneController, Ref<CutscenePlayer> cutscenePlayer) = 0;
};

// The nodes of a chapter belong to one graph, which a pointer to any of them keeps.
class CutsceneFlow final : public ICutsceneFlow {
public:
    static std::shared_ptr<ICutsceneFlow> GetActiveFlow(); // of the story's next action; none without a story

    Ref<CutsceneActionData> ActionData() const override { return m_actionData; }
    Flows NextFlows() const override;
    bool AutoPlay() const override;
    bool Watched() const override;
    bool WatchedAlternatives() const override;
    bool Available() const override;

    Running LoadWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<ActionHotspotHUD> hud) override;
    void InitWorldCutscene(Dunmere::IGameFlow& gameFlow, Ref<CutsceneController> cutsceneController) override;
    Running LoadCutscene(Ref<CutscenePlayer> cutscenePlayer) override;
    void StartCutscene(Ref<CutsceneController> cutsceneController, Ref<CutscenePlayer> cutscenePlayer) override;

private:
    struct Graph;

    std::shared_ptr<CutsceneFlow> Shared() { return {m_graph.lock(), this}; }

    std::weak_ptr<Graph> m_graph;
    Ref<CutsceneActionData> m_actionData;
    std::vector<CutsceneFlow*> m_nextFlows;
};

} // namespace Highfold
