#include "client/support/photographer.h"

#include "engine/content/files.h"
#include "engine/device/screen.h"

#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {

bool Photographer::hasFolder() const { return std::getenv(m_folderVariable); }

Vector2 Photographer::smallScreen() const { return {std::round(m_size.x / 10), std::round(m_size.y / 10)}; }

void Photographer::take(Engine::TestApp& app, const std::string& name) const {
    Engine::Screen::set(m_size);
    app.step(0.001f);
    const auto frame = app.picture();
    EXPECT_TRUE(Engine::Files::write(std::getenv(m_folderVariable) + ("/" + name + ".png"), frame->png()));
    Engine::destroy(frame);
    Engine::Screen::set(smallScreen());
    app.step(0.001f);
}

} // namespace Dunmere
