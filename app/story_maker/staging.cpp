/*
 * Turns a Screenplay into the JSON of a timeline and of the scene it plays in. The constructor
 * does the staging: it goes through the actions with a running clock, m_time, tracks where people,
 * props and the camera are, and appends clips, markers and signals to member lists. Each step
 * reads the state that the steps before it left, so their order decides the result. Timeline,
 * Hotspots and Scene change nothing and merely arrange what was collected; they refer to the same
 * objects by path, so names have to agree between them.
 */
#include "app/story_maker/staging.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace StoryMaker {

static constexpr double Beat = 0.1;            // around each signal, so that no two share a time
static constexpr double BetweenActions = 0.25; // the next one must not see the end signal of the last
static constexpr double CameraSize = 3;
static constexpr double GlideSeconds = 1.2, TurnSeconds = 0.16;
// Up to 8.4 units a walk keeps this speed; a longer one is squeezed into 3.5 seconds and so goes
// faster.
static constexpr double WalkingSpeed = 2.4, LongestWalk = 3.5;
static constexpr double DogsStride = 0.5; // his animator comes to rest by itself, so a skip leaves him no walk
static const std::string Dog = "Ounce";

std::string ChapterId(const Screenplay& play) {
    return play.number == 0 ? "intro" : "episode1_chapter" + std::to_string(play.number);
}
std::string SceneFolder(const Screenplay& play) { return "/bundles/cutscene_" + ChapterId(play) + "/"; }
std::string ActionAsset(const Action& action) { return "/bundles/cutscenes_data/action_" + std::to_string(action.id); }
std::string ItemAsset(const Item& item) { return "/bundles/cutscenes_data/item_" + std::to_string(item.id); }

static Json Emitter(const std::string& type, double time, const std::string& signal, Members fields = {}) {
    fields.push_back({"time", time});
    fields.push_back({"signal", "/story/scene/signals/" + signal});
    return Typed(type, std::move(fields));
}

// The times of the keys count from the start of the clip, not of the timeline. A duration of 0
// with one key at 0 stands for a change at once.
static Json Movement(double start, double duration, const Members& curves) {
    return Typed("Engine.AnimationClip", {{"start", start},
                                          {"duration", duration},
                                          {"keys", Typed("Engine.Clip", {{"objects", Members{{".", curves}}}})}});
}

static Json Key(double time, const Json& value) { return List{time, value}; }

// Who stands lower on the screen is nearer.
static Json Standing(const Place& place) { return List{place.x, place.y, place.y / 10}; }

// A span opens when the state turns to present and closes when it turns back; a call that changes
// nothing is dropped. The last span has no end as long as the object is there.
void Staging::Presence::Set(bool isThere, double time) {
    if (isThere == IsThere()) return;
    if (isThere) return spans.push_back({time, std::nullopt});
    spans.back().end = time;
}

Staging::Staging(const Screenplay& play, const Stock& stock)
    : m_play(play), m_stock(stock), m_set(stock.ReadSet(play.set, play.source)) {
    const auto groups = play.Groups();
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const Action* next = i + 1 < groups.size() ? groups[i + 1].front() : nullptr;
        const bool isFork = groups[i].size() > 1;
        for (const Action* action : groups[i]) {
            // The player may take the actions of a fork in any order, so each has to begin and end
            // at the same camera view. The action before the fork moves to the view of its first
            // action and each one in it moves to that of `next`, so equal views make every order
            // fit.
            if (isFork && (!next || action->view != next->view))
                action->source.Fail("the actions of a fork and the one after it need the same view");
            Stage(*action, next, isFork);
        }
    }
}

void Staging::Stage(const Action& action, const Action* next, bool isInFork) {
    // Both copies are taken before the first step, to compare with and return to at the end.
    // Outside a fork the figures stay empty, so the loop that turns people back does nothing.
    const std::string stateBefore = LastingState();
    const std::map<std::string, Figure> figuresBefore = isInFork ? m_figures : std::map<std::string, Figure>();
    m_actionMarkers.push_back(
        Typed("Highfold.ActionMarker", {{"time", m_time}, {"cutsceneAction", ActionAsset(action)}}));

    double lastStart = m_time;
    for (const auto& step : action.steps) {
        if (const auto* direction = std::get_if<Direction>(&step)) {
            if (!direction->isMeanwhile) lastStart = m_time;
            // A direction starts when all before it is over, a "meanwhile" together with the
            // latest direction that has no such mark. After a walk from 10 to 12, a meanwhile
            // gesture of 1.2 seconds runs from 10 to 11.2 and the clock stays at 12.
            m_time = std::max(m_time, lastStart + Stage(*direction, action, lastStart));
        } else if (const auto* dialogue = std::get_if<Dialogue>(&step)) {
            Stage(*dialogue, action);
        } else {
            Stage(std::get<Item>(step));
        }
    }

    double closing = 0;
    // Turns people back to how they faced before, since LastingState leaves facing out. These
    // turns and the camera move below all start at m_time, so the longest of them counts, not
    // their sum.
    for (const auto& [who, before] : figuresBefore)
        closing = std::max(closing, Turn(m_figures[who], before.facing, m_time));
    if (isInFork && LastingState() != stateBefore)
        action.source.Fail("an action of a fork must leave the scene as it found it");
    if (next && !next->view.empty())
        closing = std::max(closing, MoveCamera(Find(m_set.views, next->view, next->source), m_time, true));
    m_time += closing + Beat;
    m_ends.push_back(Emitter("Engine.SignalEmitter", m_time, "EndOfAction"));
    // The exchange empties m_nested, so that the next action may play a timeline of its own.
    if (const auto nested = std::exchange(m_nested, std::nullopt)) { // the end of this clip ends the action too
        const auto& [name, start] = *nested;
        m_controlClips.push_back(
            Typed("Engine.ControlClip",
                  {{"displayName", name}, {"director", name}, {"start", start}, {"duration", m_time - start}}));
    }
    m_time += BetweenActions;
}

// Writes who is present and where, and whether each prop shows, as text that can be compared. A
// prop that no direction has touched counts with the state the set gives it, so hiding and showing
// it again makes no difference.
std::string Staging::LastingState() const {
    Members state;
    for (const auto& [who, figure] : m_figures) {
        if (figure.presence.IsThere()) state.push_back({who, Standing(figure.place)});
    }
    for (const auto& [name, showsAtFirst] : m_set.props) {
        const auto changed = m_props.find(name);
        state.push_back({name, changed == m_props.end() ? showsAtFirst : changed->second.IsThere()});
    }
    return Json(state).text();
}

void Staging::Stage(const Dialogue& dialogue, const Action& action) {
    const std::string prefix = "dialogue_" + std::to_string(action.id) + "_";
    // Numbers the dialogues of an action from 1: the second of action 12 is dialogue_12_2. The
    // underscore that ends the prefix keeps action 12 apart from 120.
    const auto earlier =
        std::ranges::count_if(m_dialogues, [&](const auto& one) { return one.name.starts_with(prefix); });
    // Keeps a pointer into the screenplay given to the constructor, which therefore has to outlive
    // its use.
    m_dialogues.push_back({prefix + std::to_string(earlier + 1), &dialogue});
    m_signals.push_back(Emitter("Highfold.DialogueSignalEmitter", m_time + Beat, "ShowDialogue",
                                {{"dialogueData", SceneFolder(m_play) + m_dialogues.back().name}}));
    // The signal sits in the middle of two beats: from 10 it goes to 10.1 and the next step starts
    // at 10.2, however many lines the dialogue has.
    m_time += 2 * Beat;
}

void Staging::Stage(const Item& item) {
    m_signals.push_back(Emitter("Highfold.JournalItemSignalEmitter", m_time + Beat, "ShowJournalItem",
                                {{"itemData", ItemAsset(item)}}));
    m_time += 2 * Beat;
}

// Adds what the direction needs from `start` on and returns its length in seconds, 0 for a change
// at once. It leaves m_time alone; the caller moves the clock, which is what lets directions
// overlap.
double Staging::Stage(const Direction& direction, const Action& action, double start) {
    using enum Direction::Kind;
    const std::string& what = direction.what;
    switch (direction.kind) {
    case Camera:
    case Cut:
        return MoveCamera(Find(m_set.views, what, direction.source), start, direction.kind == Camera);
    case Stands:
        Put(FigureOf(direction), Find(m_set.marks, what, direction.source), start);
        return 0;
    case Walks:
        return Walk(direction, start);
    case Leaves:
        FigureOf(direction).presence.Set(false, start);
        return 0;
    case Turns:
        return Turn(FigureOf(direction), what == "left" ? -1 : 1, start);
    case Gesture:
        // `this->` is needed because `using enum` brings the enumerator Gesture into scope, which
        // hides the method; the same goes for Play below.
        return this->Gesture(direction, start);
    case Show:
    case Hide: {
        const bool showsAtFirst = Find(m_set.props, what, direction.source);
        const auto [prop, isNew] = m_props.try_emplace(what);
        // On first mention the state from the set is entered at time 0. A prop that shows at first
        // and is hidden at 5 thus gets the span from 0 to 5; without this, hiding it would record
        // nothing.
        if (isNew) prop->second.Set(showsAtFirst, 0);
        prop->second.Set(direction.kind == Show, start);
        return 0;
    }
    case Sound:
        m_sounds.push_back(Typed("Engine.SoundClip", {{"start", start}, {"event", "SFX/Story/" + what}}));
        return 0;
    case Wheel:
        if (m_set.wheel.empty()) direction.source.Fail("the set has no wheel");
        m_wheelMarkers.push_back(Typed("Highfold.SetAngleMarker", {{"time", start}, {"newAngle", std::stoi(what)}}));
        return 0;
    case Bubble:
    case HeldBubble:
    case Subtitle:
        return Say(direction, action, start);
    case Wait:
        return std::stod(what);
    case WaitForTap:
        m_signals.push_back(Emitter("Engine.SignalEmitter", start + 5 * Beat, "WaitForInput"));
        return 6 * Beat;
    case Play:
        return this->Play(direction, action, start);
    }
    return 0;
}

double Staging::MoveCamera(const Place& view, double start, bool glides) {
    if (m_view == view) return 0;
    // A glide needs a known view to start from. At the first move, and after a played timeline, it
    // becomes a cut with a single key.
    const double seconds = glides && m_view ? GlideSeconds : 0;
    List positions, sizes;
    const auto addKey = [&](double time, const Place& at) {
        positions.push_back(Key(time, List{at.x, at.y}));
        sizes.push_back(Key(time, at.scale * CameraSize));
    };
    if (seconds > 0) addKey(0, *m_view);
    addKey(seconds, view);
    m_cameraMoves.push_back(Movement(start, seconds, {{"position", positions}, {"cameraSize", sizes}}));
    m_view = view;
    return seconds;
}

// Figures

Staging::Figure& Staging::FigureOf(const Direction& direction) {
    // This makes an entry for a new name, but just "stands" may bring someone in. Any other
    // direction fails for whoever has not appeared yet or has left.
    Figure& figure = m_figures[direction.who];
    if (direction.kind == Direction::Kind::Stands) {
        figure.asset = m_stock.Figure(direction.who, direction.source);
    } else if (!figure.presence.IsThere()) {
        direction.source.Fail(direction.who + " is not in the scene");
    }
    return figure;
}

// Whoever appears looks into the picture.
void Staging::Put(Figure& figure, const Place& mark, double start) {
    figure.place = mark;
    // Whoever stands to the right of the view's position faces left, which is -1; anyone else
    // faces right, also when no view is known.
    figure.facing = m_view && mark.x > m_view->x ? -1 : 1;
    figure.presence.Set(true, start);
    figure.moves.push_back(
        Movement(start, 0, {{"position", List{Key(0, Standing(mark))}}, {"scaleX", List{Key(0, figure.facing)}}}));
}

// Returns 0 and writes nothing if the figure faces that way already, so callers need not check.
double Staging::Turn(Figure& figure, double facing, double start) {
    if (figure.facing == facing) return 0;
    figure.moves.push_back(
        Movement(start, TurnSeconds, {{"scaleX", List{Key(0, figure.facing), Key(TurnSeconds, facing)}}}));
    figure.facing = facing;
    return TurnSeconds;
}

double Staging::Walk(const Direction& direction, double start) {
    Figure& figure = FigureOf(direction);
    std::vector<Place> way = {figure.place};
    std::vector<double> walked = {0};
    for (const std::string& mark : SplitAtCommas(direction.what)) {
        const Place& to = Find(m_set.marks, mark, direction.source);
        if (to == way.back()) continue;
        walked.push_back(walked.back() + std::hypot(to.x - way.back().x, to.y - way.back().y));
        way.push_back(to);
    }
    // The times below are divided by the whole distance, so a walk that goes nowhere has to end
    // here.
    if (walked.back() == 0) return 0;

    // 4.8 units take 2 seconds; 0.6 would take 0.25 and get 0.5; 12 would take 5 and get 3.5.
    const double seconds = std::clamp(walked.back() / WalkingSpeed, DogsStride, LongestWalk);
    List keys;
    for (std::size_t i = 0; i < way.size(); ++i) {
        // Each mark is reached at its share of the distance, which keeps the speed even: with legs
        // of 3 and 1 units, the middle mark comes after three quarters of the time.
        const double time = seconds * walked[i] / walked.back();
        keys.push_back(Key(time, Standing(way[i])));
        // Turns at the start of each leg; a leg straight up or down keeps the facing.
        if (i + 1 < way.size() && way[i + 1].x != way[i].x)
            Turn(figure, way[i + 1].x < way[i].x ? -1 : 1, start + time);
    }
    figure.moves.push_back(Movement(start, seconds, {{"position", keys}}));
    figure.place = way.back();
    if (direction.who != Dog) figure.motions.push_back({start, start + seconds, "walk"});
    // In a walk of 2 seconds the dog gets triggers at 0, 0.5, 1 and 1.5. Stopping a beat early
    // leaves out the one that would fall on the arrival.
    for (double time = 0; direction.who == Dog && time < seconds - Beat; time += DogsStride)
        figure.triggers.push_back(
            Typed("Highfold.TriggerAnimationMarker", {{"time", start + time}, {"trigger", "walk"}}));
    return seconds;
}

double Staging::Gesture(const Direction& direction, double start) {
    static const std::map<std::string, double> ofPeople = {
        {"talk", 1.4}, {"point", 1.2}, {"stoop", 1.4}, {"start", 0.9}};
    constexpr double OfTheDog = 1.2;
    Figure& figure = FigureOf(direction);
    const auto found = ofPeople.find(direction.what);
    // The table holds what people can do, and the other gestures that the parser knows are the
    // dog's. This fails for a person with a gesture outside the table and for the dog with one
    // from it.
    if ((found == ofPeople.end()) != (direction.who == Dog))
        direction.source.Fail(direction.who + " cannot " + direction.what);
    if (direction.who == Dog) {
        figure.triggers.push_back(
            Typed("Highfold.TriggerAnimationMarker", {{"time", start}, {"trigger", direction.what}}));
        return OfTheDog;
    }
    figure.motions.push_back({start, start + found->second, direction.what});
    return found->second;
}

// Words in the scene

double Staging::Say(const Direction& direction, const Action& action, double start) {
    // The number counts the texts of the whole chapter, not of the action, so no two keys are the
    // same.
    const std::string key = "words_" + std::to_string(action.id) + "_" + std::to_string(m_words.size() + 1);
    m_words.push_back({key, direction.words});
    const auto length = double(direction.words.Length());
    // The longer of the two languages sets both values, so one timing serves either. A length of
    // 20 gives 2 seconds and a width of 390.
    const double seconds = 1.2 + 0.04 * length, width = 90 + 15 * length;
    // A subtitle has no speaker, so it must be done before FigureOf, which would fail for the
    // empty name.
    if (direction.kind == Direction::Kind::Subtitle) {
        m_subtitles.push_back(Typed("Highfold.SubtitleClip", {{"start", start}, {"duration", seconds}, {"Text", key}}));
        return seconds;
    }
    Figure& figure = FigureOf(direction);
    const char* side = m_view && figure.place.x > m_view->x ? "Left" : "Right"; // where there is room
    if (direction.kind == Direction::Kind::Bubble) {
        figure.bubbles.push_back(
            Typed("Highfold.SpeechBubbleClip",
                  {{"start", start}, {"duration", seconds}, {"Text", key}, {"BubbleWidth", width}, {"Side", side}}));
    } else {
        constexpr double AfterTyping = 1;
        const Json text = Typed("Kesmar.UI.LocalizedSdfText", {{"key", "DIALOGUES/" + key}});
        // A held bubble is an object of its own, named after its key, and the track below finds it
        // by that name. It takes one second of the clock, however long its text is.
        m_heldBubbles.push_back(Members{
            {"name", key},
            {"base", "/story/scene/HeldBubble"},
            {"rect", Members{{"size", List{width, 100}}}},
            {"components", List{Typed("Highfold.SpeechBubble",
                                      {{"target", "Cutscene/People/" + direction.who + "/Head"}, {"Side", side}}),
                                Typed("Highfold.DialogueBubble", {{"cutscene", "Cutscene"}})}},
            {"change", Members{{"Text", Members{{"components", List{text}}}}}}});
        const Json clip = Typed("Engine.TimelineClip", {{"start", start}, {"duration", AfterTyping}});
        m_heldBubbleTracks.push_back(
            Typed("Engine.ActivationTrack", {{"object", "Words/" + key}, {"clips", List{clip}}}));
        return AfterTyping;
    }
    return seconds;
}

double Staging::Play(const Direction& direction, const Action& action, double start) {
    const std::string& name = direction.what;
    const double seconds = m_stock.LengthOfTimeline(m_set.Asset(name), direction.source);
    if (m_nested) direction.source.Fail("an action plays one timeline at most");
    m_nested = {name, start};
    m_nestedDirectors.push_back(Members{
        {"name", name},
        {"components", List{Typed("Engine.Director", {{"timeline", m_set.Asset(name)}, {"root", "Cutscene"}})}}});
    m_mappings.push_back(
        Members{{"clipName", name}, {"action", ActionAsset(action)}, {"director", "Cutscene/" + name}});
    // An empty animation makes Skeleton leave this stretch without a clip, so that "rest" does not
    // fill it while the timeline plays.
    for (auto& [who, figure] : m_figures) figure.motions.push_back({start, start + seconds, ""});
    // Where the timeline leaves the camera is not tracked, so the next move writes its view
    // outright, even if it is the same as before.
    m_view.reset();
    return seconds;
}

// The files

// A skeleton runs on with its last animation after a skip, so "rest" fills every gap.
Json Staging::Skeleton(const std::string& who, const Figure& figure) const {
    List clips;
    double time = 0;
    // Appends a clip from the end of the last one to `end`. Motions that overlap are cut: after a
    // walk from 2 to 4, a gesture from 2 to 3.4 adds nothing. An empty name moves the time on
    // without a clip.
    const auto playUntil = [&](double end, const std::string& animation) {
        if (end > time && !animation.empty()) {
            clips.push_back(Typed("ArmatureClip", {{"start", time},
                                                   {"duration", end - time},
                                                   {"animationName", animation},
                                                   {"loop", animation == "rest" || animation == "walk"}}));
        }
        time = std::max(time, end);
    };
    for (const Motion& motion : figure.motions) {
        playUntil(motion.start, "rest");
        playUntil(motion.end, motion.animation);
    }
    // Uses the clock's final value, so this holds after the whole chapter has been staged.
    playUntil(m_time, "rest");
    return Typed("ArmatureTrack", {{"object", "People/" + who + "/Body"}, {"clips", clips}});
}

Json Staging::Timeline() const {
    List tracks = m_heldBubbleTracks;
    // A list without parts gets no track. That also covers a set without a wheel: the staging then
    // accepts no wheel marker, so the empty name never ends up in a path.
    const auto add = [&](const char* type, const std::string& object, const char* field, const List& parts) {
        if (!parts.empty()) tracks.push_back(Typed(type, {{"object", object}, {field, parts}}));
    };
    const auto addPresence = [&](const std::string& object, const Presence& presence) {
        List clips;
        for (const auto& [start, end] : presence.spans) {
            Members fields = {{"start", start}};
            // A span that is still open belongs to something that stays to the last, and its clip
            // gets no duration.
            if (end) fields.push_back({"duration", *end - start});
            clips.push_back(Typed("Engine.TimelineClip", fields));
        }
        add("Engine.ActivationTrack", object, "clips", clips);
    };

    add("Engine.AnimationTrack", "Anchor", "clips", m_cameraMoves);
    for (const auto& [name, presence] : m_props) addPresence("Set/Props/" + name, presence);
    for (const auto& [who, figure] : m_figures) {
        addPresence("People/" + who, figure.presence);
        add("Engine.AnimationTrack", "People/" + who, "clips", figure.moves);
        add("Engine.Track", "People/" + who + "/Body", "markers", figure.triggers);
        add("Highfold.SpeechBubbleTrack", "Words/" + who, "clips", figure.bubbles);
        if (who != Dog) tracks.push_back(Skeleton(who, figure));
    }
    add("Engine.Track", "Set/" + m_set.wheel, "markers", m_wheelMarkers);
    add("Highfold.SubtitleTrack", "Words/Subtitle", "clips", m_subtitles);
    add("Engine.SoundTrack", ".", "clips", m_sounds);
    add("Engine.ControlTrack", ".", "clips", m_controlClips);
    tracks.push_back(Typed("Highfold.CutsceneSignalTrack", {{"trackType", "Dialogue"}, {"markers", m_signals}}));
    tracks.push_back(Typed("Highfold.CutsceneSignalTrack", {{"trackType", "EnfOfAction"}, {"markers", m_ends}}));
    return Members{{"markers", m_actionMarkers}, {"tracks", tracks}};
}

// Gives the object its name in Hotspots and ends its path in Scene, which have to agree.
static std::string HotspotName(const Action& action) { return "Hotspot" + std::to_string(action.id); }

List Staging::Hotspots() const {
    List hotspots;
    for (const Action& action : m_play.actions) {
        if (action.spot.empty()) continue;
        const Place& spot = Find(m_set.spots, action.spot, action.source);
        hotspots.push_back(Members{
            {"name", HotspotName(action)},
            {"base", "/story/scene/Hotspot"},
            {"position", List{spot.x, spot.y}},
            {"components", List{Typed("Highfold.CutsceneActionHotspot", {{"nextActionData", ActionAsset(action)}})}}});
    }
    return hotspots;
}

Json Staging::Scene() const {
    List people, bubbles = m_heldBubbles, hotspotPaths;
    for (const auto& [who, figure] : m_figures) {
        people.push_back(
            Members{{"name", who}, {"base", figure.asset}, {"tag", "CutsceneCharacter"}, {"active", false}});
        // Matches Timeline, which writes a bubble track just for those who have bubbles.
        if (figure.bubbles.empty()) continue;
        const Json bubble = Typed("Highfold.SpeechBubble", {{"target", "Cutscene/People/" + who + "/Head"}});
        bubbles.push_back(Members{{"name", who}, {"base", "/story/scene/Bubble"}, {"components", List{bubble}}});
    }
    for (const Action& action : m_play.actions) {
        if (!action.spot.empty()) hotspotPaths.push_back("Cutscene/Hotspots/" + HotspotName(action));
    }

    Members set = {{"name", "Set"}, {"base", m_set.Asset(m_set.name)}};
    if (!m_set.wheel.empty())
        set.push_back(
            {"change", Members{{m_set.wheel, Members{{"components", List{Typed("Highfold.TriggerAnimation")}}}}}});
    // Played timelines become direct children of the root, because Play refers to their directors
    // as "Cutscene/" and the name.
    List children = m_nestedDirectors;
    children.push_back(set);

    const auto layer = [](const std::string& name, double share) {
        return Members{{"transform", "Cutscene/Set/" + name}, {"impact", List{share, 0, 0}}};
    };
    const Json anchor = Typed("Highfold.TransformAnchor", {{"targets", List{layer("Far", 0.3), layer("Near", -0.15)}}});
    const Json normalizer = Typed("HotspotSizeNormalizer", {{"hotspots", hotspotPaths}});
    // The names in here are parts of paths written elsewhere. Components spell them from the root,
    // as in "Cutscene/People/", while tracks leave the root out and begin with "People/", so
    // renaming an object means changing both.
    const Members root = {
        {"name", "Cutscene"},
        {"base", "/story/scene/Cutscene"},
        {"components", List{Typed("Engine.Director", {{"timeline", SceneFolder(m_play) + "Root"}}),
                            Typed("Highfold.CutsceneController", {{"nestedTimelines", m_mappings},
                                                                  {"resources", SceneFolder(m_play) + "Resources"}})}},
        {"change", Members{{"Anchor", Members{{"components", List{anchor}}}},
                           {"People", Members{{"children", people}}},
                           {"Words", Members{{"children", bubbles}}},
                           {"Hotspots", Members{{"components", List{normalizer}}, {"children", Hotspots()}}}}},
        {"children", children}};
    return Members{{"objects", List{root}}};
}

} // namespace StoryMaker
