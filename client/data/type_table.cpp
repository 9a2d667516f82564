/*
 * Lists the component types of the data folder in one constant table, so that the engine can know
 * them by type. A new component here needs its own entry.
 */
#include "client/type_table.h"

#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/bundles/asset_download_popup.h"
#include "client/data/player.h"

using Engine::type;

const Engine::Types dataTypes = {
    type<Kesmar::AssetBundleDownloader>(), type<Kesmar::AssetBundleManager>(),
    type<Dunmere::AssetBundlePolicy>(),    type<Dunmere::Player>(),
    type<Dunmere::AssetDownloadPopup>(),
};
