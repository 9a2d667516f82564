#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"

// The windows of the pretend help desk, above all popups. The button layer shows its answer and leads to the main
// window, from which a request is sent.
class HelpDeskUI : public Kesmar::UI::UIView {
public:
    void OnAwake() override;

    bool ShowsButtonLayer() const { return m_buttonLayer->isActive(); }
    bool ShowsMainWindow() const { return m_mainWindowLayer->isActive(); }
    void ShowButtonLayer(); // the answers count as seen
    void ShowMainWindow() { m_mainWindowLayer->setActive(true); }
    void HideMainWindow() { m_mainWindowLayer->setActive(false); }
    void Hide();

    void SendRequest();
    void CloseHelpDeskMenu();

private:
    Ref<Engine::SceneObject> m_buttonLayer, m_mainWindowLayer;

    BOOST_DESCRIBE_CLASS(HelpDeskUI, (Kesmar::UI::UIView),
                         (ShowMainWindow, HideMainWindow, SendRequest, CloseHelpDeskMenu), (),
                         (m_buttonLayer, m_mainWindowLayer))
};
