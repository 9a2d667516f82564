#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "core/meta/config/story_content.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

#include <optional>

namespace Dunmere {

// The bar that shows how far a grind quest has got. For any other quest it hides.
class QuestHotspotGrindCounter : public Kesmar::Behaviour {
public:
    int CurrentProgress() const; // in the meta game; the bar may be behind
    bool IsAnimating() const { return m_isAnimating; }

    void SetQuest(const Quest* quest);
    void UpdateState();
    // Progress that is still flying here is taken off the bar, and gained when it lands.
    void Deduct(int amount) { SetProgress(m_visibleProgress - amount, false); }
    void Gain(int amount) { SetProgress(m_visibleProgress + amount, true); }
    void SetProgress(int progress, bool animate);

private:
    float ShareOf(int progress) const { return float(progress) / float(m_quest->grindAmount); }
    void Animate(float from, float to);

    Ref<Engine::Image> m_icon, m_fill, m_fillGlow;
    Ref<Engine::SdfText> m_label;

    std::optional<Quest> m_quest; // none while it has nothing to count
    int m_visibleProgress = 0;
    bool m_isAnimating = false;

    BOOST_DESCRIBE_CLASS(QuestHotspotGrindCounter, (Kesmar::Behaviour), (), (), (m_icon, m_fill, m_fillGlow, m_label))
};

} // namespace Dunmere
