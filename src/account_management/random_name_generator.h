#pragma once

#include "engine/core/task.h"
#include "vessa/deployment.h"

struct AccountManagementConfig;

namespace AccountScreens {

// Makes names for children, who may not choose their own: two harmless words and some digits.
class RandomNameGenerator {
public:
	// Throws std::invalid_argument for a list without words.
	RandomNameGenerator(std::vector<std::string> first, std::vector<std::string> second);

	// From the service's list of words, of which the device keeps a copy.
	static Task<RandomNameGenerator> GetRandomNameGenerator(AccountManagementConfig config, Vessa::Environments environment);

	std::string GetNewName() const;

	// Digits are added up to this length; the words are never cut.
	int MaxNameLength = 14;
	int MaxNumberCount = 5;

private:
	std::vector<std::string> FirstWords;
	std::vector<std::string> SecondWords;
};

} // namespace AccountScreens
