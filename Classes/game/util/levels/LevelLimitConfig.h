#pragma once

#include <string>
#include <vector>

// A requirement on an outfit: so many of the worn items must have all of this. What is empty asks for nothing.
struct DressLimitStruct {
    int id = 0;
    int taskId = 0; // or a contest
    int count = 0;
    int part = 0; // a dress type, or from 200 on a dress group
    std::vector<std::string> styleParameters, styleTags, partTags;
    std::vector<std::string> colors; // tags, or dress groups as numbers
    std::vector<std::string> materials;
    std::string event;
    std::string text; // as players read it
    bool flag = false;
};

class LevelLimitConfig {
public:
    static std::vector<DressLimitStruct> getDressLimitByTaskId(int taskId);
};
