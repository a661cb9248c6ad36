#pragma once

#include <string>

class InGameUI;
class MatchSimulator;

// Where a screen that has shown all its records disagrees with the match: one line for each fault, or nothing. It looks at
// units and their places, hands, offered cards and belts, at every variable that a view holds, and at the numbers written.
std::string Disagreements(const InGameUI& screen, MatchSimulator& sim);
