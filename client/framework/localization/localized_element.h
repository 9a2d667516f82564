#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/math/rect.h"

#include <string>
#include <vector>

namespace Engine {
class Camera;
}

// What the developer tools know about the texts on a screen.
namespace Kesmar::UI {

// Where the element with a key lies.
struct LocalizedElementMarker {
    std::string key;
    float x = 0, y = 0, w = 0, h = 0;

    LocalizedElementMarker() = default;
    LocalizedElementMarker(std::string key, float x, float y, float w, float h)
        : key(std::move(key)), x(x), y(y), w(w), h(h) {}
    LocalizedElementMarker(std::string key, const Engine::Rect& rect)
        : LocalizedElementMarker(std::move(key), rect.min.x, rect.min.y, rect.size.x, rect.size.y) {}

    // From the world to whole pixels, counted from the upper left.
    LocalizedElementMarker ToScreenCoordinates(const Engine::Camera& camera) const;
};

// A component that shows a localised text, and can tell the developer tools its key and its place.
class ILocalizedElement {
public:
    virtual ~ILocalizedElement() = default;
    virtual std::string Key() const = 0;
    virtual LocalizedElementMarker Marker() const = 0;
};

// The localised elements of one screen.
struct LocalizedScreen {
    std::string name;
    std::vector<Engine::Ref<ILocalizedElement>> elements;
};

// Marks the object that the tool for screenshots works with.
class LocalizationScreenshots : public Behaviour {
    BOOST_DESCRIBE_CLASS(LocalizationScreenshots, (Behaviour), (), (), ())
};

// Beside a key in a data asset: how the key is made from its object. "{name}", "{parentId}", "{id}" and "{index}" in
// the format stand for what their names say.
class LocalizationAttribute {
public:
    using IdGetter = std::string (*)(const Engine::Object& object);

    explicit LocalizationAttribute(std::string keyFormat, IdGetter id = nullptr, IdGetter parentId = nullptr)
        : m_keyFormat(std::move(keyFormat)), m_id(id), m_parentId(parentId) {}
    std::string GetKey(const Engine::Object& object, int index) const;

private:
    std::string m_keyFormat;
    IdGetter m_id, m_parentId;
};

} // namespace Kesmar::UI
