/*
 * Drops lines above the level, adds to the others where they were written and hands them to the
 * listeners. On the main thread that happens before write returns; a line from another thread
 * waits in fromOthers, under the mutex, until tellFromOthers delivers it. The listeners and
 * isTelling have no lock, so they belong to the main thread.
 */
#include "engine/log/log.h"

#include "engine/loop/main_thread.h"
#include "engine/objects/object.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <vector>

namespace Engine::Log {

namespace {

// Owns its text, because a Line holds only views and the writer's string may be gone before
// delivery.
struct Kept {
    Type type;
    std::string text, trace;
};

struct {
    std::atomic<Type> level = Info;
    std::vector<Listener> listeners;
    bool isTelling = false;
    std::mutex mutex;
    std::vector<Kept> fromOthers; // threads
} state;

// With the level at Warning (2), Error (0) to Warning pass and Info (3) does not; Exception (4)
// would fail the comparison, so it is asked for first.
bool passes(Type type) { return type == Exception || type <= state.level; }

void tell(const Line& line) {
    // What a listener logs ends here; otherwise a listener that logs on each line would call
    // itself without end.
    if (state.isTelling) return;
    state.isTelling = true;
    // By index, because a listener may add or remove one.
    for (std::size_t i = 0; i < state.listeners.size(); ++i) {
        const Listener listener = state.listeners[i];
        try {
            listener(line);
        } catch (const std::exception& thrown) {
            std::fprintf(stderr, "A listener of the log failed: %s\n", thrown.what());
        }
    }
    state.isTelling = false;
}

void write(Type type, std::string_view text, const Ref<Object>& about, const Place& place) {
    if (!passes(type)) return;
    std::string trace = std::string(place.function) + " (" + place.file + ":" + std::to_string(place.line) + ")";
    if (!isMainThread()) {
        const std::lock_guard lock(state.mutex);
        state.fromOthers.push_back({type, std::string(text), std::move(trace)});
        return;
    }
    if (about) trace = about->name() + ": " + trace;
    tell({type, text, trace});
}

} // namespace

void info(std::string_view text, Ref<Object> about, Place place) { write(Info, text, about, place); }
void warning(std::string_view text, Ref<Object> about, Place place) { write(Warning, text, about, place); }
void error(std::string_view text, Ref<Object> about, Place place) { write(Error, text, about, place); }
void assertion(std::string_view text, Ref<Object> about, Place place) { write(Assert, text, about, place); }

void exception(const std::exception& thrown, Ref<Object> about, Place place) {
    write(Exception, thrown.what(), about, place);
}

void exception(Ref<Object> about, Place place) {
    try {
        // Throws again what is being caught, so this must run while an exception is handled;
        // elsewhere a bare throw ends the program.
        throw;
    } catch (const std::exception& thrown) {
        exception(thrown, about, place);
    } catch (...) {
        write(Exception, "Something that is no exception was thrown", about, place);
    }
}

void setLevel(Type highest) { state.level = highest; }
Type level() { return state.level; }

void addListener(Listener listener) { state.listeners.push_back(std::move(listener)); }
void removeListener(const Listener& listener) { std::erase(state.listeners, listener); }

void tellFromOthers() {
    std::vector<Kept> lines;
    {
        const std::lock_guard lock(state.mutex);
        // The lock ends before the listeners run, so slow ones do not hold up writing threads.
        lines.swap(state.fromOthers);
    }
    for (const Kept& line : lines) tell({line.type, line.text, line.trace});
}

} // namespace Engine::Log
