#pragma once

#include <string>

// Runs the servers without a game until an interrupt; with seconds, no longer than those.
int runServers(const std::string& host, int port, const std::string& progressFile, double seconds);
