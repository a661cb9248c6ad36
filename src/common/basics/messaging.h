#pragma once

// The message bus: one for each type of message, for the whole process.
//
//     struct CardCrafted : Message<CardId> {};
//
//     Messaging<CardCrafted>::Register({this, &Collection::OnCardCrafted});
//     Messaging<CardCrafted>::Send(card);
//
// A callback whose target is a scene object or component is dropped when that is destroyed. Any other target must
// unregister before it goes.

#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

// An object that can be asked whether it was destroyed, also after its memory has gone.
template <class Target>
concept Watchable = requires(const Target& target) { target.Exists(), target.weak_from_this(); };

// The part of a callback that does not depend on its arguments: who it is, and whether it may still be called.
class CallbackBase {
public:
	// The same target and the same function.
	bool operator==(const CallbackBase& other) const { return identity == other.identity; }

	bool IsNone() const { return identity == Identity(); }
	bool IsAlive() const;

	// A target whose end the bus cannot see.
	bool HasUnwatchedTarget() const { return unwatchedTarget; }

	// From now on the callback ends with this object, if it is of a kind that can be destroyed.
	template <class Target>
	void TieTo(const Target& target)
	{
		if constexpr (Watchable<Target>)
			lifeSigns.push_back([&target, memory = target.weak_from_this()] { return !memory.expired() && target.Exists(); });
	}

protected:
	template <class Target, class Function>
	void Identify(const Target* target, [[maybe_unused]] const Function& function)
	{
		identity = {PartCalled(target, function), typeid(Function)};
		unwatchedTarget = target && !Watchable<Target>;
		if constexpr (!std::is_class_v<Function>)
			std::memcpy(identity.address.data(), &function, sizeof function);
		else if constexpr (!std::is_empty_v<Function>)
			identity.serial = NextSerial();
	}

private:
	struct Identity {
		bool operator==(const Identity&) const = default;

		const void* target = nullptr;
		std::type_index function = typeid(void);

		// Of a function or member function. A lambda that captures nothing is known by its type alone.
		std::array<char, sizeof(void (CallbackBase::*)())> address = {};

		// What holds state cannot be compared, so each callback made of it is a new one.
		uint64_t serial = 0;
	};

	// The base that a member function belongs to has the same address through any pointer, and in any destructor.
	template <class Target, class Method, class Owner>
	static const void* PartCalled(const Target* target, Method Owner::*)
	{
		return static_cast<const Owner*>(target);
	}

	template <class Function>
	static const void* PartCalled(const void* target, const Function&)
	{
		return target;
	}

	static uint64_t NextSerial();

	Identity identity;
	bool unwatchedTarget = false;
	std::vector<std::function<bool()>> lifeSigns;
};

// A free function, or a target with a member function or a lambda. A lambda that captures, or a std::function, can
// only be unregistered through the callback that was made of it, or a copy of that.
template <class... Args>
class MessageCallback : public CallbackBase {
public:
	MessageCallback() = default;

	MessageCallback(void (*function)(Args...)) : call(function)
	{
		if (function)
			Identify<void>(nullptr, function);
	}

	template <class Target, class Function>
	MessageCallback(Target* target, Function function)
	{
		Identify(target, function);
		TieTo(*target);
		if constexpr (std::is_member_function_pointer_v<Function>)
			call = std::bind_front(function, target);
		else
			call = std::move(function);
	}

	std::function<void(Args...)> call;
};

// The base of a message type.
template <class... Args>
struct Message {
	using Callback = MessageCallback<Args...>;

	// A message type hides these to learn when its bus gets its first listener, and when it has lost its last.
	static void StartTracking() {}
	static void StopTracking() {}
};

// The callbacks of one bus, in order of registration.
class MessageChannel {
public:
	struct Hooks {
		void (*startTracking)();
		void (*stopTracking)();
	};

	explicit MessageChannel(Hooks hooks) : hooks(hooks) {}

	static MessageChannel& Of(const std::type_info& message, Hooks hooks);

	void Register(std::shared_ptr<const CallbackBase> callback);
	void Unregister(const CallbackBase& callback);
	void Cleanup();
	bool HasListeners();

	// Goes through the callbacks that are registered now, but for those whose target is, or may be, gone when their turn comes.
	void Deliver(const std::function<void(const CallbackBase&)>& call);

private:
	void DropDead();
	void DropIf(const std::function<bool(const CallbackBase&)>& match);

	Hooks hooks;
	std::vector<std::shared_ptr<const CallbackBase>> callbacks;
};

template <class M, class Callback = typename M::Callback>
class Messaging;

template <class M, class... Args>
class Messaging<M, MessageCallback<Args...>> {
public:
	using Callback = MessageCallback<Args...>;

	// Registering twice, or unregistering what is not registered, does nothing.
	static void Register(Callback callback) { Channel().Register(std::make_shared<Callback>(std::move(callback))); }
	static void Unregister(const Callback& callback) { Channel().Unregister(callback); }

	static bool HasListeners() { return Channel().HasListeners(); }

	// What a callback throws reaches the sender, and the later callbacks miss the message.
	static void Send(Args... args)
	{
		Channel().Deliver([&](const CallbackBase& callback) { static_cast<const Callback&>(callback).call(args...); });
	}

private:
	static MessageChannel& Channel() { return MessageChannel::Of(typeid(M), {&M::StartTracking, &M::StopTracking}); }
};

namespace MessagingExtensions {

// Empties every bus.
void CleanupAll();

} // namespace MessagingExtensions
