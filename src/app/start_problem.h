#pragma once

#include <exception>

// Shows why the game cannot begin, and a button that quits. StartServices comes first.
void ShowStartProblem(std::exception_ptr problem);
