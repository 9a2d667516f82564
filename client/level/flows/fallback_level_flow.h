#pragma once

#include "client/common.h"
#include "client/level/flows/base_level_flow.h"

namespace Dunmere {

// Stands behind all others, for a world that has nothing else to offer: it shows that the content has ended, at the
// place where the player was last.
class FallbackLevelFlow : public BaseLevelFlow {
public:
    using BaseLevelFlow::BaseLevelFlow;

    static void SceneInitLocation(IGameFlow& gameFlow, LevelEndReason levelEndReason);

    std::string ToString() const override { return "FallbackLevelFlow"; }
    bool Equals(const ILevelFlow&) const override { return false; }
    bool IsActive() const override { return true; }
    bool ShouldStart() const override { return true; }
    int Priority() const override { return LevelFlows::Priorities::Fallback; }
    int BlockingPriority() const override { return 0; }
    Running TryStartFlow(IGameFlow& gameFlow) override;
    Running HideFlow(IGameFlow& gameFlow) override;

protected:
    Running OnInitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) override;

private:
    Task CoTryStartFlow(IGameFlow* gameFlow);
};

} // namespace Dunmere
