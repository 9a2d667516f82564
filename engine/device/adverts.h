#pragma once

#include "base/callback.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Pretends to be a network of adverts: it has one poster, which it shows over the whole screen.
class Adverts {
public:
    enum class Kind { Poster, Video }; // a video is the poster with a bar that runs for `VideoSeconds`
    enum class Result {
        Closed,  // a poster, or a video before its end
        Watched, // a video to its end
        Failed
    };
    struct Advert {
        std::string placement;
        Kind kind = Kind::Poster;
    };
    static constexpr float VideoSeconds = 5;

    static bool isAvailable();
    static bool isShown(); // from `show` until its end has been told

    // False when there is no advert or one is shown already. Otherwise `ended` comes exactly once, in a later frame.
    static bool show(Advert advert, Base::Callback<void(Result)> ended);
    static void hide(); // as the player's close button does

    // For tests. An advert that the script does not answer is shown: its button is "Advert/Close".
    using Script = std::function<std::optional<Result>(const Advert&)>;
    static void setScript(Script script);
    static void setAvailable(bool available);
    static const std::vector<Advert>& shown();
};

} // namespace Engine
