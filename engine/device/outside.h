#pragma once

#include "base/fields.h"
#include "engine/content/files.h"
#include "engine/log/log.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What the services of the device share. Only the engine includes this.
class Outside {
public:
    // Only a run with a window is a person's: no other opens a browser or depends on the machine's network.
    static bool isReal();
    static void setReal(bool isReal);

    // Services answer at the beginning of a frame, never inside the call that asks.
    static void answerLater(std::function<void()> answer, float seconds = 0);
    static void step(); // the frame does it

    // The device's own texts, in its language: see `content/resources/SystemTexts.json`.
    static std::string text(std::string_view key);

    // Adds to a list of what a service was asked, which must not grow for ever.
    template<class T> static void record(std::vector<T>& list, T entry) {
        if (list.size() >= 1000) list.erase(list.begin());
        list.push_back(std::move(entry));
    }
};

// What a service keeps between runs, in a file of its own: the app may delete its preferences, but not this.
template<class Record> class KeptByDevice : public Record {
public:
    explicit KeptByDevice(std::string_view file) : m_path(Folders::data() + '/' + std::string(file)) {
        try {
            if (const auto text = Files::read(m_path)) static_cast<Record&>(*this) = Base::fromJson<Record>(*text);
        } catch (const std::exception&) { // its text could quote the file
            Log::warning(m_path + " is damaged and begins anew");
        }
    }

    void save() const {
        if (!Files::write(m_path, Base::toJson<Record>(*this))) Log::warning(m_path + " cannot be written");
    }

private:
    const std::string m_path;
};

} // namespace Engine
