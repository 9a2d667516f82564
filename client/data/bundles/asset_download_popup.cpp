/*
 * Drives the view through tags that switch between the question, the progress, the end and an
 * error. SetContent decides whether to ask and stores the size, so it has to run before
 * SetDownloadedBytes and SetFinished, which measure against that size. A yes, clicked or
 * automatic, runs "OnYes"; the progress and the outcome then come in through the public setters.
 */
#include "client/data/bundles/asset_download_popup.h"

#include "client/data/player.h"
#include "client/framework/localization/formatting.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

void AssetDownloadPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    constexpr std::int64_t Megabyte = 1 << 20;
    Popup::SetContent(std::move(content));
    const auto player = Player::Instance();
    const bool isAllowed = GetContentValue("hasAllowedDownloads", player->HasAllowedDownloads());
    m_downloadSizeBytes = GetContent<std::int64_t>("downloadSize");
    // The limit is in units of 1048576 bytes: with a limit of 10, a download of 10485759 bytes
    // starts by itself and one of 10485760 asks. With permission already given this stays false,
    // so the popup does not close by itself.
    m_autoDownload =
        !isAllowed &&
        m_downloadSizeBytes < player->MasterConfig()->clientConfig.downloadSizeMBWithoutPermissionCheck * Megabyte;

    SetTagContent("errorState", false);
    SetTagContent("isFinished", false);
    SetTagContent("downloadSizeText", Kesmar::Formatting::FormatDownloadSize(m_downloadSizeBytes));
    SetDownloadedBytes(0);
    ShowDownloading(m_autoDownload);
    if (m_autoDownload) {
        // Runs after the tags are set, so whatever the callback reports at once is not
        // overwritten. Unlike YesClicked, this does not record a permission.
        RunCallback("OnYes");
    } else if (isAllowed && !GetContent<bool>("askAnyway")) {
        YesClicked();
    }
}

Task AssetDownloadPopup::CoAppear() {
    constexpr float Duration = 0.75f;
    const Engine::Colour from = m_background->colour();
    for (float time = 0; time < Duration;) {
        time += Engine::Time::delta();
        if (m_background) {
            // The last frame can overshoot the duration, so the ratio is capped: 0.8 s of 0.75 s
            // counts as 1, and the fade ends at full alpha.
            m_background->setColour({from.r, from.g, from.b, std::lerp(from.a, 1.f, std::min(time / Duration, 1.f))});
        }
        co_yield nullptr;
    }
    if (exists()) {
        OnAppeared();
    } else {
        Engine::Log::warning("AssetDownloadPopup was destroyed during CoAppear");
    }
}

void AssetDownloadPopup::YesClicked() {
    Player::Instance()->LocalData().hasAllowedDownloads = true;
    RunCallback("OnYes");
    ShowDownloading(true);
}

void AssetDownloadPopup::ShowDownloading(bool isDownloading) {
    SetTagContent("askPermission", !isDownloading);
    SetTagContent("downloading", isDownloading);
}

void AssetDownloadPopup::SetDownloadedBytes(std::int64_t bytes) {
    // Without a known size the bar stays at 0, which avoids a division by zero.
    SetTagContent("progress", m_downloadSizeBytes > 0 ? float(bytes) / float(m_downloadSizeBytes) : 0.f);
    SetTagContent("downloadedSizeText", Kesmar::Formatting::FormatDownloadSize(bytes));
}

void AssetDownloadPopup::SetFinished() {
    SetDownloadedBytes(m_downloadSizeBytes);
    SetTagContent("title", "ASSET_DOWNLOAD/downloadDoneTitle");
    SetTagContent("isFinished", true);
    if (m_autoDownload) Close();
}

void AssetDownloadPopup::SetError() {
    // Hides both the question and the progress, since either may be showing when the error comes.
    SetTagContent("askPermission", false);
    SetTagContent("downloading", false);
    SetTagContent("errorState", true);
}

} // namespace Dunmere
