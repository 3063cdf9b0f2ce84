#pragma once

#include <string>

// Runs the servers without a game until an interrupt.
int runServers(const std::string& host, int port, const std::string& progressFile);
