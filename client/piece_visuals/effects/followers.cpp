/*
 * Each frame these copy another object's place in world space: one takes only its x, the other
 * position and angles.
 */
#include "client/piece_visuals/effects/followers.h"

void FollowHorizontally::update() {
    if (!goToFollow) return;
    Vector3 place = transform()->position();
    place.x = goToFollow->transform()->position().x;
    transform()->setPosition(place);
}

void CopyTransform::update() {
    transform()->setPosition(copyFrom->position());
    transform()->setAngles(copyFrom->angles());
}
