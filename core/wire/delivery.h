#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Core::Wire {

struct SignedConfiguration {
    std::string configuration; // the JSON text in URL-safe Base64
    std::string signature;     // of that, as a request to the path would be signed
};
BOOST_DESCRIBE_STRUCT(SignedConfiguration, (), (configuration, signature))

struct GetConfiguration {
    static constexpr const char* Path = "/backend/configuration";
    using Answer = SignedConfiguration;
};
BOOST_DESCRIBE_STRUCT(GetConfiguration, (), ())

struct AssetInfo {
    std::string Name;
    std::string Hash; // MD5 in lower case
    std::string CdnUrl;
    std::int64_t Size = 0;
    std::int64_t Modified = 0; // in seconds since 1970
};
BOOST_DESCRIBE_STRUCT(AssetInfo, (), (Name, Hash, CdnUrl, Size, Modified))

struct AssetInfos {
    std::vector<AssetInfo> assets; // unknown names are left out
};
BOOST_DESCRIBE_STRUCT(AssetInfos, (), (assets))

struct DescribeAssets {
    static constexpr const char* Path = "/backend/assets/describe";
    using Answer = AssetInfos;
    std::vector<std::string> names;
    Texts profile;
};
BOOST_DESCRIBE_STRUCT(DescribeAssets, (), (names, profile))

struct AssetNames {
    std::optional<std::vector<std::string>> names; // a hollow answer must not pass for an empty list
};
BOOST_DESCRIBE_STRUCT(AssetNames, (), (names))

struct ListAssets {
    static constexpr const char* Path = "/backend/assets/list";
    using Answer = AssetNames;
};
BOOST_DESCRIBE_STRUCT(ListAssets, (), ())

} // namespace Core::Wire
