#pragma once

#include "app/story_maker/json_text.h"
#include "app/story_maker/screenplay.h"
#include "app/story_maker/stock.h"

#include <map>
#include <optional>

namespace StoryMaker {

// The names under which the made assets find each other.
std::string ChapterId(const Screenplay& play); // "episode1_chapter2"
std::string SceneFolder(const Screenplay& play);
std::string ActionAsset(const Action& action);
std::string ItemAsset(const Item& item);

// Lays the actions of a chapter one after the other on a timeline, and sets up the scene that it plays in.
class Staging {
public:
    struct NamedDialogue {
        std::string name;
        const Dialogue* lines;
    };

    Staging(const Screenplay& play, const Stock& stock);

    Json Timeline() const;
    Json Scene() const;
    const std::vector<NamedDialogue>& Dialogues() const { return m_dialogues; }
    // Of bubbles and subtitles, by their keys.
    const std::vector<std::pair<std::string, Text>>& Words() const { return m_words; }

private:
    struct Span {
        double start;
        std::optional<double> end;
    };
    // Something that comes and goes.
    struct Presence {
        std::vector<Span> spans;

        bool IsThere() const { return !spans.empty() && !spans.back().end; }
        void Set(bool isThere, double time);
    };
    struct Motion {
        double start, end;
        std::string animation; // none: a hand-written timeline has the skeleton
    };
    struct Figure {
        std::string asset;
        Place place;
        double facing = 1;
        Presence presence;
        List moves, triggers, bubbles;
        std::vector<Motion> motions;
    };

    void Stage(const Action& action, const Action* next, bool isInFork);
    void Stage(const Dialogue& dialogue, const Action& action);
    void Stage(const Item& item);
    double Stage(const Direction& direction, const Action& action, double start); // how long it takes
    std::string LastingState() const;

    double MoveCamera(const Place& view, double start, bool glides);
    Figure& FigureOf(const Direction& direction); // who must be there, unless the direction brings them
    void Put(Figure& figure, const Place& mark, double start);
    double Walk(const Direction& direction, double start);
    double Turn(Figure& figure, double facing, double start);
    double Gesture(const Direction& direction, double start);
    double Say(const Direction& direction, const Action& action, double start);
    double Play(const Direction& direction, const Action& action, double start);

    Json Skeleton(const std::string& who, const Figure& figure) const;
    List Hotspots() const;

    const Screenplay& m_play;
    const Stock& m_stock;
    const Set m_set;

    double m_time = 0;
    std::optional<Place> m_view;
    std::optional<std::pair<std::string, double>> m_nested; // the timeline that this action plays, and from when
    std::map<std::string, Figure> m_figures;
    std::map<std::string, Presence> m_props;
    List m_actionMarkers, m_ends, m_signals, m_cameraMoves, m_sounds, m_wheelMarkers, m_subtitles, m_controlClips;
    List m_heldBubbles, m_heldBubbleTracks, m_nestedDirectors, m_mappings;
    std::vector<NamedDialogue> m_dialogues;
    std::vector<std::pair<std::string, Text>> m_words;
};

} // namespace StoryMaker
