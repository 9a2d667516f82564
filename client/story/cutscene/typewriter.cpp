/*
 * Reveals a label by tweening its number of shown characters from none to all. The reveal's normal
 * end and Skip both go through Finish, which lifts the limit and fires OnFinished.
 */
#include "client/story/cutscene/typewriter.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"

#include <limits>

namespace Dunmere {

void Typewriter::OnStart() {
    if (m_isAnimating) m_animCo = Kesmar::RunCoroutine(object(), CoRevealCharacters());
}

Task Typewriter::CoRevealCharacters() {
    constexpr float CharactersPerSecond = 30;
    m_isAnimating = true;
    m_label->rebuild();
    const auto count = float(m_label->characters().size());
    m_label->setShownCharacters(0);
    // At speed 1, 60 characters take 2 seconds; at speed 2 they take 1.
    m_tween = Tween::value(object(), 0, count, count / CharactersPerSecond / m_speed)
                  .on(GameTimeManager::DefaultClock())
                  .onUpdate([label = m_label](float shown) { label->setShownCharacters(int(shown)); });
    co_yield Co::Wait(m_tween);
    Finish();
}

void Typewriter::Skip() {
    // Both must stop before Finish: the coroutine would call it again, and the tween would go on
    // limiting the characters.
    if (m_animCo) m_animCo->Stop();
    m_tween.cancel();
    Finish();
}

// Without a limit, because another language may bring a longer text.
void Typewriter::Finish() {
    if (m_label) m_label->setShownCharacters(std::numeric_limits<int>::max());
    m_isAnimating = false;
    OnFinished.fire();
}

} // namespace Dunmere
