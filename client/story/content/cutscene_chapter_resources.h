#pragma once

#include "client/common.h"
#include "engine/content/asset.h"

#include <string>
#include <vector>

namespace Highfold {

// The pictures that the dialogue lines of one scene may name: small ones beside the text, and large ones in the scene.
class CutsceneChapterResources : public Engine::DataAsset {
public:
    using Template = Ref<Engine::SceneObject>;

    const std::vector<Template>& ReferenceImages() const { return m_referenceImages; }
    const std::vector<Template>& FeaturedImages() const { return m_featuredImages; }
    // None, with a warning, for an unknown name.
    Template FindReferenceImage(const std::string& name) const { return FindDialogueResource(name, m_referenceImages); }
    Template FindFeaturedImage(const std::string& name) const { return FindDialogueResource(name, m_featuredImages); }

private:
    static Template FindDialogueResource(const std::string& name, const std::vector<Template>& list);

    std::vector<Template> m_referenceImages, m_featuredImages;

    BOOST_DESCRIBE_CLASS(CutsceneChapterResources, (Engine::DataAsset), (), (), (m_referenceImages, m_featuredImages))
};

} // namespace Highfold
