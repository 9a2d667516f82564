/*
 * Leads a popup through its states: Init sets the content and starts CoAppear, OnAppeared makes it
 * idle, and Close starts CoDisappear, which ends in OnDisappeared. Buttons work only in between,
 * as they are switched off at both ends. OnDisappeared destroys the object, tells the host and
 * then runs the close actions.
 */
#include "client/framework/views/popup.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "engine/interface/afterimage.h"

namespace Kesmar::UI {

void Popup::Init(Engine::Ref<PopupHost> host, ContentTable content) {
    m_host = host;
    SetContent(std::move(content));
    if (!exists()) return; // its content has closed all popups
    SetButtonComponentsEnabled(false);
    m_state = State::Appearing;
    RunCoroutine(object(), CoBeSeen());
    RunCoroutine(host->object(), CoAppear());
    if (!m_closeBtn) return;
    // Emptied first, so that one press calls Close once even after a second Init.
    m_closeBtn->click.removeAll();
    m_closeBtn->click.add(Base::Callback<void()>::of<&Popup::Close>(this));
}

bool Popup::IsCovered() const { return PopupHost::TopmostPopup().get() != this; }

Task Popup::CoBeSeen() {
    co_yield nullptr; // the frame that makes it may take long, and shows it only at its end
    co_yield Co::WaitRealtime(SecondsUntilSeen);
    m_isSeen = true;
}

Task Popup::CoAppear() {
    OnAppeared();
    co_return;
}

// It may have been closed, or destroyed, while it appeared.
void Popup::OnAppeared() {
    if (!exists() || m_state != State::Appearing) return;
    m_state = State::Idle;
    SetButtonComponentsEnabled(true);
}

void Popup::OnDisappearing() {
    m_state = State::Disappearing;
    SetButtonComponentsEnabled(false);
}

Task Popup::CoDisappear() {
    OnDisappeared();
    co_return;
}

void Popup::OnDisappeared() {
    if (canvas) Engine::Afterimage::leave(*canvas);
    Engine::destroy(object());
    if (m_host) m_host->PopupClosed(this);
    // The host has taken this popup off the stack by now, so an action can show the next one. Size
    // is read anew on each round: if the only action adds a second, that runs too. The action is
    // copied, since adding may move the vector's elements while it runs.
    for (std::size_t i = 0; i < onClose.size(); ++i) {
        const auto action = onClose[i]; // it may add others
        action();
    }
}

void Popup::Close() {
    // A second Close while it disappears does nothing, so the close actions do not run twice.
    if (!exists() || m_state == State::Disappearing) return;
    OnDisappearing();
    // An inactive object skips CoDisappear and is gone at once.
    if (object()->isActive()) {
        RunCoroutine(object(), CoDisappear());
    } else {
        OnDisappeared();
    }
}

void Popup::SetButtonComponentsEnabled(bool enabled) {
    for (const auto& button : getAllInChildren<Engine::Button>()) button->setEnabled(enabled);
}

void Popup::ApplyContentSorting() {
    const auto layer = GetContent<std::string>("overrideSortingLayer");
    if (layer.empty() || !canvas) return;
    canvas->setOwnSorting(true);
    canvas->setSortingLayer(layer);
    canvas->setSortingOrder(GetContentValue("sortingOrder", 0));
}

} // namespace Kesmar::UI
