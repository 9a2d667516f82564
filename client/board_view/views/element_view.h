#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "client/framework/graphics/sorting.h"
#include "engine/math/vector.h"

#include <functional>
#include <optional>
#include <vector>

namespace Dunmere {

class GridView;
class HudObjectiveItem;

// What stands on the board: cells, pieces, belts. It draws nothing itself, its look is a list of visuals:
//
//   element (stands on its cell, or glides) > "Spring" (wobbles) > "Visuals" (what the visuals move and scale) > each
//
// It stands on a pooled object: `Init` begins a life, `PostInit` follows when everything is set, `Dispose` ends it.
class ElementView : public Kesmar::Behaviour {
public:
    void OnUpdate() override; // the spring

    virtual void Init(Ref<Dunmere::GridView> gridView);
    virtual void PostInit(MatchGroup group);
    virtual void Dispose(bool immediate);
    virtual ObjectiveType GetObjectiveType() const;
    virtual Ref<HudObjectiveItem> GetHudObjectiveItem() const; // none with objectives of score
    virtual bool IsObjective() const { return bool(GetHudObjectiveItem()); }
    virtual void AddForce(Vector2 force); // pushes it; it comes back by itself
    virtual void StopSuggest();

    void CancelTweens(); // those of its own object; one that swelled or shrank it leaves it at scale 1
    void ResetSpring();
    void ApplySortingToChildRenderers();

    Ref<Visuals> AddVisuals(Ref<Visuals> blueprint); // none, with an error, for a missing one
    void SetVisualsParent(Ref<Engine::SceneObject> object);
    const std::vector<Ref<Visuals>>& AllVisuals() const { return m_visuals; }
    template<class T> Ref<T> GetVisual() const {
        for (const auto& visuals : m_visuals) {
            if (const Ref<T> found = Engine::as<T>(visuals)) return found;
        }
        return nullptr;
    }
    void DisposeVisuals(Ref<Visuals> visuals, bool immediate);
    void DisposeVisuals(const std::function<bool(const Ref<Visuals>&)>& filter,
                        bool immediate); // the newest first

    // The cell. The grid view hears of the change; the object itself stays where it is.
    Point Position() const { return m_position.value_or(Point{}); }
    void SetPosition(Point position);
    bool IsOnGrid() const { return m_isOnGrid; } // else it is a copy, which the grid view does not find by its cell
    void SetIsOnGrid(bool isOnGrid) { m_isOnGrid = isOnGrid; }
    bool Visible() const { return m_visible; }
    void SetVisible(bool visible);
    Ref<Engine::Transform> VisualsRoot() const { return m_visualsRoot; }
    const Kesmar::SortingSettings& Sorting() const { return m_sorting; }
    Kesmar::SortingSettings& Sorting() { return m_sorting; }
    Ref<Dunmere::GridView> GridView() const { return m_gridView; }

protected:
    // Hooks may remove visuals, also others than themselves.
    template<class Hook> void ForEachVisuals(Hook&& hook) {
        for (std::size_t i = 0; i < m_visuals.size(); ++i) hook(*m_visuals[i]);
    }

private:
    void CreateVisualsRoot();

    std::vector<Ref<Visuals>> m_visuals;

    // Set by the template
    Ref<Engine::Transform> m_visualsRoot; // these two are made if the template has none
    Ref<Engine::Transform> m_springRoot;
    Kesmar::SortingSettings m_sorting;
    std::vector<Ref<Visuals>> m_visualsBlueprints; // in every life, before those of the piece
    bool m_animateSpring = false;
    bool m_belongsOnGrid = true; // else no cell knows it

    Ref<Dunmere::GridView> m_gridView;
    bool m_visible = true;
    bool m_isOnGrid = true;
    Vector2 m_currentForce; // since the last step of the spring
    Vector2 m_springVelocity;
    std::optional<Point> m_position;

    BOOST_DESCRIBE_CLASS(ElementView, (Kesmar::Behaviour), (), (),
                         (m_visualsRoot, m_springRoot, m_sorting, m_visualsBlueprints, m_animateSpring,
                          m_belongsOnGrid))
};

} // namespace Dunmere
