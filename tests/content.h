#pragma once

#include "base/fields.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <vector>

// The files that game and tests share. Paths begin behind `content/`: "configuration/static.json".
namespace Content {

inline std::string ReadFile(const std::string& path) {
    std::ifstream file("content/" + path, std::ios::binary);
    if (!file) throw std::runtime_error("Cannot read content/" + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The path of the first member that the type does not have. Readers ignore such a member, so nobody else would notice
// a name that is spelled wrongly.
inline std::optional<std::string> FindUnknownMember(const Base::Type& type, Base::JsonView json) {
    if (json.isNull()) return {};
    if (type.kind == Base::Kind::Holder)
        return FindUnknownMember(*type.holder->classes[type.holder->index(json)], json);
    for (const Base::JsonView item : json) {
        const Base::Type* inner = nullptr;
        if (type.kind == Base::Kind::Record) {
            const Base::Field* field = type.record().find(item.key());
            if (!field) return item.path();
            inner = field->type;
        } else if (type.kind == Base::Kind::List) {
            inner = type.list->element;
        } else if (type.kind == Base::Kind::Map) {
            inner = type.map->value;
        }
        if (!inner) continue;
        if (auto unknown = FindUnknownMember(*inner, item)) return unknown;
    }
    return {};
}

// Throws for a file that has a member too many, too.
template<class T> T Read(const std::string& path) {
    const std::string text = ReadFile(path);
    const Base::JsonDocument document(text);
    if (const auto unknown = FindUnknownMember(Base::typeOf<T>, document.root()))
        throw std::runtime_error("content/" + path + ": unknown member " + *unknown);
    T value{};
    Base::read(value, document.root());
    return value;
}

// The names of all levels, which are their paths, in the order of play.
inline std::vector<std::string> LevelOrder() { return Read<std::vector<std::string>>("levels/order.json"); }

// As the player sees it, of "saga/15".
inline int LevelNumber(const std::string& level) {
    const std::vector<std::string> order = LevelOrder();
    const auto found = std::find(order.begin(), order.end(), "levels/" + level + ".json");
    if (found == order.end()) throw std::runtime_error("There is no level " + level);
    return int(found - order.begin()) + 1;
}

} // namespace Content
