// Run when the build is configured. Ends with 0 when temporaries beside a co_await are each destroyed once, where they were made.

#include <coroutine>
#include <set>

std::set<const void*> alive;
int mistakes = 0;

struct Counted {
	Counted() { alive.insert(this); }
	Counted(const Counted&) : Counted() {}
	~Counted() { mistakes += alive.erase(this) != 1; }
};

struct Request {
	Counted member;
};

struct Routine {
	struct promise_type {
		Routine get_return_object() { return {}; }
		std::suspend_never initial_suspend() { return {}; }
		std::suspend_never final_suspend() noexcept { return {}; }
		void return_void() {}
		void unhandled_exception() {}
	};
};

template <class T>
std::suspend_never Send(T)
{
	return {};
}

Routine Try(bool first)
{
	const Counted captured;
	co_await Send(Request{Counted()});
	co_await Send([captured] {});
	co_await Send(first ? Counted() : captured);
}

int main()
{
	Try(true);
	return mistakes > 0 || !alive.empty();
}
