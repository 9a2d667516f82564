#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "engine/motion/skeleton_graphic.h"

#include <functional>
#include <string_view>

namespace Highfold::DailyLogin {

// One day of the week, as a coin. Days count from 0, and the streak is today's number.
class DailyLoginButton : public Engine::Component {
public:
    using Action = std::function<void()>;

    void wake() override;

    void Show(int day, int streak, Action onDone);
    void Hide(Action onDone = nullptr);
    void StartActivation(std::function<void(Ref<DailyLoginButton>)> onDone); // today's turns into a past one

    Ref<Engine::UiRect> RewardContainer() const { return m_rewardContainer; }
    void SetCheckMarkVisible(bool visible) { m_checkMark->setActive(visible); }

private:
    void PlayOnce(std::string_view animation, Action onDone);
    void ShowLabel(int day, int streak);

    Ref<Kesmar::UI::LocalizedSdfText> m_dayTxt;
    Ref<Engine::SkeletonGraphic> m_coin;
    Ref<Engine::UiRect> m_rewardContainer;
    Ref<Engine::SceneObject> m_checkMark, m_explosionParticles;

    BOOST_DESCRIBE_CLASS(DailyLoginButton, (Engine::Component), (), (),
                         (m_dayTxt, m_coin, m_rewardContainer, m_checkMark, m_explosionParticles))
};

} // namespace Highfold::DailyLogin
