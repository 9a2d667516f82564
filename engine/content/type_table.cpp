/*
 * Keeps the table from type names to classes and calls described functions by name. addTypes fills
 * the table and gives each class its description, which call needs to find a function; until then
 * a type is unknown to files. StoredCalls::run sends the calls of an event through call, and the
 * conversions at the end turn an Argument into a parameter or throw.
 */
#include "engine/content/type_table.h"

#include "base/text.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Engine {

// The keys are views and own no text, so the names in the classes must last as long as this table.
static PerRun<std::unordered_map<std::string_view, const Class*>> types;

void addTypes(const Types& table) {
    for (const Types* part : table.tables) addTypes(*part);
    for (const TypeEntry& entry : table.entries) {
        entry.type.description = &entry.description();
        // emplace keeps what is there, so the first class under a name stays.
        types->emplace(entry.type.name, &entry.type);
    }
}

const Class* findType(std::string_view name) {
    const auto found = types->find(name);
    return found == types->end() ? nullptr : found->second;
}

const Description::Function* Description::find(std::string_view function) const {
    // Functions of base classes come first, so searching from the back lets a derived class win.
    const auto found = std::find_if(functions.rbegin(), functions.rend(),
                                    [&](const Function& candidate) { return candidate.name == function; });
    return found == functions.rend() ? nullptr : &*found;
}

bool call(Ref<Object> object, std::string_view function, const Argument& argument) {
    if (const auto whole = as<SceneObject>(object)) {
        const auto components = whole->getAll<Component>();
        // Stops at the first component that has the function; the others are not called.
        return std::any_of(components.begin(), components.end(),
                           [&](const Ref<Component>& part) { return part && call(part, function, argument); });
    }
    const Description* description = object->type().description;
    const Description::Function* found = description ? description->find(function) : nullptr;
    if (!found) return false;
    const KeepAlive<Object> alive = object;
    found->call(object.get(), argument);
    return true;
}

void StoredCalls::run(const Argument& brought) const {
    const std::vector<Call> now = calls; // the object that holds them may be destroyed by one
    for (const Call& stored : now) {
        // Skips targets that are gone, also those that an earlier call of this run has destroyed.
        if (!stored.target) continue;
        guarded(
            [&] {
                // Index 0 is the empty state, so a stored false or 0 still counts as stored. If
                // the event brings 5, a call with the stored text "a" gets "a", and one without
                // gets 5.
                const bool isStored = stored.argument.index() != 0;
                if (!call(stored.target, stored.call, isStored ? stored.argument : brought)) {
                    Log::error(stored.target->name() + " has no described function " + stored.call, stored.target);
                }
            },
            stored.target);
    }
}

[[noreturn]] static void refuse(const char* wanted) {
    throw std::invalid_argument(std::string("The function needs ") + wanted + " as its argument");
}

// Takes only a real flag; a number such as 1 is refused.
bool toFlag(const Argument& argument) {
    if (const bool* flag = std::get_if<bool>(&argument)) return *flag;
    refuse("a flag");
}

double toNumber(const Argument& argument) {
    // Whole numbers beyond 2 to the power of 53 may be rounded here.
    if (const auto* integer = std::get_if<std::int64_t>(&argument)) return double(*integer);
    if (const double* real = std::get_if<double>(&argument)) return *real;
    refuse("a number");
}

std::string toText(const Argument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    refuse("a text");
}

} // namespace Engine
