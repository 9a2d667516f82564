#pragma once

#include "client/common.h"
#include "client/framework/localization/localization_key.h"
#include "engine/content/asset.h"

#include <vector>

namespace Highfold {

// How a long chain of matches and boosters within one move is praised.
class ComboVisualData : public Engine::DataAsset {
public:
    struct ComboDetails {
        int ComboCount = 0; // the length of the chain
        Ref<Engine::SceneObject> EffectBlueprint;
        std::vector<LocalizationKey> ComboTexts; // one of them, by chance

        int LastRandom = 0; // the text shown last, which does not come twice in a row
    };

    std::vector<ComboDetails> ComboDetail; // the shortest chain first

private:
    BOOST_DESCRIBE_CLASS(ComboVisualData, (Engine::DataAsset), (ComboDetail), (), ())
};
BOOST_DESCRIBE_STRUCT(ComboVisualData::ComboDetails, (), (ComboCount, EffectBlueprint, ComboTexts))

} // namespace Highfold
