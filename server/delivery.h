#pragma once

#include "core/meta/config/master_configuration.h"
#include "core/wire/delivery.h"
#include "server/exchange.h"
#include "server/served_folder.h"

#include <string>
#include <vector>

namespace Server {

// The content that games fetch. The server applies operations with the very configuration that it delivers.
class Delivery {
public:
    static constexpr const char* ConfigurationFile = "masterConfig.json";

    explicit Delivery(std::string folder); // throws when it holds no configuration that can be read

    const ServedFolder& Folder() const { return m_folder; }
    const std::string& ConfigurationText();
    const Core::GameShared::MasterConfiguration& Configuration();
    Wire::AssetInfos Describe(const std::vector<std::string>& names, const std::string& origin) const;

private:
    void Reload();

    const ServedFolder m_folder;
    std::string m_text;
    Core::GameShared::MasterConfiguration m_configuration;
};

} // namespace Server
