#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "core/meta/config/progression_rewards.h"
#include "core/meta/config/story_configuration.h"
#include "engine/interface/toggle.h"

#include <optional>
#include <utility>
#include <vector>

// What the views of the journal share.
namespace Highfold {

class CutsceneActionData;
class ICutsceneFlow;
class StoryManager;

StoryManager& PlayersStory();
const Core::GameShared::RewardConfig& ProgressRewards(); // empty if the configuration has none
// At which the story stands. The world has no flow while it leaves out a scene that cannot be loaded.
Ref<CutsceneActionData> CurrentActionOf(const ICutsceneFlow* flow);
// The intro belongs to no episode, and counts as part of the first. None if the configuration lacks it.
std::optional<EpisodeConfiguration> EpisodeOf(const CutsceneActionData& action);

// Fills in the names in the localised text that has this tag.
void SetTagArguments(const Kesmar::UI::UIView& view, std::string_view tag, const Kesmar::ContentTable& arguments);
void SetEpisodeHeading(const Kesmar::UI::UIView& view, std::string_view tag, const EpisodeConfiguration& episode);

template<class T> void DestroyViews(std::vector<Ref<T>>& views) {
    for (const Ref<T>& view : std::exchange(views, {})) {
        if (view) Engine::destroy(view->object());
    }
}

// A ribbon or a tab of the journal. It may be locked or ticked off.
class JournalTab : public Kesmar::UI::UIView {
public:
    static constexpr const char* LOCK_TAG_NAME = "lock";
    static constexpr const char* COMPLETED_TAG_NAME = "completed";

    void OnAwake() override;

    Ref<Engine::Toggle> Toggle() const { return m_toggle; }
    void Lock();

private:
    Ref<Engine::Toggle> m_toggle;

    BOOST_DESCRIBE_CLASS(JournalTab, (Kesmar::UI::UIView), (), (), ())
};

} // namespace Highfold
