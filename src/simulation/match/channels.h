#pragma once

// The two kinds of channel that the trigger bus is made of.
//
// A subscriber may name a subject. It is then called only when the channel's first argument is that
// very object, and costs nothing otherwise: every card of both decks waits for its own play, and the
// legal actions ask about each hand card after every command.

#include "common/collections/arena.h"
#include "common/collections/small_list.h"
#include "simulation/forward.h"

#include <functional>

class Channel;

// A subscriber's place in an event list: its level minus the priority that its owner, if it has one,
// reports at the moment of the firing. Higher values run first.
struct EventPriority {
	int Value() const;

	int level = 0;
	const PlayerObject* owner = nullptr;
};

// What a channel keeps about one subscriber, until the match ends. Also the handle to leave with.
class Subscription {
public:
	// Takes effect from the next firing or question on. A second call does nothing.
	void Remove();

	EventPriority priority;

private:
	friend class Channel;
	friend class Subject;

	// The channel is repeated in the list, so that a search need not visit each subscription.
	struct Listing {
		const Channel* channel;
		Subscription* subscription;
	};

	// Even the plainest card answers several hooks.
	using List = SmallList<Listing, 4>;

	List* listedIn = nullptr;
	size_t number = 0;
};

// Something that subscribers can single out. It lists them itself, whatever their channel.
class Subject {
private:
	friend class Channel;

	mutable Subscription::List subscriptions;
};

// What event lists and hooks have in common: subscribers in the order in which they joined.
class Channel {
public:
	Channel() = default;
	Channel(const Channel&) = delete;

protected:
	using Snapshot = SmallList<Subscription*>;

	template <class Signature>
	struct Subscriber : Subscription {
		explicit Subscriber(std::function<Signature> callback) : callback(std::move(callback)) {}

		std::function<Signature> callback;
	};

	template <class Signature>
	Subscription& Join(std::function<Signature> callback, const Subject* subject)
	{
		return Enlist(everJoined.Create<Subscriber<Signature>>(std::move(callback)), subject);
	}

	bool IsUnused() const { return joinCount == 0; }
	Snapshot InPriorityOrder(const Subject* subject) const;

	Snapshot InJoiningOrder(const Subject* subject) const
	{
		Snapshot snapshot;
		if (subject) {
			for (const auto& [channel, subscription] : subject->subscriptions) {
				if (channel == this)
					snapshot.push_back(subscription);
			}
		}
		if (!withoutSubject.empty())
			MergeThoseWithoutSubject(snapshot);
		return snapshot;
	}

	static const Subject* SubjectAmong() { return nullptr; }

	template <class First, class... Rest>
	static const Subject* SubjectAmong(const First& first, const Rest&...)
	{
		if constexpr (std::is_pointer_v<First>)
			return first;
		else if constexpr (requires { first.size(); })
			return nullptr;
		else
			return &first;
	}

private:
	Subscription& Enlist(Subscription& subscription, const Subject* subject);
	void MergeThoseWithoutSubject(Snapshot& snapshot) const;

	size_t joinCount = 0;
	Subscription::List withoutSubject;
	Arena everJoined;
};

// Announces that something happened. A firing calls those who were subscribed when it began, also one
// that is removed meanwhile: by descending priority, and in the order of joining among equals.
template <class... Args>
class EventList : public Channel {
public:
	using Action = std::function<void(Args...)>;

	Subscription& Add(EventPriority priority, Action action, const Subject* subject = nullptr)
	{
		Subscription& subscription = Join(std::move(action), subject);
		subscription.priority = priority;
		return subscription;
	}

	void Fire(Args... args) const
	{
		if (IsUnused())
			return;
		for (const Subscription* subscription : InPriorityOrder(SubjectAmong(args...)))
			static_cast<const Entry*>(subscription)->callback(args...);
	}

private:
	using Entry = Subscriber<void(Args...)>;
};

// Asks a yes-or-no question. Members are asked in the order of joining until one departs from the
// default; a member whom the question does not concern answers the default.
template <bool kDefault, class... Args>
class Hook : public Channel {
public:
	using Member = std::function<bool(Args...)>;

	static constexpr bool kUnconcerned = kDefault;

	Subscription& Add(Member member, const Subject* subject = nullptr) { return Join(std::move(member), subject); }

	bool Ask(Args... args) const { return IsUnused() ? kDefault : AskEach(InJoiningOrder(SubjectAmong(args...)), args...); }

	// Ask as a function, for many questions in a row about one subject: its members are looked up only once.
	class Asker {
	public:
		Asker(const Hook& hook, const Subject& subject) : members(hook.InJoiningOrder(&subject)) {}

		// Without members, every answer is the default.
		bool HasMembers() const { return !members.empty(); }
		bool operator()(Args... args) const { return AskEach(members, args...); }

	private:
		const Snapshot members;
	};

	Asker AskerAbout(const Subject& subject) const { return {*this, subject}; }

private:
	using Entry = Subscriber<bool(Args...)>;

	static bool AskEach(const Snapshot& members, Args... args)
	{
		for (const Subscription* member : members) {
			if (static_cast<const Entry*>(member)->callback(args...) != kDefault)
				return !kDefault;
		}
		return kDefault;
	}
};

// Yes, unless a member says no.
template <class... Args>
using PermissionHook = Hook<true, Args...>;

// No, unless a member says yes.
template <class... Args>
using RequirementHook = Hook<false, Args...>;
