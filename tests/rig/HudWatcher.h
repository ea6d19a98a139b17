// Adds what a player sees, hears and does in a match to the events that TestClient::Tell() returns:
//
//     phase ePlaying
//     buttons Shoot, Drive, -, Pass, -
//     pair 7 Shoot                            direction and command, as sent
//     board 02 : 00
//     event Goal                              sound event; steps and dribbles are left out
#pragma once

namespace hc {

class TestClient;

// Watches the client until it quits.
void WatchHud(TestClient& client);

}  // namespace hc
