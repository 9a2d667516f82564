/*
 * Keeps the configuration's text and its parsed form in step with the file in the folder, and
 * describes the files there that a client asks for. Both getters reload first and return
 * references to members, so a later call may change what an earlier one gave.
 */
#include "server/delivery.h"

#include "base/fields.h"
#include "base/pack/crypto.h"

#include <set>

namespace Server {

Delivery::Delivery(std::string folder) : m_folder(std::move(folder)) { Reload(); }

void Delivery::Reload() {
    const std::string path = m_folder.Path() + "/" + ConfigurationFile;
    auto file = m_folder.Read(ConfigurationFile);
    if (!file || file->bytes.empty()) throw std::runtime_error(path + ": It cannot be read");
    // Unchanged bytes are not parsed again, and references given out earlier keep their content.
    if (file->bytes == m_text) return;
    try {
        m_configuration = Base::fromJson<Core::GameShared::MasterConfiguration>(file->bytes);
    } catch (const Base::JsonError& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
    // Set only after parsing has succeeded, so a broken file leaves text and configuration
    // matching, and the next call tries it again.
    m_text = std::move(file->bytes);
}

const std::string& Delivery::ConfigurationText() {
    Reload();
    return m_text;
}

const Core::GameShared::MasterConfiguration& Delivery::Configuration() {
    Reload();
    return m_configuration;
}

Wire::AssetInfos Delivery::Describe(const std::vector<std::string>& names, const std::string& origin) const {
    const std::set<std::string> wanted(names.begin(), names.end());
    Wire::AssetInfos infos;
    // Going through the folder's own names leaves out unknown ones, and asking twice adds nothing.
    for (const std::string& name : m_folder.Names()) {
        const auto file = wanted.contains(name) ? m_folder.Read(name) : std::nullopt;
        if (!file) continue;
        infos.assets.push_back({.Name = name,
                                .Hash = Base::Pack::hex(Base::Pack::md5(file->bytes)),
                                .CdnUrl = origin + Wire::FilesPath + name,
                                .Size = std::int64_t(file->bytes.size()),
                                .Modified = file->modified});
    }
    return infos;
}

} // namespace Server
