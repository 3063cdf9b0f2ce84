# Clang compiles the game in half the time that GCC takes.
find_program(CMAKE_CXX_COMPILER NAMES clang++-16 clang++ REQUIRED)
find_program(CMAKE_C_COMPILER NAMES clang-16 clang REQUIRED)
