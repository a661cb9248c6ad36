#pragma once

#include "engine/core/log.h"
#include "engine/core/task.h"

// An address that the manifest lacks, or a file that is not what was asked for.
struct AssetError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// One load of an asset. Copies share the load, and the asset is given back when the last of them is released or ends,
// also while it is still loading: a handle cannot leak. co_await gives the asset, or throws AssetError.
template <class T>
class LoadHandle {
public:
	// Not valid.
	LoadHandle() = default;

	explicit LoadHandle(Task<T> load) : load(load) { load.IgnoreFailure(); }

	bool IsValid() const { return load.has_value(); }
	bool Loading() const { return load && !load->IsDone(); }
	bool Succeeded() const { return load && load->Succeeded(); }

	// An empty T unless the load has succeeded.
	T Result() const { return Succeeded() ? load->Result() : T{}; }

	// Empty unless the load has failed.
	std::string Error() const { return load && load->Failure() ? MessageOf(load->Failure()) : std::string(); }

	// Calls back when the load has ended in whatever way, or at once when it already has.
	void WhenDone(std::function<void(LoadHandle)> callback) const { Notify(*this, std::move(callback)); }

	// Ends with the load and never fails.
	Task<> Ended() const { return Loading() ? WhenAny({*load}) : Task<>(); }

	Task<T> GetTask() const { return load ? *load : TaskFromResult(T{}); }
	Task<T> operator co_await() const { return GetTask(); }

	void Release() { load.reset(); }

	bool operator==(const LoadHandle&) const = default;

private:
	static Task<> Notify(LoadHandle handle, std::function<void(LoadHandle)> callback)
	{
		co_await handle.Ended();
		callback(handle);
	}

	std::optional<Task<T>> load;
};
