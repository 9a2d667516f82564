#pragma once

#include "client/framework/tasks/yield.h"
#include "client/online/backend/assets.h"

#include <memory>
#include <optional>
#include <string>

namespace Dunmere {

// One request to the backend's asset service, which a task waits for and then reads. The backend's callbacks hold it
// too, so the task may end first.
class AssetRequest final : public Kesmar::Yield {
public:
    using Names = Velcor::Assets::Names;

    struct Failure {
        Names missing; // that the backend does not have
        Velcor::Assets::ErrorCode code;
        std::string message;
    };

    static std::shared_ptr<AssetRequest> Load(const Names& names);
    static std::shared_ptr<AssetRequest> LoadMetadata(const Names& names);
    static std::string ChecksumOf(const std::string& name); // of a downloaded file; throws when it is gone

    void Update(Kesmar::Managers::Clock&) override {}

    Velcor::Assets::Paths files; // the answer to `Load`
    Velcor::Assets::Infos infos; // the answer to `LoadMetadata`
    std::optional<Failure> failure;

private:
    static Velcor::Assets::ErrorCallback Failing(std::shared_ptr<AssetRequest> request);
};

} // namespace Dunmere
