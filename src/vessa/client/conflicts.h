#pragma once

// What the client asks the game. It waits for the answer as long as the player lives; the first answer counts. Each answer gives
// a task that ends when the client has acted on it, however that went. Copies stand for the same question.

#include "engine/core/task.h"

#include <any>

namespace Vessa::Client {

class Question {
public:
	explicit Question(Task<> resolveTask) : resolveTask(std::move(resolveTask)) {}

	// For the client that asks.
	Task<bool> WhenAnswered() const { return answer.GetTask(); }
	void Withdraw() const { answer.SetCancelled(); }

protected:
	Task<> Answer(bool value) const
	{
		answer.SetResult(value);
		return resolveTask;
	}

private:
	TaskCompletionSource<bool> answer;
	Task<> resolveTask;
};

// The cloud's save comes from another device. Which one is to stay?
struct DataConflictBase : Question {
	using Question::Question;

	Task<> UseLocal() const { return Answer(false); }
	Task<> UseRemote() const { return Answer(true); }

	bool isFirstSync = false;

	// Why the cloud's save could not be read, if so.
	std::exception_ptr remoteDataError;
};

// With the two saves as FileBase hands them out.
struct UntypedDataConflict : DataConflictBase {
	using DataConflictBase::DataConflictBase;

	std::any localData;
	std::any remoteData;
};

template <class T>
struct DataConflict : DataConflictBase {
	using Handler = std::function<void(DataConflict)>;

	static std::function<void(const UntypedDataConflict&)> Adapt(Handler handler)
	{
		if (!handler)
			return nullptr;
		return [handler](const UntypedDataConflict& conflict) {
			const auto typed = [](const std::any& data) {
				return data.has_value() ? std::any_cast<std::optional<T>>(data) : std::nullopt;
			};
			handler({conflict, typed(conflict.localData), typed(conflict.remoteData)});
		};
	}

	std::optional<T> localData;

	// Nothing when the cloud's save is empty or damaged.
	std::optional<T> remoteData;
};

// The save that the game is using is about to be replaced.
struct DataInvalid : Question {
	using Question::Question;

	Task<> Proceed() const { return Answer(true); }
};

// The account is playing on another device.
struct PlaySessionConflict : Question {
	using Question::Question;

	Task<> PlayHere() const { return Answer(true); }
};

} // namespace Vessa::Client
