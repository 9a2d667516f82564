#pragma once

#include "engine/interface/button.h"
#include "engine/loop/routine.h"

#include <functional>
#include <string>
#include <string_view>

namespace Engine {

// Something that the device, not the app, shows over any scene: a dialog, the store's sheet, an advert. While one is
// open the app gets no touch and no key, and the newest one is pressed whatever the scene's event system does.
// The templates lie in `content/templates/system/`.
class SystemSheet final : public Component, public PressGate {
public:
    static Ref<SystemSheet> open(std::string_view name); // none, with an error in the log, when there is no template
    void close();

    // The parts are named by their paths in the template.
    Ref<SceneObject> part(std::string_view path) const;
    void setText(std::string_view path, std::string text);              // a part without text is hidden
    void onPress(std::string_view path, std::function<void()> pressed); // a press also closes the sheet
    void setButton(std::string_view path, std::string label, std::function<void()> pressed); // both
    void setBackButton(std::string_view path) { m_backButton = part(path)->get<Button>(); }

    std::function<void()> eachFrame;

    void update() override;
    bool letsPressesThrough() const override { return m_isSeen; }

    static void step(); // the frame does it

private:
    static void play(const std::string& sound);
    Routine beSeen();
    Ref<Button> buttonAt(Vector2 point) const;
    void hold(Ref<Button> button);

    Ref<Button> m_backButton;              // what the back key presses
    std::string m_openSound, m_pressSound; // events; without a name it is silent
    Ref<Button> m_held;
    bool m_isSeen = false;

    BOOST_DESCRIBE_CLASS(SystemSheet, (Component), (), (), (m_backButton, m_openSound, m_pressSound))
};

} // namespace Engine
