#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "core/meta/config/client_configuration.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/interface/canvas.h"

#include <string>
#include <utility>
#include <vector>

namespace Dunmere {

// Lifts its object above the dimmer of the tutorials, and puts it back.
class FTUEHighlighter : public Kesmar::Behaviour {
public:
    using Target = ClientConfiguration::IndicationTarget;

    // What its object is. Each is lifted in its own way.
    enum class Kind { Interface, Matchable, Layer, Cell, ExpansionArea };

    void SetUp(Kind kind, std::string overrideSortingLayerName);
    void AddHighlightFromBlueprint(Ref<Engine::SceneObject> blueprint) { m_highlights.push_back(blueprint); }

    void StartHiglight();
    void StopHiglight();

    bool IsHighlighted() const { return m_isHighlighted; } // then its sorting is the tutorial's
    bool IsMatchable() const { return m_kind == Kind::Matchable; }
    Target IndicationTarget() const { return m_indicationTarget; }

private:
    void LiftPiece();
    void LowerPiece();
    void LiftCanvas(Ref<Engine::Canvas> canvas);
    void LowerCanvas();
    Ref<Engine::Canvas> OwnCanvas();

    Kind m_kind = Kind::Interface;
    std::string m_overrideSortingLayerName = "DimmingForeground";
    int m_overrideSortingOrder = 0;
    Target m_indicationTarget = Target::None; // the indication that lifts it

    bool m_isHighlighted = false;
    std::vector<Ref<Engine::SceneObject>> m_highlights, m_activeHighlights; // templates for one lift, and their copies

    // What is put back
    Ref<Engine::Canvas> m_canvas;
    bool m_originalSortingOrderOverride = false;
    int m_originalSortingOrder = 0;
    std::string m_originalSortingLayerName;
    std::vector<std::pair<Ref<Engine::Renderer>, std::string>> m_originalRendererLayers;

    BOOST_DESCRIBE_CLASS(FTUEHighlighter, (Kesmar::Behaviour), (), (),
                         (m_overrideSortingLayerName, m_overrideSortingOrder, m_indicationTarget))
};

// Marks what the click indicator of a tutorial points at.
class FTUEIndicationTarget : public Kesmar::Behaviour {
public:
    std::string id;

private:
    BOOST_DESCRIBE_CLASS(FTUEIndicationTarget, (Kesmar::Behaviour), (id), (), ())
};

} // namespace Dunmere
