#pragma once

#include "engine/data/Value.h"

#include <string>
#include <utility>
#include <vector>

// One event for the publishing partner: an action and its parameters, in order.
class BrightmereEvent {
public:
    explicit BrightmereEvent(std::string action, engine::ValueList parameters = {});

    const std::string& action() const { return action_; }
    // The partner knows these by their place: "v1", "v2" ... Up to eight.
    void addParam(const engine::Value& value) { parameters_.push_back(value.asText()); }
    const std::vector<std::string>& parameters() const { return parameters_; }
    void addParam_Tidal(std::string key, std::string value);
    void addPropParam_Tidal(std::string key, std::string value);

    // Takes the next sequence number of this run.
    std::string printInJsonFormat_Tidal() const;

private:
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    std::string action_;
    std::vector<std::string> parameters_;
    Pairs named_, properties_;
};
