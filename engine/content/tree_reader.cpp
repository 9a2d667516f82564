/*
 * Turns JSON files into scenes, templates and assets in the current World. The read functions each
 * set up a TreeReader, which builds the objects through build and change and notes the JSON of
 * their components in m_unread; readFields fills these in afterwards. A reference that is met
 * while filling goes to Content::resolve, which asks Assets for a path with a leading slash and
 * the current reader for any other. Readers can nest, when reading one file leads to another, so
 * s_current and m_outer together form a stack.
 */
#include "engine/content/tree_reader.h"

#include "engine/content/inlaid.h"
#include "engine/content/project.h"
#include "engine/content/type_table.h"
#include "engine/log/log.h"
#include "engine/objects/world.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

// Reads one file in two passes: first all objects and components, then their fields, which may refer to any of them.
class TreeReader {
public:
    explicit TreeReader(std::string path)
        : m_path(std::move(path)), m_document(textOf(m_path)), m_outer(std::exchange(s_current, this)) {}
    // Hands the place back to the reader that was current before, so readers must end in the
    // reverse order of their making, as local variables do.
    ~TreeReader() { s_current = m_outer; }
    TreeReader(const TreeReader&) = delete;
    static TreeReader* current() { return s_current; }

    Base::JsonView json() const { return m_document.root(); }

    SceneObject* addRoot(Base::JsonView node, std::string name) {
        SceneObject* root = build(node, nullptr, std::move(name));
        m_roots.push_back(root);
        return root;
    }
    void readFields() {
        for (const auto& [object, json] : m_unread) {
            // The Ref is empty if the component was destroyed after its JSON had been noted.
            if (object) readFields(*object, json);
        }
    }
    void readFields(Object& object, Base::JsonView json);
    const std::vector<SceneObject*>& roots() const { return m_roots; }

    // The object at a path of names, which begins at the root of a template and above the roots of a scene.
    SceneObject* find(std::string_view path) const;
    // To be set before any field is read, because find follows different rules for templates and
    // scenes.
    bool isTemplate = false;

    // An error in a piece of the file ends only that piece.
    template<class Piece> void attempt(Piece piece) {
        try {
            piece();
        } catch (const Base::JsonError& reason) {
            // Only a JsonError ends here, with the path of the file in front. Other exceptions,
            // such as the one from textOf, go on to the caller.
            Log::error(m_path + ": " + reason.what());
        }
    }

private:
    static std::string textOf(const std::string& path) {
        auto text = Assets::read(path);
        if (!text) throw std::runtime_error("the file cannot be read");
        return std::move(*text);
    }

    SceneObject* build(Base::JsonView node, Transform* parent, std::string name);
    void change(SceneObject& object, Base::JsonView node);
    void changeComponents(SceneObject& object, Base::JsonView list);
    void readPose(Transform& transform, Base::JsonView node);

    static inline TreeReader* s_current = nullptr;

    const std::string m_path;
    const Base::JsonDocument m_document;
    // Must stay below m_document: members are initialised in this order, so a file that cannot be
    // read or parsed throws before s_current is changed. The destructor would not run then to set
    // it back.
    TreeReader* const m_outer;
    std::vector<SceneObject*> m_roots;
    // The views point into m_document, so they are good only as long as this reader.
    std::vector<std::pair<Ref<Component>, Base::JsonView>> m_unread;
};

static const Class& typeNamed(Base::JsonView name) {
    const Class* type = findType(name.text());
    if (!type) name.fail("unknown type " + std::string(name.text()));
    return *type;
}

// Makes one object with all that its node holds, calling itself through change for the children.
// The failures for a missing template or rect type come before an object is made, so such a node
// leaves nothing behind. The given name serves only a new object; a duplicate gets its name from
// the template or from the node.
SceneObject* TreeReader::build(Base::JsonView node, Transform* parent, std::string name) {
    World& world = World::current();
    SceneObject* object = nullptr;
    if (const Base::JsonView base = node["base"]) {
        const auto original = Assets::get<SceneObject>(base.text());
        if (!original) base.fail("there is no template " + std::string(base.text()));
        object = world.duplicate(*original).first;
    } else {
        // The rect type is looked up by name, so this code does not depend on the interface;
        // without it in the type table the node is refused.
        const Class* transform = node["rect"] ? findType("Engine.UiRect") : &Class::of<Transform>();
        if (!transform) node.fail("rects need the interface");
        object = &world.build(std::move(name), *transform);
    }
    if (parent) world.attach(object->place(), parent);
    change(*object, node);
    return object;
}

// Applies a node to an object that is new or comes from a template. The order matters: removals
// come before components, so that a node can remove a type and list it again to get a fresh one,
// and changes come before children, so that they meet only what was there already and not what
// this node adds.
void TreeReader::change(SceneObject& object, Base::JsonView node) {
    // Also holds the members that are handled elsewhere, such as "base" and "children", so that
    // the loop does not report them as unknown.
    constexpr std::string_view known[] = {"name",     "base",   "active",   "layer",   "tag",
                                          "keep",     "rect",   "scale",    "remove",  "components",
                                          "children", "change", "position", "rotation"};
    World& world = World::current();
    for (const Base::JsonView member : node) {
        attempt([&] {
            const std::string_view key = member.key();
            if (key == "name") {
                object.setName(std::string(member.text()));
            } else if (key == "active") {
                // Stores only the flag; nothing is woken or put to sleep here.
                object.m_isActiveSelf = member.flag();
            } else if (key == "keep") {
                object.m_isKept = member.flag();
            } else if (key == "tag") {
                object.setTag(std::string(member.text()));
            } else if (key == "layer") {
                const int layer = Project::get().layer(member.text());
                // The error leaves the layer as it was.
                if (layer < 0) member.fail("unknown layer");
                object.setLayer(layer);
            } else if (std::find(std::begin(known), std::end(known), key) == std::end(known)) {
                member.fail("unknown member");
            }
        });
    }
    // The pose is one piece: after an error in the position, rotation and scale are not read
    // either.
    attempt([&] { readPose(object.place(), node); });
    if (const Base::JsonView types = node["remove"]) {
        for (const Base::JsonView type : types) {
            attempt([&] {
                const Class& unwanted = typeNamed(type);
                for (const Ref<Component>& component : object.getAll<Component>()) {
                    if (component->type() == unwanted) world.destroyNow(*component);
                }
            });
        }
    }
    if (const Base::JsonView components = node["components"]) changeComponents(object, components);
    if (const Base::JsonView changes = node["change"]) {
        for (const Base::JsonView member : changes) {
            attempt([&] {
                const Ref<Transform> child = object.place().child(member.key());
                if (!child) member.fail("there is no such object in the template");
                // A null removes the child that the template brought; anything else is applied to
                // it like a node of its own.
                if (member.isNull()) {
                    world.destroyNow(*child->object());
                } else {
                    change(*child->object(), member);
                }
            });
        }
    }
    if (const Base::JsonView children = node["children"]) {
        for (const Base::JsonView child : children) {
            // Each child is a piece of its own, so a bad one does not cost its siblings. "Object"
            // is the name until the node gives another.
            attempt([&] { build(child, &object.place(), "Object"); });
        }
    }
}

// An entry gives fields to the component of its type that the template has brought, or adds a new one.
void TreeReader::changeComponents(SceneObject& object, Base::JsonView list) {
    // A copy from before the loop, so that a component added by one entry is not mistaken for a
    // brought one by the next.
    const std::vector<Ref<Component>> brought = object.getAll<Component>();
    // Lets each brought component serve one entry only. If the template has two of a type and the
    // list names it three times, the first two entries go to these two in order and the third adds
    // a new one.
    std::vector<const Component*> taken;
    for (const Base::JsonView entry : list) {
        attempt([&] {
            const Base::JsonView name = entry["type"];
            if (!name) entry.fail("a component needs a type");
            const Class& type = typeNamed(name);
            const auto found = std::find_if(brought.begin(), brought.end(), [&](const Ref<Component>& component) {
                return component->type() == type &&
                       std::find(taken.begin(), taken.end(), component.get()) == taken.end();
            });
            Component& component = found != brought.end() ? **found : World::current().build(object, type);
            taken.push_back(&component);
            if (const Base::JsonView enabled = entry["enabled"]) component.setEnabled(enabled.flag());
            // The fields wait until all objects stand, because they may refer to objects that come
            // later in the file.
            m_unread.emplace_back(&component, entry);
        });
    }
}

void TreeReader::readPose(Transform& transform, Base::JsonView node) {
    // The rect holds fields of the transform's own type, so it waits in m_unread like the JSON of
    // a component.
    if (const Base::JsonView rect = node["rect"]) m_unread.emplace_back(&transform, rect);
    if (const Base::JsonView json = node["position"]) {
        Vector3 position = transform.localPosition();
        Base::read(position, json);
        transform.setLocalPosition(position);
    }
    if (const Base::JsonView json = node["rotation"]) {
        Vector3 angles = transform.localAngles();
        // A single number turns around z only and keeps the other two: angles of 10, 20, 0 with a
        // rotation of 45 become 10, 20, 45.
        json.isNumber() ? void(angles.z = json.real32()) : Base::read(angles, json);
        transform.setLocalAngles(angles);
    }
    if (const Base::JsonView json = node["scale"]) {
        Vector3 scale = transform.localScale();
        Base::read(scale, json);
        transform.setLocalScale(scale);
    }
}

// A member that is called m_sprite may be spelled "sprite".
static const Base::Field* fieldNamed(const Base::Record& record, std::string_view name) {
    const auto& fields = record.fields();
    // Searches from the back, so the last of several matching fields wins.
    const auto found = std::find_if(fields.rbegin(), fields.rend(), [&](const Base::Field& field) {
        return field.name == name || (field.name.starts_with("m_") && field.name.substr(2) == name);
    });
    return found == fields.rend() ? nullptr : &*found;
}

// Fills one object from its JSON. Its type must have gone through addTypes, which sets the
// description. Each member is a piece of its own, so a bad one keeps its old value or what was
// read of it, and the others still follow.
void TreeReader::readFields(Object& object, Base::JsonView json) {
    const Base::Record& record = object.type().description->type.record();
    for (const Base::JsonView member : json) {
        // These two were already used when the component was made.
        if (member.key() == "type" || member.key() == "enabled") continue;
        attempt([&] {
            const Base::Field* field = fieldNamed(record, member.key());
            if (!field) member.fail(std::string(object.type().name) + " has no such field");
            // The offset counts from the start of the complete object. The cast to void pointer
            // finds that start even where the Object part does not lie at the beginning.
            Base::read(*field->type, static_cast<char*>(dynamic_cast<void*>(&object)) + field->offset, member);
        });
    }
}

SceneObject* TreeReader::find(std::string_view path) const {
    if (m_roots.empty()) return nullptr;
    if (isTemplate) {
        if (path == ".") return m_roots.front();
        const Ref<Transform> child = m_roots.front()->place().child(path);
        return child ? child->object().get() : nullptr;
    }
    // "Room/Door/Handle" is split into the root "Room" and the rest "Door/Handle", which is looked
    // up below it. Without a slash the whole path is the name of a root.
    const std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject* root : m_roots) {
        if (root->name() != first) continue;
        if (first.size() == path.size()) return root;
        const Ref<Transform> child = root->place().child(path.substr(first.size() + 1));
        // Roots may share a name, so the search goes on with the next one if this one has no such
        // child.
        if (child) return child->object().get();
    }
    return nullptr;
}

// Offers candidates to take until it accepts one, which is how the kind that a field needs is
// matched. For a path within the file the object itself comes first and then its components, so a
// reference to a component is written as the path of its object. If nothing fits, the error is
// raised at the JSON of the reference.
void Content::resolve(Base::JsonView json, Base::FunctionRef<bool(Object*)> take) {
    const std::string_view path = json.text();
    if (path.starts_with('/')) {
        if (Assets::find(path, take)) return;
        json.fail("there is no such asset of the kind that is needed: " + std::string(path));
    }
    const TreeReader* reader = TreeReader::current();
    SceneObject* object = reader ? reader->find(path) : nullptr;
    if (!object) json.fail("there is no object " + std::string(path));
    if (take(object)) return;
    for (const Ref<Component>& component : object->getAll<Component>()) {
        if (take(component.get())) return;
    }
    json.fail("the object has no such component: " + std::string(path));
}

// "ui/Button" gives "Button". Without a slash rfind gives npos, and adding 1 wraps to 0, which
// keeps the whole name.
static std::string lastPart(std::string_view name) { return std::string(name.substr(name.rfind('/') + 1)); }

Ref<Object> readTemplate(const Assets::File& file) {
    TreeReader reader(file.path);
    reader.isTemplate = true;
    SceneObject* root = reader.addRoot(reader.json(), lastPart(file.name));
    // Needed for a template that is based on another one, since build then ignores the name it is
    // given.
    if (!reader.json()["name"]) root->setName(lastPart(file.name));
    World::current().own(*root);
    // Remembered before the fields are read, so that a reference that leads back to this file can
    // find the object instead of reading the file again.
    Assets::remember(file, root);
    reader.readFields();
    return root;
}

static Ref<Object> readAsset(TreeReader& reader, const Assets::File& file, const Class& type) {
    const Ref<Asset> asset = makeAsset(lastPart(file.name), type);
    // Comes before the fields for the same reason as in readTemplate.
    Assets::remember(file, asset);
    reader.readFields(*asset, reader.json());
    return asset;
}

Ref<Object> readDataAsset(const Assets::File& file) {
    TreeReader reader(file.path);
    const Base::JsonView name = reader.json()["type"];
    if (!name) reader.json().fail("an asset needs a type");
    return readAsset(reader, file, typeNamed(name));
}

Ref<Object> readAsset(const Assets::File& file, const Class& type) {
    TreeReader reader(file.path);
    return readAsset(reader, file, type);
}

// Makes an asset from JSON inside the file that is being read, and therefore needs a current
// reader, which also puts its own path in front of errors in the fields.
std::shared_ptr<Asset> Content::readInlaid(Base::JsonView json) {
    const Base::JsonView name = json["type"];
    TreeReader* reader = TreeReader::current();
    if (!name || !reader) json.fail("an asset needs a type and a file");
    const Class& type = typeNamed(name);
    const Ref<Asset> asset = makeAsset(std::string(type.shortName), type);
    // The pointer does not delete the asset but has it destroyed, and the Ref in the deleter is
    // empty if that has already happened. Made before the fields are read, so an exception there
    // also destroys the asset.
    const std::shared_ptr<Asset> owner(asset.get(), [asset](Asset*) {
        if (asset) destroyNow(asset);
    });
    reader->readFields(*asset, json);
    return owner;
}

// Throws if the file cannot be read or has no list of objects; after that a bad root is only
// logged and left out.
std::vector<SceneObject*> readScene(const std::string& path) {
    TreeReader reader(path);
    const Base::JsonView objects = reader.json()["objects"];
    if (!objects) reader.json().fail("a scene needs a list of objects");
    for (const Base::JsonView object : objects) {
        reader.attempt([&] { reader.addRoot(object, "Object"); });
    }
    // Runs after the loop, so that a component in the first root can refer to something in the
    // last.
    reader.readFields();
    return reader.roots();
}

} // namespace Engine
