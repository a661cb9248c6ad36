/*
 * Ties message callbacks to the life or the active state of a scene object, and checks which
 * messages are heard. The fixture's callback appends each sound to one string, so its content
 * shows both the calls and their order.
 */
#include "engine/scene/scene_loop.h"
#include "spare/tools/message_listener.h"

#include <gtest/gtest.h>

namespace {

struct Chimed : Message<char> {};

class Listening : public testing::Test {
protected:
	static void Send(char sound) { Messaging<Chimed>::Send(sound); }

	SceneObject& object = SceneObject::Create("ear");
	std::string heard;
	Chimed::Callback hear = {this, [this](char sound) { heard += sound; }};
};

TEST_F(Listening, APlainTargetThatLeavesInMidMessageIsNotCalledThoughItsObjectLives)
{
	// Registered first, this callback runs before hear and removes it while the message is still
	// being sent.
	Messaging<Chimed>::Register({this, [&](char) { Messaging<Chimed>::Unregister(hear); }});
	ListenWhileAlive<Chimed>(object, hear);
	Send('a');
	EXPECT_EQ(heard, "");
}

TEST_F(Listening, WhileActiveFollowsTheHierarchy)
{
	SceneObject& child = SceneObject::Create("child", &object);
	// Listening starts under an inactive parent, so a is missed. After that b and d arrive while
	// the parent is active, and destroying the child ends it.
	object.SetActive(false);
	ListenWhileActive<Chimed>(child, hear);
	Send('a');
	object.SetActive(true);
	Send('b');
	object.SetActive(false);
	Send('c');
	object.SetActive(true);
	Send('d');
	child.Destroy();
	Send('e');
	ListenWhileActive<Chimed>(object, hear);
	Send('f');
	EXPECT_EQ(heard, "bdf");
}

TEST_F(Listening, WhileAliveEndsOnceWithTheObjectActiveOrNot)
{
	for (const bool active : {true, false}) {
		SceneObject& owner = SceneObject::Create("owner");
		owner.SetActive(active);
		ListenWhileAlive<Chimed>(owner, hear);
		MessageListener::ListenWhileAlive(owner, [&] { heard += '('; }, [&] { heard += ')'; });
		Send('a');
		owner.Destroy();
		Send('b');
		// The b shows that destruction silences the callback before the next frame. The step gives
		// a late or repeated end call its chance to appear.
		SceneLoop::Step();
	}
	EXPECT_EQ(heard, "(a)(a)");
}

} // namespace
