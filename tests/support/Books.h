#pragma once

class Player;
namespace outside {
class LocalServers;
}

// Fails the test for everything that the client believes about its player and that a fresh save doesn't say. It changes
// nothing on either side, but lets two seconds pass where they differ, and looks again.
void expectBooksBalance(Player& player, outside::LocalServers& servers);
