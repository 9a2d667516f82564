#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/interface/image.h"

#include <cstdint>

namespace Dunmere {

// Asks before bundles are downloaded, and shows how far the download is and how it has ended. It does not ask for a
// small one, nor a player who has said yes before: then "OnYes" runs as soon as it gets its content.
// Content: "downloadSize" in bytes, "OnYes", "OnNo"; "hasAllowedDownloads" and "askAnyway" overrule the saved yes.
class AssetDownloadPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    Task CoAppear() override;

    void YesClicked();
    void NoClicked() { RunCallback("OnNo"); }

    void SetDownloadedBytes(std::int64_t bytes);
    void SetFinished();
    void SetError();

private:
    void ShowDownloading(bool isDownloading); // or the question

    std::int64_t m_downloadSizeBytes = 0;
    bool m_autoDownload = false; // it was too small to ask, and the popup closes by itself
    Ref<Engine::Image> m_background;

    BOOST_DESCRIBE_CLASS(AssetDownloadPopup, (Kesmar::UI::Popup), (YesClicked, NoClicked), (), (m_background))
};

} // namespace Dunmere
