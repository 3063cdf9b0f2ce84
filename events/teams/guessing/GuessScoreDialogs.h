#pragma once

class PBase;
struct ActivityTemplate;

// Sells attempts at guessing for diamonds.
class GuessScoreBuyTimesView {
public:
    static void showView(PBase* scene);
};

// The rewards of an event's row, each for its tokens. The competition has no other stall.
class GuessScoreExchangView {
public:
    static void showView(const ActivityTemplate& event, PBase* scene);
};

// The event of guessing that is open; 0 for none.
int openGuessScoreEvent();
