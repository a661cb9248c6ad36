#include "menus/widgets/busy.h"

namespace {

// A shorter wait is not felt, and a sign would only flicker.
constexpr TimeSpan kUnnoticedWait = 300ms;

} // namespace

BusyFlag::Scope BusyFlag::Begin()
{
	if (IsBusy())
		return nullptr;
	Scope scope = std::make_shared<char>();
	running = scope;
	return scope;
}

BusyFlag::Scope BusyCover::Begin()
{
	BusyFlag::Scope scope = flag.Begin();
	if (scope) {
		since = Clock::RealTimeSpan();
		shield->SetActive(true);
	}
	return scope;
}

void BusyCover::OnLateUpdate()
{
	shield->SetActive(IsBusy());
	sign->SetActive(IsBusy() && Clock::RealTimeSpan() - since > kUnnoticedWait);
}

REGISTER_KINDS(BusyCover);
