/*
 * Changes the client's state, logging first because the assignment overwrites the old value.
 */
#include "client/common/ClientStatus.h"

#include "base/Debug.h"

namespace hc {

void ClientStatus::set_curClientState(ClientState state) {
    Debug::LogFormat("Change state: {0} to {1}", curClientState, state);
    curClientState = state;
}

}  // namespace hc
