#pragma once

#include "core/board/runtime/generic_list.h"

#include <string>

namespace Core::GameShared {

// Where managers and operations tell what they do. This one keeps silent; hosts derive their own.
class MetaGameLogger {
public:
    virtual ~MetaGameLogger() = default;

    virtual void Log(const std::string&) {}
    virtual void LogWarning(const std::string&) {}
    virtual void LogError(const std::string&) {}
    virtual void LogCollection(const std::string& /*title*/, const GenericList<std::string>& /*items*/) {}

    // The same for records, or shared ones, that have a text form.
    template<class T> void LogCollection(const std::string& title, const GenericList<T>& items) {
        GenericList<std::string> texts;
        for (const T& item : items) {
            if constexpr (requires { item->ToString(); }) {
                texts.Add(item->ToString());
            } else {
                texts.Add(item.ToString());
            }
        }
        LogCollection(title, texts);
    }
};

} // namespace Core::GameShared
