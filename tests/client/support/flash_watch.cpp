/*
 * Finds flashes by keeping, for each object drawn, the frames in which it was first and last seen.
 * A routine calls look() at the end of every frame; look() measures gaps and short appearances,
 * predecessorOf() links a new object to a like one that has gone, and note() decides what enters
 * the list. The routine works on this very object, so the watch must stay where it is as long as
 * the app runs.
 */
#include "client/support/flash_watch.h"

#include "client/scenes/scene_manager.h"
#include "engine/device/screen.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/loop/time.h"
#include "engine/text/text.h"

#include <algorithm>

namespace Dunmere {

static std::string pathOf(Ref<Engine::Transform> place) {
    const auto parent = place->parent();
    return (parent ? pathOf(parent) + "/" : "") + place->name();
}

static bool isSeen(const Engine::Drawn& drawn) {
    return drawn.opacity > 0.05f && std::max(drawn.rect.size.x, drawn.rect.size.y) > 4 &&
           !drawn.object->get<Engine::ParticleSystem>();
}

FlashWatch::FlashWatch() {
    const auto eye = Engine::make("Flash watch");
    Engine::keep(eye);
    Engine::start(eye->transform(), watch());
}

Engine::Routine FlashWatch::watch() {
    for (;;) {
        co_yield Engine::EndOfFrame();
        look();
    }
}

void FlashWatch::look() {
    ++m_frame;
    for (const Engine::Drawn& drawn : Engine::listDrawn()) {
        if (!isSeen(drawn)) continue;
        const auto [place, isNew] = m_sights.try_emplace(drawn.object->id());
        Sight& sight = place->second;
        if (isNew) sight = {pathOf(drawn.object->transform()), drawn.rect, m_frame, m_frame, 0};
        // This may be the same entry as sight or another one in the map; adding entries to a
        // std::map leaves such references valid.
        const Sight& before = isNew ? predecessorOf(sight) : sight;
        // Last seen in frame 10 and back in frame 12 gives a gap of 1. Something seen in the last
        // frame gives 0, and a new sight without a predecessor gives -1.
        const int gap = m_frame - before.last - 1;
        if (gap > 0) {
            const bool isTyped = bool(drawn.object->get<Engine::TextGraphic>()); // and begins without a letter
            // Noted before the lines below, which reset values that note() reads when both are the
            // same sight.
            if (before.rect.overlaps(drawn.rect) && !isTyped) note(before, "is gone", gap);
            sight.since = m_frame;
            sight.opacity = 0;
        }
        sight.last = m_frame;
        const bool isOnScreen = Engine::Rect{{}, Engine::Screen::size()}.contains(drawn.rect.centre());
        // What stays outside the screen keeps an opacity of 0, and note() passes over it as faint.
        if (isOnScreen) sight.opacity = std::max(sight.opacity, drawn.opacity);
        sight.rect = drawn.rect;
    }
    for (const auto& [id, sight] : m_sights) {
        // Seen in the last frame but not in this one, so it has just gone: shown since frame 5 and
        // missing in frame 7, it showed for 2 frames.
        if (sight.last == m_frame - 1) note(sight, "shows", m_frame - sight.since);
    }
    // A sight is kept just long enough for a gap of two frames to be found. What returns later
    // counts as new.
    std::erase_if(m_sights, [this](const auto& entry) { return entry.second.last < m_frame - MostFrames; });
}

// One that had its name and its place, and has gone. Without one it is the sight itself.
const FlashWatch::Sight& FlashWatch::predecessorOf(const Sight& sight) const {
    if (SceneManager::Instance()->IsChangingScene()) return sight; // the loading screen hides both
    const auto found = std::ranges::find_if(m_sights, [&](const auto& entry) {
        const Sight& other = entry.second;
        // It must have been missing for at least one whole frame; one seen in the last frame has
        // been replaced without a gap.
        return other.last < m_frame - 1 && other.path == sight.path && other.rect.overlaps(sight.rect);
    });
    return found != m_sights.end() ? found->second : sight;
}

void FlashWatch::note(const Sight& sight, const std::string& what, int frames) {
    const bool isFaint = sight.opacity < 0.4f; // it has only begun to come in
    const bool isMeant = sight.path.starts_with("Game/Board") || sight.path.ends_with("FingerTip/Ripple");
    if (frames > MostFrames || isFaint || isMeant) return;
    flashes.push_back(sight.path + " " + what + " for " + std::to_string(frames) + " frames at " +
                      std::to_string(Engine::Time::now()) + " s");
}

} // namespace Dunmere
