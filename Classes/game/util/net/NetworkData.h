#pragma once

// What the generic sender adds to a request.
struct NetworkData {
    bool addUserCode = false;   // "code": the player's
    bool addStamina = false;    // "stamina": what the player has now
    bool zeroTimestamp = false; // for polls
    bool addToken = false;      // the session's
    // "tranid": the request counts once, however often it is tried (Attempts.h). Its reply also comes when the scene
    // has been left, so a screen's callback needs whileShown().
    bool addTransactionId = false;
    bool showCoverLayer = false; // the busy cover stays up until the reply is there
    bool addRepeat = false;      // "repeat": 1 when this transaction has been sent before
    // The parameters, between blanks, that may change by themselves between two tries of one transaction, as "stamina"
    // does.
    const char* unsteady = "";
    // She has shared something or watched a film for it, so a second one is a deed of its own and no second try.
    bool isEarned = false;
    // It only asks, so she can't have chosen it in place of another request, nor another in place of it.
    bool isQuestion = false;
};

// The price of a refresh falls between two tries, until it is free.
constexpr char WhatWaitingChanges[] = "diamond type";
