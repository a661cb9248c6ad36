#pragma once

#include "engine/animation/animator.h"
#include "menus/framework/popup_panels.h"

// What the reward panel and the card-pack panel share: each comes up once over the whole screen, and fades when it is closed.
// The base is RewardsPopup or CardPackPopup.
template <class Base>
class RevealPanel : public Base {
public:
	// Raised when it comes up, and when it begins to close.
	Event<> openPanel;
	Event<> closePanel;

	// Hears the bool "Show".
	Ref<Animator> rewardAnimator;

protected:
	void ComeUp()
	{
		this->IsShowing = true;
		rewardAnimator->SetBool("Show", true);
		openPanel();
	}

	// False when it is closing already.
	bool BeginClosing()
	{
		if (std::exchange(closing, true))
			return false;
		this->IsShowing = false;
		rewardAnimator->SetBool("Show", false);
		DestroyWhenFaded();
		closePanel();
		return true;
	}

	bool closing = false;

private:
	Task<> DestroyWhenFaded()
	{
		co_await Delay(2s);
		if (this->Exists())
			this->Object().Destroy();
	}
};
