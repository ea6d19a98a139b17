// Adds to what a TestClient tells the things that a player of a match sees, hears and does, each when it is news:
//
//     phase ePlaying
//     buttons Shoot, Dribble, -, Pass, -
//     pair 7 Shoot                            direction and command, as they went out
//     board 02 : 00
//     event Goal                              of the sound; steps and dribbles are left out
#pragma once

namespace hc {

class TestClient;

// Until the client quits.
void WatchHud(TestClient& client);

}  // namespace hc
