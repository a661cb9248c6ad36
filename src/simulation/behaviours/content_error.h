#pragma once

#include <stdexcept>
#include <string>
#include <type_traits>

class Record;
class VariableObject;

// A record asked for something that is not there: the target of an event without one, a monkey that is a
// Plimp. A kind just throws it; the step around it is logged and skipped, and the match goes on.
struct ContentError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Logs the mistake once, under the name of the card, hero or effect that carries the record.
void ReportContentError(const VariableObject& owner, const ContentError& error);

// Runs one step of the owner's rules. A wrong record ends it with an empty result: false, 0, no targets.
template <class Step>
auto SkipIfWrong(const VariableObject& owner, Step&& step) -> decltype(step())
{
	try {
		return step();
	} catch (const ContentError& error) {
		ReportContentError(owner, error);
		return decltype(step())();
	}
}

// Stands around the work of a record that asks other rules in order to answer, or creates objects while it attaches, because
// those may lead back to it.
// Throws ContentError when that record is at work already.
class OpenQuestion {
public:
	explicit OpenQuestion(const Record& asker);
	OpenQuestion(const OpenQuestion&) = delete;
	~OpenQuestion() { innermost = outer; }

private:
	const Record& asker;
	const OpenQuestion* outer;

	static inline thread_local const OpenQuestion* innermost = nullptr;
};

[[noreturn]] void ThrowMissing(const char* what);

// The object that a step cannot do without: Need(parameters.from, "a source").
template <class T>
T& Need(T* object, const char* what)
{
	if (!object)
		ThrowMissing(what);
	return *object;
}
