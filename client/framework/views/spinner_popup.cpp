#include "client/framework/views/spinner_popup.h"

#include "client/framework/platform/build_info.h"
#include "engine/interface/canvas.h"

namespace Dunmere {

void SpinnerPopup::OnAwake() {
    Popup::OnAwake();
    const BuildInfo* build = BuildInfo::Get();
    const auto message = FindTag("message");
    if (message && build && !build->cheats) message->object()->setActive(false);
}

void SpinnerPopup::SetMessage(const std::string& message) {
    try {
        SetTagContent("message", message);
    } catch (const std::exception&) {
        // The message is for developers only: whoever shows the spinner goes on without it.
    }
}

void SpinnerPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    ApplyContentSorting();
    const auto layer = GetContent<std::string>("overrideSortingLayer");
    if (canvas && !layer.empty() && canvas->sortingLayer() != layer) canvas->setOwnSorting(false); // no such layer
}

} // namespace Dunmere
