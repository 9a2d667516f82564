/*
 * Plays a purchase through to its answer, which comes from the script or from a button on a sheet;
 * with no store or no sheet it fails. Each way runs a closure made by `answering`, which hands the
 * answer to `Outside` for a later step.
 */
#include "engine/device/store.h"

#include "base/pack/crypto.h"
#include "engine/device/outside.h"
#include "engine/device/system_sheet.h"
#include "engine/loop/per_run.h"

namespace Engine {

namespace {
struct StoreState {
    bool isAvailable = true, offersFaults = false;
    Store::Script script;
    std::vector<Store::Offer> asked;
};
PerRun<StoreState> store;
} // namespace

void Store::purchase(Offer offer, Base::Callback<void(const Purchase&)> answered) {
    // Noted before the checks, so `asked` also holds offers that fail at once.
    Outside::record(store->asked, offer);
    const auto answering = [answered](Outcome outcome, float seconds = 0) {
        // A closure serves both a button and, when called on the spot, an immediate outcome. The
        // transaction id is drawn only when it runs: 16 random bytes, so 32 digits.
        return [=] {
            Purchase purchase{outcome};
            if (outcome == Outcome::Bought) purchase.transactionId = Base::Pack::hex(Base::Pack::randomBytes(16));
            Outside::answerLater([answered, purchase] { answered(purchase); }, seconds);
        };
    };

    if (!isAvailable()) return answering(Outcome::Failed)();
    if (const auto scripted = store->script ? store->script(offer) : std::nullopt) {
        return answering(scripted->outcome, scripted->seconds)();
    }
    const Ref<SystemSheet> sheet = SystemSheet::open("StoreSheet");
    if (!sheet) return answering(Outcome::Failed)();
    sheet->setText("Panel/Title", offer.title);
    sheet->setText("Panel/Price", offer.price);
    sheet->setText("Panel/Text", Outside::text("pretendPurchase"));
    sheet->setButton("Panel/Buttons/Buy", Outside::text("buy"), answering(Outcome::Bought));
    sheet->setButton("Panel/Buttons/Cancel", Outside::text("cancel"), answering(Outcome::Canceled));
    sheet->setButton("Panel/Faults/Fail", "Fail", answering(Outcome::Failed));
    // Pressed at real second 100, this answers in the first step from second 110 on, though the
    // sheet closes at the press.
    sheet->setButton("Panel/Faults/Slow", "Slow", answering(Outcome::Bought, SlowSeconds));
    sheet->part("Panel/Faults")->setActive(store->offersFaults);
}

bool Store::isAvailable() { return store->isAvailable; }
void Store::setOffersFaults(bool offers) { store->offersFaults = offers; }
void Store::setScript(Script script) { store->script = std::move(script); }
void Store::setAvailable(bool available) { store->isAvailable = available; }
const std::vector<Store::Offer>& Store::asked() { return store->asked; }

} // namespace Engine
