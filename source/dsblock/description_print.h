/*
 * Texts and numbers that describe a block and its model, with their printing.
 */
#pragma once
#include "dsblock/model_information.h"

struct DescriptiveTexts {
    std::string name, description, version, help;
};
struct BlockDescription {
    DescriptiveTexts block, model;
    bool severalAtATime = false;
    ModelInformation information;
};

void BLO3WRM(const BlockDescription&);    // prints it
