/*
 * Builds the tool palettes beside the board and keeps the brush that the user picks. `Show`
 * compares the mode and two counts with those of the last build; if they differ, a `Collector`
 * gathers palettes from the toolbar asset and the level, and all buttons are made anew. Each
 * button carries a copy of its tool, which a click hands to `Choose`, and that stores the brush
 * and marks the buttons. `Show` ends in `Choose` as well, so that the brush belongs to a tool on
 * display.
 */
#include "client/devtools/level_editor/editor_palettes.h"

#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/editor_buttons.h"
#include "client/devtools/level_editor/names.h"
#include "engine/input/event_system.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"

#include <algorithm>

namespace Dunmere::LevelEditor {

using Toolbars = LevelEditorToolbars;

// With what the piece needs in order to work; the selection tool changes it afterwards.
static GroupedTileType FreshTile(const Toolbars::GroupedTile& tool) {
    GroupedTileType tile(tool.tile, tool.group, tool.hp);
    const auto data = Data::GameData::Get()->staticConfig->GetTileData(tool.tile);
    if (data && data->data.HasComponent(ComponentType::Consumer)) tile.consumes = {{ObjectiveType::Red, 20}};
    if (data && data->data.HasComponent(ComponentType::ItemGroups)) {
        tile.itemGroups = {MatchGroup::Red, MatchGroup::Green, MatchGroup::Blue};
    }
    // The range check relies on the enum keeping the types from `MatchableRandomGroup1` to
    // `MatchableRandomGroup4` in a row.
    const bool drawsFromGroup =
        tool.tile == TileType::MatchableRandom || tool.tile == TileType::MatchableRandomNonMatching ||
        tool.tile == TileType::CascadeSource ||
        (tool.tile >= TileType::MatchableRandomGroup1 && tool.tile <= TileType::MatchableRandomGroup4);
    if (drawsFromGroup) tile.tileGroup = 0;
    return tile;
}

// Turns the categories of the asset into palettes, in the order in which their names come first.
class EditorPalettes::Collector {
public:
    Collector(const Toolbars& toolbars, ToolModes mode) : m_toolbars(toolbars), m_mode(mode) {}

    std::vector<Palette> palettes;

    // Finds the palette or appends an empty one. The reference points into `palettes`, so a later
    // call that appends can leave it dangling; use it up before asking for another name.
    Palette& Named(const std::string& name) {
        const auto found = std::ranges::find(palettes, name, &Palette::name);
        return found != palettes.end() ? *found : palettes.emplace_back(Palette{.name = name});
    }

    // The order of these steps decides the order on screen, both of new palettes and of tools that
    // share one. Layers come in two passes, as each category says on which side of the tiles it
    // belongs.
    void AddAll() {
        AddLayers(true);
        Add(m_toolbars.tileCategories, [this](TileType type, Palette& palette) {
            const auto data = Data::GameData::Get()->staticConfig->GetTileData(type);
            palette.tools.push_back(TileTool(Brush::Kind::Tile, {type, {}, data ? data->data.hitPoints : 1}));
        });
        Add(m_toolbars.groupedTileCategories, [this](const Toolbars::GroupedTile& tile, Palette& palette) {
            palette.tools.push_back(TileTool(Brush::Kind::Tile, tile));
        });
        Add(m_toolbars.pathTileCategories, [this](const Toolbars::GroupedTile& tile, Palette& palette) {
            palette.tools.push_back(TileTool(Brush::Kind::Path, tile));
            palette.tools.back().name += " (drag)";
        });
        Add(m_toolbars.frameCategories, [this](const Toolbars::Frame& frame, Palette& palette) {
            palette.tools.push_back(TileTool(Brush::Kind::Frame, {frame.tile, {}, frame.hp}));
        });
        Add(m_toolbars.compositeTileCategories,
            [this](const Toolbars::CompositeTile& composite, Palette& palette) { AddComposites(composite, palette); });
        AddLayers(false);
    }

    // An icon for this very combination of tile, group and hit points wins over the icon of the
    // tile type. The text comes from the same entry as the icon, so the two are not mixed.
    Tool TileTool(Brush::Kind kind, const Toolbars::GroupedTile& tile) const {
        const auto plain = Toolbars::FindIcon(m_toolbars.tileIcons, tile.tile);
        const auto own = Toolbars::FindIcon(m_toolbars.groupedTileIcons, tile);
        const CompositeGroupedTileType composite(FreshTile(tile));
        return {.brush = {.kind = kind, .tile = composite},
                .name = TileName(composite),
                .icon = own.icon ? own.icon : plain.icon,
                .text = own.icon ? own.text : plain.text};
    }

private:
    template<class Category, class AddTool> void Add(const std::vector<Category>& categories, const AddTool& addTool) {
        for (const Category& category : categories) {
            if (!category.IsShownIn(m_mode)) continue;
            Palette& palette = Named(category.name);
            // Categories of the same name share a palette: the last one sets the width, while an
            // icon stays unless a later category brings its own. The width must be at least 1,
            // since `AddPalette` divides by it.
            palette.width = std::max(1, category.width);
            if (category.icon) palette.icon = category.icon;
            for (const auto& tool : category.tools) addTool(tool, palette);
        }
    }

    void AddLayers(bool beforeTiles) {
        // A copy, because the categories of the other pass are erased from it and the asset must
        // keep them.
        auto categories = m_toolbars.layerCategories;
        std::erase_if(categories, [=](const auto& category) { return category.addBeforeTiles != beforeTiles; });
        Add(categories, [this](LayerType type, Palette& palette) {
            const auto look = Toolbars::FindIcon(m_toolbars.layerIcons, type);
            palette.tools.push_back(
                {{.kind = Brush::Kind::Layer, .layer = type}, LayerName(type), look.icon, look.text});
        });
    }

    // Each frame group wraps every tool made so far in each of its frames, once per hit point. Two
    // base tiles and a group of two frames with `maxHP` 1 and 2 give 2 * (1 + 2) = 6 tools, and a
    // second group would wrap those six again. Only the fully wrapped tools reach the palette, and
    // a group without frames leaves none.
    void AddComposites(const Toolbars::CompositeTile& composite, Palette& palette) const {
        std::vector<Tool> tools;
        for (const auto& base : composite.baseTiles) tools.push_back(TileTool(Brush::Kind::Tile, base));
        for (const auto& group : composite.frameGroups) {
            // The exchange empties `tools` for the next round, while the loop runs over the old
            // ones.
            for (const Tool& content : std::exchange(tools, {})) {
                for (const auto& frame : group.frames) {
                    for (int hp = 1; hp <= frame.maxHP; ++hp) {
                        Tool& tool = tools.emplace_back(TileTool(Brush::Kind::Tile, {frame.tile, {}, hp}));
                        // The frame stays first in the list and its content follows, so the last
                        // group ends up in front.
                        tool.brush.tile.tiles.AddRange(content.brush.tile.tiles);
                        tool.name = TileName(tool.brush.tile);
                        // With several frames around it, the innermost icon is passed on outwards.
                        tool.innerIcon = content.innerIcon ? content.innerIcon : content.icon;
                    }
                }
            }
        }
        palette.tools.insert(palette.tools.end(), tools.begin(), tools.end());
    }

    const Toolbars& m_toolbars;
    const ToolModes m_mode;
};

void EditorPalettes::Show(ToolModes mode, int board) {
    const LevelEditorLevelData& level = *m_grid->GetLevelData();
    const int groups = level.config.tileGroups.Count(), areas = level.subGrids[board].expansionAreas.Count();
    // The new key is stored in the same step. Boards with equally many areas share their buttons,
    // so nothing is rebuilt between them.
    if (std::exchange(m_shownFor, {mode, groups, areas}) == std::tuple(mode, groups, areas)) return;

    Collector collector(*m_grid->editorData.toolbars, mode);
    std::vector<Tool> tools = {{{}, "Select", m_grid->editorData.selectionToolIcon}};
    if (mode != ToolModes::Cascade) {
        for (int group = 0; group < groups; ++group) {
            Tool& tool = tools.emplace_back(collector.TileTool(Brush::Kind::Tile, {TileType::MatchableRandom}));
            // Replaces the group 0 that `FreshTile` gave. Groups count from 0 in the data and from
            // 1 on the button.
            tool.brush.tile.tiles[0].tileGroup = group;
            tool.text = std::to_string(group + 1);
            tool.name = "Random of tile group " + tool.text;
        }
        tools.push_back({{.kind = Brush::Kind::Belt}, "Belt (drag)", m_beltIcon});
        // One step past the last area: with two areas the buttons are A1, A2 and A+, and the brush
        // of A+ holds index 2.
        for (int area = 0; area <= areas; ++area) {
            const std::string number = std::to_string(area + 1);
            tools.push_back({{.kind = Brush::Kind::Area, .area = area},
                             area < areas ? "Hidden area " + number : "New hidden area",
                             m_areaIcon,
                             area < areas ? "A" + number : "A+"});
        }
        tools.push_back({{.kind = Brush::Kind::Respawning}, "Respawning tile", m_placementIcon, "R"});
    }
    // Named before all others, so this palette comes first and its first tool is "Select", on
    // which the fallback at the end of `Show` relies.
    collector.Named("Tools").tools = std::move(tools);
    collector.AddAll();
    if (mode == ToolModes::Main) { // boosters are placed when the level begins
        const auto rules = Data::GameData::Get()->GetStaticConfiguration();
        for (const PreGameBoosterConfig& booster : rules->preGameBoosters) {
            collector.Named("Booster places")
                .tools.push_back({{.kind = Brush::Kind::Placement, .booster = booster.id},
                                  "Place of " + BoosterName(booster.id),
                                  m_placementIcon,
                                  BoosterInitials(booster.id)});
        }
    }

    RemoveChildren(m_content);
    m_buttons.clear();
    float top = 0;
    const Tool* chosen = nullptr;
    for (const Palette& palette : collector.palettes) {
        AddPalette(palette, top);
        // The pointer stays valid because `palettes` no longer changes. If several palettes hold
        // the same brush, the first gives the name, though `Choose` marks all their buttons.
        const auto found = std::ranges::find(palette.tools, m_chosen, &Tool::brush);
        if (!chosen && found != palette.tools.end()) chosen = &*found;
    }
    m_content->setSize(Engine::Axis::Vertical, top);
    Choose(chosen ? *chosen : collector.palettes.front().tools.front());
}

static void ShowIcon(Ref<Engine::Transform> place, Ref<Engine::Sprite> icon) {
    place->object()->setActive(bool(icon));
    place->get<Engine::Image>()->setSprite(icon);
}

// `top` is the height used up so far; it grows by the heading and the rows, and ends as the height
// of the content.
void EditorPalettes::AddPalette(const Palette& palette, float& top) {
    const auto heading = Engine::instantiate(m_heading, m_content)->get<Engine::UiRect>();
    heading->setAnchoredPosition({0, -top});
    heading->child("Label")->get<Engine::SdfText>()->setText(palette.name);
    ShowIcon(heading->child("Icon"), palette.icon);
    top += heading->sizeDelta().y;

    const float side = m_content->sizeDelta().x / float(palette.width);
    for (int i = 0; i < int(palette.tools.size()); ++i) {
        const Tool& tool = palette.tools[std::size_t(i)];
        const auto button = AddButton(m_tool, m_content, tool.name, tool.text);
        const auto place = button->get<Engine::UiRect>();
        // Row by row from the left: with a width of 6, tool 8 stands in column 2 of row 1.
        place->setAnchoredPosition({side * float(i % palette.width), -top - side * float(i / palette.width)});
        place->setSizeDelta({side, side});
        ShowIcon(place->child("Icon"), tool.icon);
        ShowIcon(place->child("Inner"), tool.innerIcon);
        // The tool is captured by value, since the palettes are gone when `Show` returns.
        button->click.add([this, tool] { Choose(tool); });
        m_buttons.emplace_back(button, tool.brush);
    }
    // Rounds up to whole rows: 8 tools at a width of 6 take (8 + 5) / 6 = 2 rows, and no tools
    // take none.
    top += side * float((int(palette.tools.size()) + palette.width - 1) / palette.width);
}

void EditorPalettes::Choose(const Tool& tool) {
    m_chosen = tool.brush;
    m_chosenName->setText(tool.name);
    for (const auto& [button, brush] : m_buttons) ShowChosen(button, brush == m_chosen);
}

// Only the first hit counts, and only as a direct child of the content, so something else in front
// of a tool gives an empty name.
std::string EditorPalettes::NameAt(Vector2 screenPoint) const {
    const auto hits = Engine::EventSystem::cast(screenPoint);
    return !hits.empty() && hits.front()->transform()->parent().id() == m_content.id() ? hits.front()->name() : "";
}

} // namespace Dunmere::LevelEditor
