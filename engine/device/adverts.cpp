/*
 * Plays a pretend advert on a system sheet and tells the caller how it ended. `show` lets the
 * script give the result or, without one, opens the sheet; both ways end in the same local
 * function, which drops the close button at once and leaves the rest to `Outside::answerLater`.
 * `hide` presses the button that `show` has stored in the state of the run.
 */
#include "engine/device/adverts.h"

#include "engine/device/outside.h"
#include "engine/device/system_sheet.h"
#include "engine/interface/image.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Engine {

namespace {
struct AdvertsState {
    bool isAvailable = true, isShown = false;
    Ref<Button> close; // of the one on the screen
    Adverts::Script script;
    std::vector<Adverts::Advert> shown;
};
PerRun<AdvertsState> adverts;
} // namespace

bool Adverts::show(Advert advert, Base::Callback<void(Result)> ended) {
    if (!isAvailable() || isShown()) return false;
    const auto end = [ended](Result result) {
        adverts->close = nullptr;
        Outside::answerLater([ended, result] {
            // Cleared before the callback, so that `ended` may itself show the next advert.
            adverts->isShown = false;
            ended(result);
        });
    };

    if (const auto scripted = adverts->script ? adverts->script(advert) : std::nullopt) {
        end(*scripted);
    } else {
        const Ref<SystemSheet> sheet = SystemSheet::open("Advert");
        // Returns before `isShown` is set or anything is recorded, so a later call can try again.
        if (!sheet) return false;
        sheet->setText("Poster/Slogan", Outside::text("advertSlogan"));
        sheet->setText("Note", Outside::text("pretendAdvert"));

        const bool isVideo = advert.kind == Kind::Video;
        // The share of the video that has run: 0.4 after 2 of the 5 seconds. `min` holds it at
        // exactly 1 from the end on, which the comparison in the close handler needs.
        const auto watched = [start = Time::unscaledNow()] {
            return std::min(1.f, float(Time::unscaledNow() - start) / VideoSeconds);
        };
        sheet->part("Bar")->setActive(isVideo);
        sheet->eachFrame = [watched, bar = sheet->part("Bar/Fill")->get<Image>()] { bar->setFillAmount(watched()); };
        sheet->onPress("Close", [=] { end(isVideo && watched() == 1 ? Result::Watched : Result::Closed); });
        adverts->close = sheet->part("Close")->get<Button>();
    }
    // A scripted result has already been handed to `end` here. That works because the flag is
    // cleared in the later answer, not inside `end`.
    adverts->isShown = true;
    Outside::record(adverts->shown, std::move(advert));
    return true;
}

void Adverts::hide() {
    // Works on a copy, as the press sets `adverts->close` to null.
    if (const Ref<Button> close = adverts->close) close->submit();
}

bool Adverts::isAvailable() { return adverts->isAvailable; }
bool Adverts::isShown() { return adverts->isShown; }
void Adverts::setScript(Script script) { adverts->script = std::move(script); }
void Adverts::setAvailable(bool available) { adverts->isAvailable = available; }
const std::vector<Adverts::Advert>& Adverts::shown() { return adverts->shown; }

} // namespace Engine
