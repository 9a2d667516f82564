#pragma once

#include "client/common.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

#include <cstdint>

namespace Highfold {

// One reward.
//
// TODO(first version): its icon and its amount, without glow, tag for a bonus or trail.
class RewardItemView : public Engine::Component {
public:
    // False when the consumable has no icon. In the main container it is shown large, and stars go without a number.
    bool Init(const ConsumableBalance& consumable, bool isMainContainer);
    void Init(Ref<Engine::Sprite> sprite, std::int64_t amount);
    void Init(Ref<Engine::Sprite> sprite, std::int64_t amount, int /*baseScore*/, int /*levelTag*/) {
        Init(sprite, amount);
    }

private:
    void ShowAmount(bool show);

    Ref<Engine::Image> m_icon;
    Ref<Engine::SdfText> m_amount; // its parent is shown and hidden

    BOOST_DESCRIBE_CLASS(RewardItemView, (Engine::Component), (), (), (m_icon, m_amount))
};

} // namespace Highfold
