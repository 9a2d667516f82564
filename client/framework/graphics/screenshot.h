#pragma once

#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"
#include "engine/math/colour.h"

#include <string>
#include <vector>

// Keeps the picture on the screen in a file, in memory, or in both.
class Screenshot : public Engine::Component {
public:
    void Save() { Save(m_defaultFileName); }
    void Save(const std::string& fileName);

    // With the end of this frame. A name that ends with "jpg" gives a JPEG, every other one a PNG, and none no file.
    static Engine::Routine CoTakeScreenshot(std::string fileName, bool saveAlpha, bool grabPixels, int jpgQuality = 60);
    static const std::vector<Engine::Colour32>& LastScreenshotPixels() { return *s_lastScreenshotPixels; }

private:
    std::string m_defaultFileName = "screenshot.png";
    bool m_saveAlpha = true;
    static inline Engine::PerRun<std::vector<Engine::Colour32>> s_lastScreenshotPixels;

    BOOST_DESCRIBE_CLASS(Screenshot, (Engine::Component), (), (), (m_defaultFileName, m_saveAlpha))
};
