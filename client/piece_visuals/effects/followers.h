#pragma once

#include "client/common.h"
#include "engine/objects/transform.h"

// Keeps its object above or below another one.
class FollowHorizontally : public Engine::Component {
public:
    Ref<Engine::SceneObject> goToFollow;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(FollowHorizontally, (Engine::Component), (goToFollow), (), ())
};

// Turns like another object.
class CopyRotation : public Engine::Component {
public:
    Ref<Engine::Transform> copyFrom;
    void update() override { transform()->setAngles(copyFrom->angles()); }

private:
    BOOST_DESCRIBE_CLASS(CopyRotation, (Engine::Component), (copyFrom), (), ())
};

// Stands where another object stands, and turns like it.
class CopyTransform : public Engine::Component {
public:
    Ref<Engine::Transform> copyFrom;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(CopyTransform, (Engine::Component), (copyFrom), (), ())
};
