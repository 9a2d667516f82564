#pragma once

#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/drawable.h"
#include "engine/interface/ui_rect.h"

#include <memory>
#include <vector>

namespace Engine {

// Shows the graphics below it, each above its parents and its earlier siblings. Canvases can lie in each other: the
// inner one is drawn where it stands in the hierarchy, or, with a sorting of its own, as an item of its own.
class Canvas final : public Drawable {
public:
    enum class Kind {
        Screen, // on the screen itself, above all cameras; the world is measured in pixels there
        Camera, // fills what a camera sees, at a real place in the world
        World   // stands where its object stands
    };
    BOOST_DESCRIBE_NESTED_ENUM(Kind, Screen, Camera, World)

    Canvas();
    ~Canvas() override;

    // These three are asked of the outermost canvas.
    Kind kind() const { return m_kind; }
    void setKind(Kind kind);
    const Ref<Camera>& camera() const { return m_camera; } // without one `Camera` is like `Screen`
    void setCamera(Ref<Camera> camera);                    // takes its place before it at once

    bool hasOwnSorting() const { return m_hasOwnSorting; }
    void setOwnSorting(bool own);

    Ref<Canvas> root() const;        // the outermost one, which may be this
    float scaleFactor() const;       // pixels of the screen a unit
    Ref<Camera> touchCamera() const; // through which a finger reaches it; none for one on the screen itself

    // Brings places, sizes and texts of everything up to date now, instead of at the end of the frame.
    static void updateAll();
    static void refresh(); // canvases collect anew what they show; everything that is shown calls it itself

    // Adds what takes touches at a point of the screen, front first.
    static void cast(Vector2 point, std::vector<Ref<SceneObject>>& hits);

    void enable() override;
    void disable() override;
    bool isSeenBy(const Camera* camera) const override;
    void draw(Painter& painter) override;

private:
    class Content;
    friend class UiRect;

    const Canvas& outermost() const;
    const Camera* shownBy() const;
    void fit();
    void fit(UiRect& rect) const;

    Kind m_kind = Kind::Screen;
    Ref<Camera> m_camera;
    float m_distance = 10; // from the camera
    bool m_hasOwnSorting = false;
    std::unique_ptr<Content> m_content;

    BOOST_DESCRIBE_CLASS(Canvas, (Drawable), (), (), (m_kind, m_camera, m_distance, m_hasOwnSorting))
};

// On the outermost canvas: gives it the size for which its content is made, and more where the screen is longer.
class CanvasScaler final : public Component {
public:
    Vector2 referenceSize{1334, 750};
    float scaleFactor() const; // pixels of the screen a unit

private:
    BOOST_DESCRIBE_CLASS(CanvasScaler, (Component), (referenceSize), (), ())
};

// Touches reach the graphics of a canvas only through an enabled one on it. It counts for that canvas alone.
class Raycaster final : public Component {
    BOOST_DESCRIBE_CLASS(Raycaster, (Component), (), (), ())
};

// Rules everything below its object.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool isInteractable = true;
    bool blocksTouches = true; // without it touches go through to what lies behind

    void enable() override;
    void disable() override;

private:
    BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (alpha, isInteractable, blocksTouches), (), ())
};

// Whether all canvas groups above an object let it take part.
bool isInteractable(const SceneObject& object);

} // namespace Engine
