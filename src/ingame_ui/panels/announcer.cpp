#include "ingame_ui/panels/announcer.h"

#include "common/localisation/localization_manager.h"

void Announcer::Announce(std::string_view locsKey, Tone tone)
{
	turnText->SetText(LocalizationManager::Instance().GetText(locsKey));
	ribbon->SetInt("Tone", static_cast<int>(tone));
	ribbon->SetTrigger("Show");
}

void Announcer::ShowRound(int round)
{
	const std::string number = std::to_string(round);
	roundAnimator->Object().SetActive(true);
	if (roundText->GetText() != number)
		roundAnimator->SetTrigger("RoundChange");
	roundText->SetText(number);
}

REGISTER_KINDS(Announcer);
