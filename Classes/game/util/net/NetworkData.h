#pragma once

// What the generic sender adds to a request.
struct NetworkData {
    bool addUserCode = false;      // "code": the player's
    bool addStamina = false;       // "stamina": what the player has now
    bool zeroTimestamp = false;    // for polls
    bool addToken = false;         // the session's
    bool addTransactionId = false; // "tranid": a fresh one
    bool showCoverLayer = false;   // the busy cover stays up until the reply is there
};
