#pragma once

#include "config/tables/Items.h"

// Clothes that replace a part of the body.
class ModelConfigHelper {
public:
    static const ModelTemplate* getModelConfig(int modelId) { return ModelTemplate::find(modelId); }
    static bool isSpecialModel(int modelId) { return ModelTemplate::get(modelId).hide == 1; }
};
