#pragma once

#include <string>
#include <vector>

// A reply that has been tampered with.
struct Damage {
    std::string what; // in words
    std::string reply;
};

// What is done to a real reply. Usually a few damages, each to many members at once. The environment variable DAMAGE
// asks for more: a number for so many random mixtures, "each" for every member in every way.
std::vector<Damage> damagesOf(const std::string& reply);
// The same for a save, which many tours begin with: usually one mixture, another for each `turn`.
std::vector<Damage> damagesOfSave(const std::string& reply, unsigned turn);
