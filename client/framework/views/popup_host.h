#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/views/popup.h"

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Camera;
class UiRect;
} // namespace Engine

namespace Kesmar::UI {

// Makes popups from their templates and has the visible ones as a stack:
//     PopupHost::Show<MessagePopup>({{"title", "SHOP/title"}, {"OnConfirm", buy}});
// Of those on the stack only the topmost has a sorting of its own. Popups on the layer "CriticalPopup" keep theirs.
class PopupHost : public SingletonBehaviour<PopupHost, SingletonScopeGame> {
public:
    static constexpr std::string_view CriticalLayer = "CriticalPopup";

    // When these return, the popup is on the stack, has its content and has begun to appear. None without a template.
    static Engine::Ref<Popup> Show(const Engine::Class& type, ContentTable content = {}) {
        return Instance()->ShowPopup(type, std::move(content), true);
    }
    static Engine::Ref<Popup> Show(Engine::Ref<Popup> popup, ContentTable content = {}) { // another one of its type
        return Show(popup->type(), std::move(content));
    }
    template<class T> static Engine::Ref<T> Show(ContentTable content = {}) {
        return Engine::as<T>(Show(Engine::Class::of<T>(), std::move(content)));
    }
    template<class T, std::convertible_to<std::string> Text> static Engine::Ref<T> Show(const Text& message) {
        return Show<T>(ContentTable{{"message", message}});
    }
    template<class T> static Engine::Ref<T> Show(std::string title, std::string message) {
        return Show<T>(ContentTable{{"title", title}, {"message", message}});
    }

    // The same for a popup that stands by itself at the root of the scene.
    template<class T> static Engine::Ref<T> Instantiate(ContentTable content = {}) {
        return Engine::as<T>(Instance()->ShowPopup(Engine::Class::of<T>(), std::move(content), false));
    }
    template<class T, std::convertible_to<std::string> Text> static Engine::Ref<T> Instantiate(const Text& message) {
        return Instantiate<T>(ContentTable{{"message", message}});
    }

    // The lowest one that is a T or derived from it.
    template<class T> static Engine::Ref<T> Get() {
        for (const auto& popup : Stack()) {
            if (const auto found = Engine::as<T>(popup)) return found;
        }
        return nullptr;
    }
    template<class T> static Engine::Ref<T> GetOrShow(ContentTable content = {}) {
        const auto open = Get<T>();
        return open ? open : Show<T>(std::move(content));
    }
    template<class T> static bool IsOpen() { return IsOpen(Engine::Class::of<T>()); } // exactly a T

    static bool Empty() { return Stack().empty(); }
    static int PopupCount() { return int(Stack().size()); }
    static Engine::Ref<Popup> TopmostPopup() { return Empty() ? nullptr : Stack().back(); }
    static bool Blocking(); // whether any visible popup blocks

    // Destroys all of them now: nothing disappears slowly, no close action runs and no signal tells of it.
    static void CloseAll();

    Engine::Ref<Popup> ShowPopup(const Engine::Class& type, ContentTable content, bool parentIntoStack);
    void PopupClosed(Engine::Ref<Popup> popup);
    const std::vector<Engine::Ref<Popup>>& GetAllOpen() const { return m_visiblePopups; }

    void SetCamera(Engine::Ref<Engine::Camera> camera);
    Engine::Ref<Engine::Camera> Camera() const;
    void ResetCamera(); // that of the scene's interface, else the main one

    void Validate() const;
    static void PrintVisiblePopups();
    static void PrintPopupNames();
    static void PrintState(); // of the popups, and which buttons a finger can reach

    void OnAwake() override;
    void OnStart() override { ResetCamera(); }

private:
    static std::vector<Engine::Ref<Popup>>& Stack(); // without those that somebody else has destroyed
    static bool IsOpen(const Engine::Class& type);
    Task CoSetSorting(Engine::Ref<Engine::Canvas> canvas);

    SortingSettings m_sorting;
    std::vector<Engine::Ref<Popup>> m_popupBlueprints;
    Engine::Ref<Engine::UiRect> m_transform;
    std::vector<Engine::Ref<Popup>> m_visiblePopups; // the topmost last

    BOOST_DESCRIBE_CLASS(PopupHost, (Behaviour), (), (), (m_sorting, m_popupBlueprints))
};

template<class T> void Popup::Queue(ContentTable content) {
    onClose.push_back([content = std::move(content)] { PopupHost::Show<T>(content); });
}

} // namespace Kesmar::UI
