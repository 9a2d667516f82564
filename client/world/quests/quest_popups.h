#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "core/meta/config/progression_rewards.h"
#include "engine/drawing/assets/sprite.h"

#include <memory>

namespace Dunmere {

// Tells that a quest is done. Content: "questName", a key.
class QuestCompletedPopup : public Kesmar::UI::Popup {
public:
    // No quest has a picture of its own: views keep that of their template.
    static Ref<Engine::Sprite> GetQuestIcon(const Quest&, bool /*isComplete*/) { return nullptr; }

private:
    BOOST_DESCRIBE_CLASS(QuestCompletedPopup, (Kesmar::UI::Popup), (), (), ())
};

// Tells at which level a reward box opens. Content: "box"; without one it closes.
class ProgressionRewardBoxPopup : public Kesmar::UI::Popup {
public:
    using Box = std::shared_ptr<Core::GameShared::ProgressionRewardBox>;

    void SetContent(std::optional<Kesmar::ContentTable> content) override;

private:
    Box m_box;

    BOOST_DESCRIBE_CLASS(ProgressionRewardBoxPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Dunmere
