#pragma once

#include <string>

// The ten style parameters, in five opposed pairs. A piece of clothing has one of each pair.
enum class ParaType : int { None, A1, A2, B1, B2, C1, C2, D1, D2, E1, E2 };

// The codes of the tables, "A1" to "E2". Any other text reads as A1, and any other value is written as "A1".
ParaType stringToParaType(const std::string& code);
std::string paraTypeToString(ParaType type);
bool isParaString(const std::string& code);
std::string getParaIconFileByParaType(ParaType type);
