#pragma once

#include "client/framework/views/popup.h"

#include <string>

namespace Dunmere {

// Turns while the game waits. What it waits for is shown only in builds with cheats.
class SpinnerPopup : public Kesmar::UI::Popup {
public:
    void SetMessage(const std::string& message); // never throws: a failure must not stop the wait

    void OnAwake() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override;

private:
    BOOST_DESCRIBE_CLASS(SpinnerPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Dunmere
