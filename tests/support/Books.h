#pragma once

class Player;
namespace outside {
class LocalServers;
}

// Fails the test for everything that the client believes about its player and that a fresh save doesn't say. It changes
// nothing on either side.
void expectBooksBalance(Player& player, outside::LocalServers& servers);
