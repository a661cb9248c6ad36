/*
 * Pins down how listeners are registered for a message type, told of a message and removed again.
 * A callback is known by its target and function together, and a message goes to its listeners in
 * the order of registration until one throws. The listeners belong to the message type, not to an
 * object, so the tests that use Rang share one list.
 */
#include "common/basics/messaging.h"

#include <gtest/gtest.h>

namespace {

// Both carry a char, so only the type keeps their listeners apart.
struct Rang : Message<char> {};
struct Knocked : Message<char> {};

struct Ear {
	void Hear(char sound) { heard += sound; }
	void HearTwice(char sound) { heard += {sound, sound}; }

	std::string heard;
};

TEST(Messaging, KnowsACallbackByItsTargetAndFunction)
{
	Ear left, right;
	// An empty callback is ignored; otherwise the last check would still find a listener.
	Messaging<Rang>::Register({});
	Messaging<Rang>::Register({&left, &Ear::Hear});
	// Registering twice counts once, so left hears a single "a". Right hears "a" and "aa", then
	// "bb" once Hear is removed.
	Messaging<Rang>::Register({&left, &Ear::Hear});
	Messaging<Rang>::Register({&right, &Ear::Hear});
	Messaging<Rang>::Register({&right, &Ear::HearTwice});
	Messaging<Rang>::Unregister({&left, &Ear::HearTwice});
	Messaging<Rang>::Send('a');
	Messaging<Knocked>::Send('x');

	Messaging<Rang>::Unregister({&left, &Ear::Hear});
	Messaging<Rang>::Unregister({&right, &Ear::Hear});
	Messaging<Rang>::Send('b');

	EXPECT_EQ(left.heard, "a");
	EXPECT_EQ(right.heard, "aaabb");
	Messaging<Rang>::Unregister({&right, &Ear::HearTwice});
	EXPECT_FALSE(Messaging<Rang>::HasListeners());
}

TEST(Messaging, EachFunctionWithStateIsItsOwnCallback)
{
	Ear ear;
	std::vector<Rang::Callback> callbacks;
	for (const char letter : {'a', 'b'}) {
		const auto hear = [&ear, letter](char) { ear.Hear(letter); };
		// The order is lambda a, function a, lambda b, function b, all with the same target. The
		// first message gives "aabb"; without callbacks[2] the second gives "aab".
		callbacks.insert(callbacks.end(), {{&ear, hear}, {&ear, std::function<void(char)>(hear)}});
	}
	for (const Rang::Callback& callback : callbacks)
		Messaging<Rang>::Register(callback);
	Messaging<Rang>::Register(callbacks[0]);
	Messaging<Rang>::Send('-');
	Messaging<Rang>::Unregister(callbacks[2]);
	Messaging<Rang>::Send('-');
	EXPECT_EQ(ear.heard, "aabbaab");
}

TEST(Messaging, ASecondBaseUnregistersInItsDestructor)
{
	struct First {
		virtual ~First() = default;
	};
	struct Second {
		// This pointer differs from the address of the whole object, as First lies before Second.
		// The callback registered through Both must be found all the same.
		virtual ~Second() { Messaging<Rang>::Unregister({this, &Second::Hear}); }
		void Hear(char) {}
	};
	struct Both : First, Second {};
	{
		Both both;
		Messaging<Rang>::Register({&both, &Both::Hear});
		EXPECT_TRUE(Messaging<Rang>::HasListeners());
	}
	EXPECT_FALSE(Messaging<Rang>::HasListeners());
}

TEST(Messaging, ChangesDuringAMessageWaitUnlessATargetMayBeGone)
{
	// Static, because a lambda that becomes a plain function pointer cannot capture.
	static std::string overheard;
	void (*const overhear)(char) = [](char sound) { overheard += sound; };
	overheard.clear();

	Ear first, late, leaving;
	// During 'a', late is added but has to wait for 'b'. Leaving has a target that may be gone and
	// is skipped at once, while overhear has none and still hears 'a'.
	const auto meddle = [&](char) {
		Messaging<Rang>::Register({&late, &Ear::Hear});
		Messaging<Rang>::Unregister({&leaving, &Ear::Hear});
		Messaging<Rang>::Unregister(overhear);
	};
	Messaging<Rang>::Register({&first, meddle});
	Messaging<Rang>::Register({&leaving, &Ear::Hear});
	Messaging<Rang>::Register(overhear);
	Messaging<Rang>::Send('a');
	Messaging<Rang>::Send('b');

	EXPECT_EQ(late.heard, "b");
	EXPECT_EQ(overheard, "a");
	EXPECT_EQ(leaving.heard, "");
}

TEST(Messaging, TellsAMessageOfItsFirstListenerAndOfLosingItsLast)
{
	static std::string told;
	struct Watched : Message<char> {
		static void StartTracking() { told += '('; }
		static void StopTracking() { told += ')'; }
	};

	told.clear();
	Ear ear;
	// Removing from an empty list must not report a stop.
	Messaging<Watched>::Unregister({&ear, &Ear::Hear});
	Messaging<Watched>::Register({&ear, &Ear::Hear});
	Messaging<Watched>::Register({&ear, &Ear::HearTwice});
	Messaging<Watched>::Unregister({&ear, &Ear::Hear});
	EXPECT_EQ(told, "(");
	Messaging<Watched>::Unregister({&ear, &Ear::HearTwice});
	Messaging<Watched>::Register({&ear, &Ear::Hear});
	// Cleaning up counts as losing the last listener, which gives the second closing bracket.
	MessagingExtensions::CleanupAll();
	EXPECT_EQ(told, "()()");
}

TEST(Messaging, AFailureReachesTheSenderAndEndsTheMessage)
{
	Ear ear;
	Messaging<Rang>::Register({&ear, [](char) { throw std::runtime_error("deaf"); }});
	Messaging<Rang>::Register({&ear, &Ear::Hear});
	EXPECT_THROW(Messaging<Rang>::Send('a'), std::runtime_error);
	EXPECT_EQ(ear.heard, "");
}

} // namespace
