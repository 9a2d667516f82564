/*
 * Passes the end of the clip on as a game signal.
 */
#include "client/piece_visuals/effects/blob_control.h"

#include "client/common.h"
#include "client/framework/signals/game_events.h"

void BlobControl::BlobAnimationEnd() { Signals::Fire<Dunmere::GameEvents::SplashAnimationEnd>(); }
