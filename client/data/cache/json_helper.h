/*
 * Writes a value as an indented JSON file and reads it back, one whole file per call.
 */
#pragma once

#include "base/fields.h"
#include "engine/content/files.h"

#include <stdexcept>
#include <string>

// Files that hold one JSON value. What goes wrong is thrown.
class JsonHelper {
public:
    template<class T> static void Serialize(const std::string& path, const T& value) {
        if (!Engine::Files::write(path, Base::toJson(value, {.indented = true}))) {
            throw std::runtime_error("Cannot write " + path);
        }
    }
    template<class T> static T Deserialize(const std::string& path) {
        const auto text = Engine::Files::read(path);
        if (!text) throw std::runtime_error("Cannot read " + path);
        // Malformed text throws Base::JsonError, unlike the runtime_error for an unreadable file.
        return Base::fromJson<T>(*text);
    }
};
