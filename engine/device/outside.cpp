/*
 * Queues the answers that the device's services owe and gives each one in a frame's `step` once
 * its time has come, counted in real seconds. `answerLater` only adds to the queue, so a callback
 * must own whatever it uses. `text` looks up the device's own texts by language.
 */
#include "engine/device/outside.h"

#include "engine/content/resources.h"
#include "engine/device/device.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <map>
#include <utility>

namespace Engine {

namespace {

struct OutsideState {
    struct Answer {
        std::function<void()> give;
        double due;
    };
    bool isReal = false;
    std::vector<Answer> answers;
};
PerRun<OutsideState> outside;

struct SystemTexts {
    using Texts = std::map<std::string, std::string, std::less<>>;
    std::map<std::string, Texts> byLanguage =
        Base::fromJson<std::map<std::string, Texts>>(Resources::text("SystemTexts").value_or("{}"));
};
PerRun<SystemTexts> systemTexts;

} // namespace

bool Outside::isReal() { return outside->isReal; }
void Outside::setReal(bool isReal) { outside->isReal = isReal; }

void Outside::answerLater(std::function<void()> answer, float seconds) {
    outside->answers.push_back({std::move(answer), Time::real() + double(seconds)});
}

void Outside::step() {
    // The list is swapped for an empty one first, so a callback may call `answerLater` while the
    // loop runs: its answer waits for the next step.
    for (OutsideState::Answer& answer : std::exchange(outside->answers, {})) {
        if (answer.due <= Time::real()) {
            guarded(answer.give);
        } else {
            outside->answers.push_back(std::move(answer));
        }
    }
}

std::string Outside::text(std::string_view key) {
    for (const std::string& language : {device().language, std::string("en")}) {
        // An unknown language gets an empty map here, so the search goes on to "en" and at last
        // gives the key itself.
        const SystemTexts::Texts& texts = systemTexts->byLanguage[language];
        if (const auto found = texts.find(key); found != texts.end()) return found->second;
    }
    return std::string(key);
}

} // namespace Engine
