#pragma once

#include "base/callback.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Pretends to be the device's store. Its sheet says that no real money is charged.
class Store {
public:
    struct Offer {
        std::string productId;
        std::string title, price; // as the player reads them
    };
    enum class Outcome { Bought, Canceled, Failed };
    struct Purchase {
        Outcome outcome = Outcome::Failed;
        std::string transactionId{}; // of one that was bought; never the same twice
    };

    static bool isAvailable();

    // Shows the sheet. Exactly one answer comes, in a later frame.
    static void purchase(Offer offer, Base::Callback<void(const Purchase&)> answered);

    // For developers the sheet also has "Fail", and "Slow", which buys after `SlowSeconds`.
    static void setOffersFaults(bool offers);
    static constexpr float SlowSeconds = 10;

    // For tests. An offer that the script does not answer is shown: its buttons are "StoreSheet/Panel/Buttons/Buy" and
    // "StoreSheet/Panel/Buttons/Cancel".
    struct Scripted {
        Outcome outcome = Outcome::Bought;
        float seconds = 0; // until the answer
    };
    using Script = std::function<std::optional<Scripted>(const Offer&)>;
    static void setScript(Script script);
    static void setAvailable(bool available); // without a store every purchase fails
    static const std::vector<Offer>& asked();
};

} // namespace Engine
