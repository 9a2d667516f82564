#pragma once

#include "base/callback.h"
#include "engine/objects/ref.h"

#include <exception>
#include <string>
#include <string_view>

// The log of the engine and of the game. Lines from other threads reach the listeners in the next frame.
namespace Engine::Log {

enum Type : int { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 };

// Where a line of the log was written.
struct Place {
    Place(const char* file = __builtin_FILE(), const char* function = __builtin_FUNCTION(), int line = __builtin_LINE())
        : file(file), function(function), line(line) {}
    const char* file;
    const char* function;
    int line;
};

// A line may name the object that it is about.
void info(std::string_view text, Ref<Object> about = {}, Place place = Place());
void warning(std::string_view text, Ref<Object> about = {}, Place place = Place());
void error(std::string_view text, Ref<Object> about = {}, Place place = Place());
void assertion(std::string_view text, Ref<Object> about = {}, Place place = Place());
// The text of what is being caught.
void exception(Ref<Object> about = {}, Place place = Place());
void exception(const std::exception& thrown, Ref<Object> about = {}, Place place = Place());

// Lines of a higher number are dropped, except exceptions, which always pass.
void setLevel(Type highest);
Type level();

// A listener gets each line inside the call that writes it, on the main thread. What it logs or throws itself does not
// reach the listeners.
struct Line {
    Type type;
    std::string_view text;
    std::string_view trace; // where it comes from
};
using Listener = Base::Callback<void(const Line&)>;
void addListener(Listener listener);
void removeListener(const Listener& listener);

void tellFromOthers(); // what other threads have written; the frame does it

} // namespace Engine::Log

namespace Engine {

// Runs the function. What it throws ends it and becomes a line in the log.
template<class Function> void guarded(Function&& function, Ref<Object> about = {}) {
    try {
        function();
    } catch (...) {
        Log::exception(about);
    }
}

} // namespace Engine
