/*
 * Turns the screenplays of a story into a map from file path to file content; nothing is written
 * to disk here. Ids are checked over all screenplays first, then a Writer takes the chapters in
 * order and adds the files of each at once. On the way it gathers what only the whole story can
 * tell: the texts of all chapters, the people who speak, the faces they make and the list of
 * chapters. Finish turns these into the shared files, so it must come last, and only once, as it
 * gives the map away.
 */
#include "app/story_maker/story_files.h"

#include "app/story_maker/staging.h"
#include "base/text.h"

#include <algorithm>
#include <regex>
#include <set>

namespace StoryMaker {

static const std::string Detective = "Maren"; // stands on the left
static const std::string DataFolder = "/bundles/cutscenes_data/";

// A skin outside the table becomes "Custom". Callers then pass the skin's own name along, since
// several custom skins share that one emotion.
static std::string EmotionOfSkin(const std::string& skin) {
    static const std::map<std::string, std::string> emotions = {
        {"natural", "Natural_1"}, {"dry", "Natural_2"},       {"determined", "Determined"}, {"nervous", "Nervous"},
        {"sad", "Sad"},           {"surprised", "Surprised"}, {"angry", "Angry"},           {"excited", "Excited"},
        {"curious", "Curious"},   {"unseen", "NoPortrait"}};
    const auto found = emotions.find(skin);
    return found == emotions.end() ? "Custom" : found->second;
}

static std::string CharacterBundle(const std::string& who) { return "character_" + Base::lower(who); }

// The one on the other side who was seen last in this dialogue, else the next to be; none if nobody is.
static const Line* ListenerOf(const Dialogue& dialogue, std::size_t index) {
    const Line& spoken = dialogue[index];
    if (!spoken.IsSeen()) return nullptr;
    // The detective has one side and everybody else the other, so two people who both aren't the
    // detective never listen to each other here.
    const auto isOpposite = [&](const Line& line) {
        return line.IsSeen() && (line.who == Detective) != (spoken.who == Detective);
    };
    // Counts down from the line before this one; at index 0 the loop doesn't run.
    for (std::size_t i = index; i-- > 0;) {
        if (isOpposite(dialogue[i])) return &dialogue[i];
    }
    // Starting at the spoken line itself does no harm, as a line is never opposite to itself.
    const auto later = std::find_if(dialogue.begin() + std::ptrdiff_t(index), dialogue.end(), isOpposite);
    return later == dialogue.end() ? nullptr : &*later;
}

// No line ends between "Mr" and the name.
static std::string Typeset(const std::string& words) {
    // The word boundary keeps words that merely end in "Mr" out. The plain space after the title
    // is part of the match, so the no-break space replaces it.
    static const std::regex title("\\b(Mr|Mrs|Miss) ");
    return std::regex_replace(words, title, "$1\u00a0");
}

namespace {

struct Locale {
    std::string id;
    // Points to the member of Text that holds this language, so that one Table function serves all
    // locales.
    std::string Text::*language;
};
const Locale Locales[] = {{"en-EN", &Text::english}, {"de-DE", &Text::german}};

// The texts of a chapter, or of the whole story.
struct Texts {
    using Group = std::vector<std::pair<std::string, Text>>;
    Group dialogues, actions, items, chapters, episodes;
    // Names and aliases are gathered in the texts of the whole story only; the table of a single
    // chapter has none of them.
    std::set<std::string> names;
    std::map<std::string, Text> aliases;

    Json Table(const Locale& locale) const;
};

// Builds the string table of one locale. The nesting of the groups makes up the path of a text, as
// in UI/EPISODE_NAMES/episode1, which Finish refers to.
Json Texts::Table(const Locale& locale) const {
    const auto in = [&](const auto& group) {
        Members texts;
        for (const auto& [key, text] : group) {
            const std::string& words = text.*locale.language;
            // A missing translation falls back to English, so each key is in every locale: with an
            // empty german, de-DE gets the english words.
            texts.push_back({key, Typeset(words.empty() ? text.english : words)});
        }
        return texts;
    };
    Members characters;
    for (const std::string& name : names) characters.push_back({name, name}); // the same in every language
    characters.push_back({"SPECIAL", Members{{"alias", "???"}}});
    characters.push_back({"CUSTOM_ALIASES", in(aliases)});
    const Members strings = {
        {"CHARACTERS", characters},
        {"DIALOGUES", in(dialogues)},
        {"INVENTORY", Members{{"ITEMS", in(items)}}},
        {"UI",
         Members{{"ACTION_NAMES", in(actions)}, {"CHAPTER_NAMES", in(chapters)}, {"EPISODE_NAMES", in(episodes)}}}};
    return Members{{"name", "Story"}, {"localeId", locale.id}, {"strings", strings}};
}

// Turns one chapter after the other into files.
class Writer {
public:
    explicit Writer(const Stock& stock) : m_stock(stock) {}

    void AddChapter(const Screenplay& play);
    std::map<std::string, std::string> Finish();

private:
    // A second file of the same path replaces the first.
    void Add(const std::string& file, const Json& json) { m_files[file] = json.text(); }
    void AddText(Texts::Group Texts::*group, const std::string& key, const Text& text);
    void AddActions(const Screenplay& play);
    void AddItem(const Item& item);
    Json LinesOf(const Staging::NamedDialogue& dialogue);
    void AddResources(const Screenplay& play, const Staging& staging);
    void AddPeople();

    const Stock& m_stock;
    std::map<std::string, std::string> m_files;
    Texts m_allTexts, m_chapterTexts;
    // LinesOf fills this and the skins while it goes through the chapters; AddPeople reads both at
    // the end.
    std::map<std::string, std::string> m_portraits;       // by person
    std::map<std::string, std::set<std::string>> m_skins; // by person
    // The size of m_chapters is also the number that the next chapter must have.
    List m_chapters, m_sceneMappings;
};

void Writer::AddText(Texts::Group Texts::*group, const std::string& key, const Text& text) {
    // Each text goes into the story's table and the current chapter's. The second one is emptied
    // when the next chapter begins.
    for (Texts* texts : {&m_allTexts, &m_chapterTexts}) (texts->*group).push_back({key, text});
}

void Writer::AddItem(const Item& item) {
    // The name is both the key of the title and the stem of the description's key: item 7 has
    // "item_7" and "item_7_description".
    const std::string name = "item_" + std::to_string(item.id), picture = m_stock.Picture(item.picture, item.source);
    AddText(&Texts::items, name, item.title);
    AddText(&Texts::items, name + "_description", item.text);
    Add(ItemAsset(item) + ".asset.json", Typed("Highfold.JournalItemData", {{"m_id", item.id},
                                                                            {"m_type", item.type},
                                                                            {"m_name", name},
                                                                            {"m_description", name + "_description"},
                                                                            {"m_icon", picture},
                                                                            {"m_journalImage", picture}}));
}

void Writer::AddActions(const Screenplay& play) {
    const auto groups = play.Groups();
    // Actions of one group are alternatives to each other, and all of the following group come
    // next. With the groups {1}, {2, 3}, {4}, action 1 leads to 2 and 3, action 2 has 3 as its
    // alternative and leads to 4, and 4 leads nowhere.
    for (std::size_t i = 0; i < groups.size(); ++i) {
        for (const Action* action : groups[i]) {
            List next, alternatives;
            if (i + 1 < groups.size()) {
                for (const Action* other : groups[i + 1]) next.push_back(ActionAsset(*other));
            }
            for (const Action* other : groups[i]) {
                if (other != action) alternatives.push_back(ActionAsset(*other));
            }
            // An action without an English name gets an empty key and no text, even if it has a
            // German one.
            const std::string name = action->name.english.empty() ? "" : "action_" + std::to_string(action->id);
            if (!name.empty()) AddText(&Texts::actions, name, action->name);
            // The cutscene name must be the one that AddChapter puts into the scene mappings. A
            // "Go" action costs its stars but brings no progress points.
            Members fields = {{"m_id", action->id},
                              {"m_actionType", action->type},
                              {"m_name", name},
                              {"m_cutscene", "cutscene_" + ChapterId(play)},
                              {"m_cost", Members{{"type", "Stars"}, {"amount", action->stars}}},
                              {"m_progressPoints", action->type == "Go" ? 0 : action->stars},
                              {"m_nextActions", next},
                              {"m_alternativeActions", alternatives}};
            if (action->lead) {
                AddItem(*action->lead);
                fields.push_back({"m_lead", ItemAsset(*action->lead)});
            }
            Add(ActionAsset(*action) + ".asset.json", Typed("Highfold.CutsceneActionData", fields));
        }
    }
}

// Besides making the JSON, this records the texts, names, aliases, portraits and skins of the
// dialogue, so it must run exactly once for each.
Json Writer::LinesOf(const Staging::NamedDialogue& dialogue) {
    List lines;
    for (const Line& line : *dialogue.lines) {
        // One entry is pushed for each line, so lines.size() is the index of the current line,
        // here and for ListenerOf below. Keys count from 1: the first line of "talk" is "talk_1".
        // Skipping a line without pushing would shift both.
        const std::string key = dialogue.name + "_" + std::to_string(lines.size() + 1);
        AddText(&Texts::dialogues, key, line.text);
        m_allTexts.names.insert(line.who);
        const std::string& alias = line.alias.english;
        // try_emplace keeps the first alias and gives it back, so a repeated one passes and a
        // different one fails at this line. Only the English is compared.
        if (!alias.empty() && m_allTexts.aliases.try_emplace(line.who, line.alias).first->second.english != alias)
            line.source.Fail("a person can be called by one other name");
        m_portraits[line.who] = m_stock.Portrait(line.who, line.source);
        // Only faces that are seen need a portrait made by AddPeople.
        if (line.IsSeen()) m_skins[line.who].insert(line.emotion);

        const auto customName = [](const std::string& skin) { return EmotionOfSkin(skin) == "Custom" ? skin : ""; };
        Members fields = {{"text", key},
                          {"character", line.who},
                          {"nameStyle", line.nameStyle},
                          {"characterSide", line.who == Detective ? "Left" : "Right"},
                          {"emotion", EmotionOfSkin(line.emotion)},
                          {"customEmotion", customName(line.emotion)},
                          {"referenceImageName", line.showing},
                          {"featuredImageName", line.featuring}};
        if (const Line* listener = ListenerOf(*dialogue.lines, lines.size())) {
            // Both pointers are into the same dialogue, so their order is the order of speaking.
            // Who spoke before keeps the face of that line; who is yet to speak starts out
            // natural, whatever their first line shows.
            const std::string skin = listener < &line ? listener->emotion : "natural";
            // The listener's face needs a portrait too, and "natural" may occur in none of their
            // own lines.
            m_skins[listener->who].insert(skin);
            fields.push_back({"secondCharacter", listener->who});
            fields.push_back({"secondCharacterEmotion", EmotionOfSkin(skin)});
            fields.push_back({"secondCharacterCustomEmotion", customName(skin)});
        }
        lines.push_back(fields);
    }
    return Members{{"lines", lines}};
}

// The pictures that lines show, each in its frame.
void Writer::AddResources(const Screenplay& play, const Staging& staging) {
    // The two kinds of pictures differ only in the field of the line, the frame and the component
    // that draws the picture.
    const auto framed = [&](std::string Line::*field, const std::string& frame, const std::string& component) {
        List templates;
        for (const auto& dialogue : staging.Dialogues()) {
            for (const Line& line : *dialogue.lines) {
                const std::string& name = line.*field;
                const std::string asset = SceneFolder(play) + frame + "/" + name;
                // The template is added right away, so a picture that several lines show is found
                // here the next time and gets into the list once.
                if (name.empty() || m_files.contains(asset + ".template.json")) continue;
                const Json picture = Typed(component, {{"sprite", m_stock.Picture(name, line.source)}});
                Add(asset + ".template.json",
                    Members{{"base", "/story/scene/" + frame},
                            {"change", Members{{"Picture", Members{{"components", List{picture}}}}}}});
                templates.push_back(asset);
            }
        }
        return templates;
    };
    Add(SceneFolder(play) + "Resources.asset.json",
        Typed("Highfold.CutsceneChapterResources",
              {{"m_referenceImages", framed(&Line::showing, "ReferenceImage", "Engine.Image")},
               {"m_featuredImages", framed(&Line::featuring, "FeaturedImage", "Engine.SpriteRenderer")}}));
}

void Writer::AddChapter(const Screenplay& play) {
    // Chapters come in order, without gaps, from 0: after chapters 0 and 1 only number 2 is taken.
    if (play.number != int(m_chapters.size()))
        play.source.Fail("expected chapter " + std::to_string(m_chapters.size()));
    const std::string id = ChapterId(play), scene = "Story_" + id;
    // Chapter 0 is the intro and counts as episode 0; all others belong to episode 1.
    const int episode = play.number == 0 ? 0 : 1;
    // Must come before the first AddText, or the chapter's table would carry the texts of the
    // chapter before.
    m_chapterTexts = {};
    if (!play.episode.english.empty()) {
        // Only one screenplay of the story may name the episode; a second name fails even if it is
        // the same.
        if (!m_allTexts.episodes.empty()) play.episodeSource.Fail("the story has one episode, which has its name");
        AddText(&Texts::episodes, "episode" + std::to_string(episode), play.episode);
    }
    AddText(&Texts::chapters, id, play.title);
    for (const auto& [key, text] : play.texts) AddText(&Texts::dialogues, key, text);

    AddActions(play);
    Members chapter = {{"m_episodeNumber", episode},
                       {"m_chapterNumber", play.number},
                       {"m_firstAction", ActionAsset(play.actions.front())}};
    if (play.notebook) {
        AddItem(*play.notebook);
        chapter.push_back({"m_notebookEntry", ItemAsset(*play.notebook)});
    }
    Add(DataFolder + id + ".asset.json", Typed("Highfold.CutsceneChapterData", chapter));

    // One staging serves the timeline, the scene, the dialogues and the words.
    const Staging staging(play, m_stock);
    Add(SceneFolder(play) + "Root.timeline.json", staging.Timeline());
    Add(SceneFolder(play) + scene + ".scene.json", staging.Scene());
    AddResources(play, staging);
    for (const auto& [key, text] : staging.Words()) AddText(&Texts::dialogues, key, text);
    Members dialogues;
    std::set<std::string> bundles;
    for (const auto& dialogue : staging.Dialogues()) {
        dialogues.push_back({dialogue.name, LinesOf(dialogue)});
        // Takes the lines from the entry just pushed, as another call of LinesOf would add all
        // texts twice.
        Add(SceneFolder(play) + dialogue.name + ".asset.json",
            Typed("Highfold.DialogueData", {{"m_dialugue", dialogues.back().second}}));
        // A set, so a person who speaks often has their bundle listed once.
        for (const Line& line : *dialogue.lines) bundles.insert(CharacterBundle(line.who));
    }

    Add("/delivered/dialogues_" + id + ".json", dialogues);
    // Comes after the last AddText of the chapter, since the dialogue texts are only added while
    // LinesOf runs.
    for (const Locale& locale : Locales)
        Add("/delivered/localization_" + id + "_" + locale.id + ".json", m_chapterTexts.Table(locale));
    m_chapters.push_back(Members{{"episodeNumber", episode},
                                 {"chapterNumber", play.number},
                                 {"chapterDataName", id},
                                 {"additionalAssetBundles", List(bundles.begin(), bundles.end())}});
    m_sceneMappings.push_back(Members{{"cutsceneName", "cutscene_" + id}, {"engineSceneName", scene}});
}

// A portrait for each face that somebody makes.
void Writer::AddPeople() {
    // Runs after all chapters, because a later one may add skins. Every listener also speaks a
    // line of the same dialogue, so whoever has skins has a portrait here. Somebody never seen
    // gets an empty list of emotions.
    for (const auto& [who, portrait] : m_portraits) {
        const std::string folder = "/bundles/" + CharacterBundle(who) + "/";
        List emotions;
        for (const std::string& skin : m_skins[who]) {
            const Json body = Typed("Engine.SkeletonGraphic", {{"initialSkin", skin}});
            Add(folder + skin + ".template.json",
                Members{{"base", portrait}, {"change", Members{{"Body", Members{{"components", List{body}}}}}}});
            // Here customName is the skin in any case, while a dialogue line leaves its custom
            // emotion empty for skins from the table.
            emotions.push_back(
                Members{{"emotion", EmotionOfSkin(skin)}, {"customName", skin}, {"portrait", folder + skin}});
        }
        Add(folder + who + "Emotions.asset.json", Typed("Highfold.DialogueEmotionData", {{"m_emotions", emotions}}));
    }
}

std::map<std::string, std::string> Writer::Finish() {
    AddPeople();
    List characters;
    for (const auto& [who, portrait] : m_portraits)
        characters.push_back(
            Members{{"id", who}, {"assetBundleName", CharacterBundle(who)}, {"emotionsDataName", who + "Emotions"}});
    // The first chapter is the intro and stays out of the episode. MakeStoryFiles refuses an empty
    // story, so there is a first one; if it is the only one, the episode has no chapters.
    const Members episode = {{"episodeNumber", 1},
                             {"episodeName", "UI/EPISODE_NAMES/episode1"},
                             {"chapters", List(m_chapters.begin() + 1, m_chapters.end())}};
    const Members configuration = {{"episodes", List{episode}},
                                   {"intro", m_chapters.front()},
                                   {"characters", characters},
                                   {"sceneMappings", m_sceneMappings}};
    Add("/resources/Story/StoryData.asset.json",
        Typed("Highfold.StoryData",
              {{"m_storyConfiguration", configuration}, {"m_hotspotIconMapping", "/story/scene/HotspotIcons"}}));
    for (const Locale& locale : Locales) Add("/resources/Story/" + locale.id + ".json", m_allTexts.Table(locale));
    Add(DataFolder + "journal_image_episode1.sprite.json",
        Members{{"texture", "/story/pictures/journal_image_episode1"}});
    // A member isn't moved on return by itself; without std::move the whole map would be copied.
    return std::move(m_files);
}

} // namespace

// Saves hold the ids of actions and of journal items, so no two may share one.
static void RefuseSharedIds(const std::vector<std::pair<int, const Source*>>& ids) {
    std::map<int, const Source*> taken;
    // All ids are gathered before any is checked, so that the proposed free id isn't one that a
    // later line uses. emplace keeps the first owner of an id.
    for (const auto& [id, source] : ids) taken.emplace(id, source);
    for (const auto& [id, source] : ids) {
        if (id == 0) source->Fail("an id is above 0");
        const Source& first = *taken.at(id);
        // Owners are told apart by the address of their source; the first one may keep the id.
        if (&first == source) continue;
        // Counts up from the shared id: with 4, 5, 4 the third line fails and is offered 6.
        int free = id;
        while (taken.contains(free)) ++free;
        source->Fail(std::to_string(id) + " is taken by " + first.file + ":" + std::to_string(first.line) + "; " +
                     std::to_string(free) + " is free");
    }
}

std::map<std::string, std::string> MakeStoryFiles(const std::vector<Screenplay>& plays, const Stock& stock) {
    if (plays.empty()) throw std::runtime_error("There is no screenplay");
    // Actions and items are counted apart, so an action and an item may have the same id. Notebook
    // entries and leads are both items and share one list.
    std::vector<std::pair<int, const Source*>> actions, items;
    for (const Screenplay& play : plays) {
        if (play.notebook) items.emplace_back(play.notebook->id, &play.notebook->source);
        for (const Action& action : play.actions) {
            actions.emplace_back(action.id, &action.source);
            if (action.lead) items.emplace_back(action.lead->id, &action.lead->source);
        }
    }
    RefuseSharedIds(actions);
    RefuseSharedIds(items);
    Writer writer(stock);
    // The Writer expects the screenplays sorted by number, as it doesn't sort them itself.
    for (const Screenplay& play : plays) writer.AddChapter(play);
    return writer.Finish();
}

} // namespace StoryMaker
