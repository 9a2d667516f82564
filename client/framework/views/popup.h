#pragma once

#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"
#include "engine/interface/button.h"

#include <functional>
#include <vector>

namespace Engine {
class Canvas;
} // namespace Engine

namespace Kesmar::UI {

class PopupHost;

// Base of every dialogue. The host shows it; it appears, is idle, and closes itself or is closed.
class Popup : public UIView, public Engine::PressGate, public Engine::DragHandler {
public:
    enum class State : int { Appearing = 0, Idle = 1, Disappearing = 2 };

    // Run in order when the popup has left the stack. One may add others.
    std::vector<std::function<void()>> onClose;
    Engine::Ref<Engine::Canvas> canvas; // none for a tooltip

    bool Blocking() const { return m_blocking; }
    bool IsTooltip() const { return m_isTooltip; }
    bool IsAppearing() const { return m_state == State::Appearing; }
    bool IsDisappearing() const { return m_state == State::Disappearing; }
    bool IsCovered() const; // by another popup

    virtual void Init(Engine::Ref<PopupHost> host, ContentTable content);
    virtual Task CoAppear(); // an override calls OnAppeared at its end
    virtual void OnAppeared();
    virtual void OnDisappearing();
    virtual Task CoDisappear(); // an override calls OnDisappeared at its end
    virtual void OnDisappeared();
    virtual void Close();

    bool letsPressesThrough() const override { return m_isSeen; }
    void drag(const Engine::PointerEvent&) override {} // a swipe was meant for the board, and must press no button

    void SetButtonComponentsEnabled(bool enabled);
    template<class T> void Queue(ContentTable content = {}); // shows a T when this one has closed: popup_host.h

protected:
    // For popups whose content may ask for another place: "overrideSortingLayer" and "sortingOrder".
    void ApplyContentSorting();
    Engine::Ref<Engine::Button> CloseButton() const { return m_closeBtn; }

    bool m_blocking = true;

private:
    Task CoBeSeen();

    Engine::Ref<Engine::Button> m_closeBtn;
    bool m_isTooltip = false;
    Engine::Ref<PopupHost> m_host;
    State m_state = State::Appearing;
    bool m_isSeen = false;

    BOOST_DESCRIBE_CLASS(Popup, (UIView), (Close), (m_blocking), (m_closeBtn, m_isTooltip))
};

} // namespace Kesmar::UI
