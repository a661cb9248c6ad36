#pragma once

#include "engine/core/fields.h"

// The content of the save files in tests.
struct TestSave {
	int level = 0;
	std::string notes;

	FIELDS(level, notes)
};
