#pragma once

#include "engine/objects/scene_object.h"

// Tells the first scene that its opening clip is over.
class BlobControl : public Engine::Component {
public:
    void BlobAnimationEnd();

private:
    BOOST_DESCRIBE_CLASS(BlobControl, (Engine::Component), (BlobAnimationEnd), (), ())
};
