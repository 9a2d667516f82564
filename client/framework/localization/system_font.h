#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/text/text.h"

namespace Kesmar {

// Gives the plain text on its object the font of the device.
class SystemFont : public Behaviour {
public:
    void OnAwake() override { get<Engine::Text>()->setFont(Engine::Font::ofSystem()); }

private:
    BOOST_DESCRIBE_CLASS(SystemFont, (Behaviour), (), (), ())
};

// Takes the font of the device only for texts with letters beyond those of western and central Europe.
class FallbackFontText : public Engine::Text {
public:
    void setText(std::string text) override;
    void wake() override;

private:
    Engine::Ref<Engine::Font> m_preferredFont;

    BOOST_DESCRIBE_CLASS(FallbackFontText, (Engine::Text), (), (), ())
};

} // namespace Kesmar
