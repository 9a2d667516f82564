/*
 * Gives each object an entry and a fresh id in one table, by which a Ref tells whether its object
 * still exists. Construction takes an entry, `end` clears it so that every Ref tests as none, and
 * `release` frees the memory once the last keeper is gone. The cast look-up behind `as` remembers
 * one offset for each class.
 */
#include "engine/objects/object.h"

#include <limits>
#include <vector>

namespace Engine {

namespace {

// Entry 0 is nobody's, so that a Ref that was never set needs no test of its own.
struct Table {
    std::vector<Life::Entry> entries{Life::nobody};
    std::vector<std::uint32_t> unused;
    int lastId = 0;
};
Table& table() {
    static Table made;
    return made;
}

Life::Name take() {
    Table& lives = table();
    if (lives.unused.empty()) {
        // The first object gets entry 1 with id 1; if it ends, the next reuses entry 1 with id 2,
        // so old Refs stay none.
        lives.unused.push_back(std::uint32_t(lives.entries.size()));
        lives.entries.emplace_back();
        // Growing may have moved the vector.
        Life::entries = lives.entries.data();
    }
    const std::uint32_t entry = lives.unused.back();
    lives.unused.pop_back();
    lives.entries[entry] = {++lives.lastId, 0};
    return {entry, lives.lastId};
}

} // namespace

void Life::throwGone(std::string_view type) { throw Gone("The " + std::string(type) + " no longer exists"); }

Object::Object() : m_life(take()), m_class(&Class::of<Object>()) { ++s_count; }

Object::~Object() {
    end();
    --s_count;
}

void Object::end() {
    // The destructor ends the object again; a second pass would list its entry as unused twice,
    // and two objects would share it.
    if (!exists()) return;
    table().entries[m_life.entry] = {};
    table().unused.push_back(m_life.entry);
}

void Object::release() {
    if (--m_keepers == 0) delete this;
}

void* Class::Casts::find(Object* object, void* (*cast)(Object*)) {
    if (!object) return nullptr;
    // Two values that no real offset takes, since 0 is a valid one.
    constexpr std::ptrdiff_t Unknown = std::numeric_limits<std::ptrdiff_t>::min(), None = Unknown + 1;
    const auto index = std::size_t(object->type().index);
    if (index >= m_offsets.size()) m_offsets.resize(index + 1, Unknown);
    std::ptrdiff_t& offset = m_offsets[index];
    if (offset == Unknown) {
        const void* found = cast(object);
        offset = found ? static_cast<const char*>(found) - reinterpret_cast<const char*>(object) : None;
    }
    return offset == None ? nullptr : reinterpret_cast<char*>(object) + offset;
}

} // namespace Engine
