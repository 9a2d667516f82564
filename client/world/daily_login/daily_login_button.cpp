/*
 * Plays the states of one coin on animation track 0 and switches its label and check mark to
 * match. Show turns the coin in and reveals the label only when the turn has ended;
 * StartActivation then makes today's coin a past one, and Hide clears it away. Follow-up work
 * hangs on the end of a clip, so callers learn through onDone when a step is over.
 */
#include "client/world/daily_login/daily_login_button.h"

#include "client/framework/audio/audio_wrapper.h"

namespace Highfold::DailyLogin {

using AudioWrappers::Core::AudioWrapper;

// With a streak of 5, day 4 is PastDay, day 5 Normal and day 6 GoldTomorrow; with a streak of 6,
// day 6 is Gold.
static const char* SkinOf(int day, int streak) {
    constexpr int GoldenDay = 6;
    if (day < streak) return "PastDay";
    const bool isTomorrow = day == streak + 1;
    if (day == GoldenDay) return isTomorrow ? "GoldTomorrow" : "Gold";
    return isTomorrow ? "Tomorrow" : "Normal";
}

void DailyLoginButton::wake() {
    m_dayTxt->object()->setActive(false);
    m_coin->object()->setActive(false);
    SetCheckMarkVisible(false);
}

void DailyLoginButton::PlayOnce(std::string_view animation, Action onDone) {
    const auto entry = m_coin->state().setAnimation(0, animation, false);
    if (onDone) entry->completed.add([onDone = std::move(onDone)](const Engine::TrackEntry::Ptr&) { onDone(); });
    m_coin->advance(0); // else this frame would show the pose from before
}

void DailyLoginButton::Show(int day, int streak, Action onDone) {
    m_coin->object()->setActive(true);
    m_coin->skeleton().setSkin(SkinOf(day, streak));
    AudioWrapper::Post("SFX/UI/DailyCoinTurn");
    // onDone is called unchecked in here, so Show needs a real function, while Hide may pass none.
    PlayOnce("Show", [=, this] {
        ShowLabel(day, streak);
        if (day == streak) m_coin->state().setAnimation(0, "Today", true);
        onDone();
    });
}

void DailyLoginButton::ShowLabel(int day, int streak) {
    if (day < streak) return SetCheckMarkVisible(true);
    m_dayTxt->object()->setActive(true);
    if (day == streak) {
        m_dayTxt->setText("DAILY_LOGIN/today");
    } else if (day == streak + 1) {
        m_dayTxt->setText("DAILY_LOGIN/tomorrow");
    } else {
        // Days count from 0, so day 4 reads as 5.
        m_dayTxt->SetArgument("n", day + 1);
    }
}

void DailyLoginButton::Hide(Action onDone) {
    m_dayTxt->object()->setActive(false);
    SetCheckMarkVisible(false);
    m_rewardContainer->object()->setActive(false);
    PlayOnce("Hide", std::move(onDone));
}

void DailyLoginButton::StartActivation(std::function<void(Ref<DailyLoginButton>)> onDone) {
    m_dayTxt->object()->setActive(false);
    PlayOnce("Actvation", [=, this] {
        m_coin->skeleton().setSkin("PastDay");
        m_coin->state().setAnimation(0, "Today", true);
        SetCheckMarkVisible(true);
        m_explosionParticles->setActive(true);
        AudioWrapper::Post("SFX/UI/ExplosionSmallMagic");
        onDone(this);
    });
}

} // namespace Highfold::DailyLogin
