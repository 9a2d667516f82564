/*
 * Packs folders into zip archives and works out which bundles need which. `packBundles` collects
 * the names first, because each bundle path in a JSON file is checked against them. Then it packs
 * folder by folder and notes the direct needs, and when these are complete it follows them to the
 * indirect ones. `packManifest` puts the resulting entries into an archive of their own.
 */
#include "engine/content/bundle_packer.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "base/pack/zip.h"
#include "engine/content/files.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>

namespace Engine {

namespace {

using BundleNeeds = std::map<std::string, std::set<std::string>>; // the bundles that each one's files name

// The form of a `.asset.json` file that holds a manifest.
struct ManifestFile {
    std::string type = "Engine.BundleManifest";
    std::vector<BundleManifest::Entry> bundles;
};
BOOST_DESCRIBE_STRUCT(ManifestFile, (), (type, bundles))

} // namespace

static std::string archiveOf(const std::string& name, std::vector<Base::Pack::ZipFile> files) {
    files.push_back({std::string(Bundle::IndexFile), Base::toJson(Bundle::Index{name})});
    // A directory is listed in no fixed order. Without sorting, equal content could give other
    // bytes and another hash.
    std::ranges::sort(files, {}, &Base::Pack::ZipFile::name);
    return Base::Pack::writeZip(files);
}

static void addNamedBundles(Base::JsonView json, const BundleNeeds& known, std::set<std::string>& names) {
    for (const Base::JsonView inner : json) addNamedBundles(inner, known, names);
    if (!json.isText() || !json.text().starts_with(Bundle::Folder)) return;
    const std::string_view rest = json.text().substr(Bundle::Folder.size());
    // "/bundles/harbour/Crane" leaves "harbour/Crane" and then "harbour". Without a further slash
    // the whole rest is the name.
    const std::string name(rest.substr(0, rest.find('/')));
    if (!known.contains(name)) json.fail("there is no bundle " + name);
    names.insert(name);
}

static std::string packFolder(const std::filesystem::path& folder, BundleNeeds& needs) {
    const std::string name = folder.filename();
    std::vector<Base::Pack::ZipFile> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::filesystem::path& path = entry.path();
        if (entry.is_directory() || path.extension() == ".svg") continue; // its picture lies beside it
        try {
            auto bytes = Files::read(path);
            if (!bytes) throw std::runtime_error("the file cannot be read");
            if (path.extension() == ".json") addNamedBundles(Base::JsonDocument(*bytes).root(), needs, needs[name]);
            files.push_back({path.lexically_relative(folder), std::move(*bytes)});
        } catch (const std::runtime_error& reason) {
            throw std::runtime_error(path.string() + ": " + reason.what());
        }
    }
    return archiveOf(name, std::move(files));
}

// What a bundle needs comes before it.
static void addDependencies(const std::string& name, const BundleNeeds& needs, std::set<std::string>& seen,
                            std::vector<std::string>& order) {
    for (const std::string& needed : needs.at(name)) {
        // Marking before going down ends rings: when town needs harbour and harbour needs town,
        // the list of town is just harbour. When harbour needs sea instead, sea is added inside
        // the call for harbour, and town gets sea, harbour.
        if (!seen.insert(needed).second) continue;
        addDependencies(needed, needs, seen, order);
        order.push_back(needed);
    }
}

std::vector<PackedBundle> packBundles(const std::string& folder) {
    BundleNeeds needs;
    // Each folder that is not empty gets an entry now, so that its name is known before the first
    // file is scanned.
    for (const std::string& name : Files::list(folder)) {
        const auto path = Files::below(folder, name);
        if (!path) throw std::runtime_error(folder + "/" + name + ": this is no name for a bundle");
        // The build's copy keeps the empty folders of what was removed.
        if (std::filesystem::is_directory(*path) && !std::filesystem::is_empty(*path)) needs[name];
    }
    std::vector<PackedBundle> bundles;
    for (const auto& [name, needed] : needs) {
        PackedBundle& bundle = bundles.emplace_back();
        bundle.name = name;
        bundle.bytes = packFolder(std::filesystem::path(folder) / name, needs);
        bundle.hash = Base::Pack::hex(Base::Pack::md5(bundle.bytes));
    }
    // This cannot be done in the loop above: a bundle may need one that is packed later, whose own
    // needs are unknown until then.
    for (PackedBundle& bundle : bundles) {
        // A bundle may name its own assets and so be among its own needs. Being seen from the
        // start keeps it out of its list.
        std::set<std::string> seen = {bundle.name};
        addDependencies(bundle.name, needs, seen, bundle.dependencies);
    }
    return bundles;
}

std::string packManifest(const std::string& name, const std::vector<PackedBundle>& bundles) {
    ManifestFile manifest;
    // Copying into `Entry` drops the bytes; the manifest carries names, hashes and dependencies.
    manifest.bundles.assign(bundles.begin(), bundles.end());
    return archiveOf(name, {{std::string(BundleManifest::AssetName) + ".asset.json", Base::toJson(manifest)}});
}

} // namespace Engine
