#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/interface/graphic.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"

#include <vector>

namespace Kesmar {

class CullTarget;

// On a scroll view or in its content: hides the entries of a long list that are out of sight.
class ScrollViewCulling : public Behaviour {
public:
    const Engine::Ref<Engine::ScrollView>& ScrollView() const { return m_scrollView; }

    void Register(Engine::Ref<CullTarget> target);
    void Unregister(Engine::Ref<CullTarget> target);
    void Refresh(); // at once, when the entries have changed

    void CheckCulling(Engine::Vector2 position); // later in this frame, or in the next one
    void CheckCulling(bool forceLayout);

    void OnStart() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    using Listener = Base::Callback<void(Engine::Vector2)>;
    Listener OnScrolled();

    Engine::Ref<Engine::UiRect> m_transform;
    Engine::Ref<Engine::ScrollView> m_scrollView;
    bool m_shouldUpdate = false;
    std::vector<Engine::Ref<CullTarget>> m_cullTargets;
    std::vector<Engine::Ref<Engine::LayoutController>> m_layoutControllers;

    BOOST_DESCRIBE_CLASS(ScrollViewCulling, (Behaviour), (), (), ())
};

// An entry of such a list.
class CullTarget : public Behaviour {
public:
    enum class Mode { DisableGraphic, DisableObject };
    BOOST_DESCRIBE_NESTED_ENUM(Mode, DisableGraphic, DisableObject)

    void CheckCulling();

    // Where a rectangle lies in the viewport, which reaches from 0 to 1. The y axis points down.
    Engine::Rect RectTransformToViewportSpace(const Engine::UiRect& rect) const;

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void FindCulling();

    Mode m_mode = Mode::DisableGraphic;
    Engine::Ref<ScrollViewCulling> m_culling;
    Engine::Ref<Engine::UiRect> m_transform;
    Engine::Ref<Engine::Graphic> m_graphic;

    BOOST_DESCRIBE_CLASS(CullTarget, (Behaviour), (), (), (m_mode))
};

} // namespace Kesmar
