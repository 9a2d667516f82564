#pragma once

#include "base/fields.h"
#include "server/exchange.h"
#include "server/served_folder.h"

#include <map>
#include <stdexcept>
#include <string>

// The files of content/server/, which are read and checked once, at the start.
namespace Server {

inline void Require(bool holds, const std::string& field, const std::string& reason) {
    if (!holds) throw std::invalid_argument(field + ": " + reason);
}

// `check` looks at the record with `Require`. What is thrown names file and field.
template<class Record, class Check>
Record ReadDataFile(const ServedFolder& folder, const std::string& name, Check check) {
    try {
        const auto file = folder.Read(name);
        if (!file) throw std::runtime_error("It cannot be read");
        Record record = Base::fromJson<Record>(file->bytes);
        check(record);
        return record;
    } catch (const std::exception& error) {
        throw std::runtime_error(folder.Path() + "/" + name + ": " + error.what());
    }
}

// By language. English must be among them, and stands in for those that are not.
template<class T> using Translated = std::map<std::string, T>;
inline constexpr const char* FallbackLanguage = "en";

template<class T> const auto& InLanguageOf(const std::string& locale, const Translated<T>& translated) {
    const auto found = translated.find(LanguageOf(locale));
    return *(found != translated.end() ? found : translated.find(FallbackLanguage));
}

} // namespace Server
