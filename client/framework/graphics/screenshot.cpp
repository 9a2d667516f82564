/*
 * Copies the finished frame into a temporary texture, then writes it to a file, keeps its pixels,
 * or both.
 */
#include "client/framework/graphics/screenshot.h"

#include "base/text.h"
#include "engine/content/files.h"
#include "engine/device/screen.h"
#include "engine/drawing/assets/texture.h"
#include "engine/loop/at_end.h"

#include <stdexcept>

void Screenshot::Save(const std::string& fileName) {
    Engine::start(this, CoTakeScreenshot(fileName, m_saveAlpha, false));
}

// Takes the name by value because the routine goes on after its caller has returned.
Engine::Routine Screenshot::CoTakeScreenshot(std::string fileName, bool saveAlpha, bool grabPixels, int jpgQuality) {
    co_yield Engine::EndOfFrame();
    const auto format = saveAlpha ? Engine::TextureFormat::Rgba32 : Engine::TextureFormat::Rgb24;
    const auto picture =
        Engine::makeAsset<Engine::Texture>(fileName, Engine::Screen::width(), Engine::Screen::height(), format);
    // Frees the texture on every way out, including the throw below.
    const Engine::AtEnd destroy = [picture] { Engine::destroy(picture); };
    picture->copyFrom(nullptr, {{}, Engine::Screen::size()});
    if (!fileName.empty()) {
        // The ending decides the format whatever its case: shot.JPG is written as JPEG, other
        // names as PNG.
        const bool isJpeg = Base::lower(fileName).ends_with("jpg");
        if (!Engine::Files::write(fileName, isJpeg ? picture->jpeg(jpgQuality) : picture->png())) {
            throw std::runtime_error("The screenshot " + fileName + " cannot be written");
        }
    }
    if (grabPixels) *s_lastScreenshotPixels = picture->pixels();
}
