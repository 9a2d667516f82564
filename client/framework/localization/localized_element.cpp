/*
 * Turns the marker of a text from the world into whole screen pixels, and builds the key for a
 * data asset from a format and its object; a getter left null puts in an empty text.
 */
#include "client/framework/localization/localized_element.h"

#include "client/framework/localization/localizer.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"

#include <cmath>

namespace Kesmar::UI {

LocalizedElementMarker LocalizedElementMarker::ToScreenCoordinates(const Engine::Camera& camera) const {
    const Engine::Vector3 a = camera.worldToScreen({x, y}), b = camera.worldToScreen({x + w, y + h});
    // On a screen 1000 high, corners at 100.6 and 150.9 give height 50 and y 1000 - 100 - 50 =
    // 850.
    const float height = std::trunc(b.y - a.y);
    return {key, std::trunc(a.x), float(Engine::Screen::height()) - std::trunc(a.y) - height, std::trunc(b.x - a.x),
            height};
}

std::string LocalizationAttribute::GetKey(const Engine::Object& object, int index) const {
    const auto ask = [&](IdGetter getter) { return getter ? getter(object) : std::string(); };
    return Localizer::LocaleParameters{m_keyFormat}.InsertArguments(
        {{"name", object.name()}, {"parentId", ask(m_parentId)}, {"id", ask(m_id)}, {"index", index}});
}

} // namespace Kesmar::UI
