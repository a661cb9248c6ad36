/*
 * Logs mistakes in rule records, throws for missing objects and detects a record whose answer
 * depends on itself.
 */
#include "simulation/behaviours/content_error.h"

#include "engine/core/log.h"
#include "simulation/objects/variable_object.h"

void ReportContentError(const VariableObject& owner, const ContentError& error)
{
	EngineLog::ErrorOnce(std::string(owner.dataName) + ": " + error.what());
}

OpenQuestion::OpenQuestion(const Record& asker) : asker(asker), outer(innermost)
{
	for (const OpenQuestion* open = outer; open; open = open->outer) {
		if (&open->asker == &asker)
			throw ContentError("a rule depends on its own answer");
	}
	// Linked only after the check, so a throwing constructor, whose destructor never runs, leaves
	// the chain as it was.
	innermost = this;
}

void ThrowMissing(const char* what)
{
	throw ContentError(std::string("a rule needs ") + what);
}
