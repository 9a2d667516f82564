/*
 * Holds the animations of a piece as named fields and links each field to its text key, in both
 * directions. Entries() is the single table behind this: Find() goes through it from key to
 * animation, and KeyOf() from animation to key.
 */
#pragma once

#include "base/describe.h"

#include <array>
#include <string_view>

namespace Dunmere {

// One animation for each thing that can happen to a piece. The name of a field is its key.
template<class Animation> struct AnimationMap {
    // The only field that is not default-constructed, so Animation must be constructible from a
    // bool.
    Animation idle{true};
    Animation cascading, cascaded, matched, damaged, collected, cleared, replaced, detected, created, suggest;
    Animation startGlow, stopGlow, glowing;
    Animation trigger, triggerHalfDuration, triggered, activated, activatedLowPrio; // of boosters

    // Points into the map that made it, so an entry must not outlive that map or be used after it
    // has moved.
    struct Entry {
        std::string_view key;
        const Animation* animation;
    };
    // A new field needs a line here, a larger array size and a place in the describe list below.
    std::array<Entry, 19> Entries() const {
        return {{{"idle", &idle},
                 {"cascading", &cascading},
                 {"cascaded", &cascaded},
                 {"matched", &matched},
                 {"damaged", &damaged},
                 {"collected", &collected},
                 {"cleared", &cleared},
                 {"replaced", &replaced},
                 {"detected", &detected},
                 {"created", &created},
                 {"suggest", &suggest},
                 {"startGlow", &startGlow},
                 {"stopGlow", &stopGlow},
                 {"glowing", &glowing},
                 {"trigger", &trigger},
                 {"triggerHalfDuration", &triggerHalfDuration},
                 {"triggered", &triggered},
                 {"activated", &activated},
                 {"activatedLowPrio", &activatedLowPrio}}};
    }

    const Animation* Find(std::string_view key) const { // null for an unknown key
        for (const Entry& entry : Entries()) {
            if (entry.key == key) return entry.animation;
        }
        return nullptr;
    }
    // Compares addresses and not contents, so a copy of an animation has no key even when it
    // equals a field.
    std::string_view KeyOf(const Animation& animation) const { // empty for one that is not of this map
        for (const Entry& entry : Entries()) {
            if (entry.animation == &animation) return entry.key;
        }
        return {};
    }

    BOOST_DESCRIBE_CLASS(AnimationMap, (),
                         (idle, cascading, cascaded, matched, damaged, collected, cleared, replaced, detected, created,
                          suggest, startGlow, stopGlow, glowing, trigger, triggerHalfDuration, triggered, activated,
                          activatedLowPrio),
                         (), ())
};

} // namespace Dunmere
