/*
 * Offers effect cards before a match and writes the pick into the save. OfferedEffects shuffles
 * the campaign's cards with a seed from the save, the step and the account, then drops what the
 * run holds. The panel deals the rest to its buttons; a pick is saved at once, and OK then raises
 * cardPicked. ShowEffectCards has to run before a card is clicked, since it sets the step that the
 * pick is stored under.
 */
#include "menus/campaigns/lunet/effect_select.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/text_of.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "ingame_ui/panels/info_popup.h"
#include "orvel/utils/extensions.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(EffectButton, AdventureEffectSelect);

namespace {

// Wraps around.
int32_t SeedOf(const LunetAdventureSaveData& save, CampaignStepId stepId, std::string_view accountId)
{
	// The sum is unsigned because signed overflow would be undefined. The parts are only added, so
	// one more seen effect moves the seed as far as one more completed run.
	uint32_t seed = Orvel::RandomSeeds::Get(accountId);
	seed += save.GetSeenEffectsCount();
	seed += static_cast<uint32_t>(stepId);
	seed += save.runsCompleted;
	return static_cast<int32_t>(seed);
}

} // namespace

std::vector<const ChildObjectData*> OfferedEffects(const CampaignLunetData& campaign, const LunetAdventureSaveData& save,
	CampaignStepId stepId, std::string_view accountId, size_t count)
{
	// A copy, so that the campaign keeps its own order. That order decides the offer as much as
	// the seed does.
	std::vector<const ChildObjectData*> cards = campaign.potentialMatchEffects;
	Random random(SeedOf(save, stepId, accountId));
	ShuffleInPlace(cards, random);

	const std::vector<MatchEffectId> active = save.GetAdventureActiveEffects();
	// Held effects go after the shuffle. Taking them out first would shorten the list and change
	// the draws, and the same seed would give other cards.
	std::erase_if(cards, [&](const ChildObjectData* card) {
		return std::ranges::count(active, card->uniqueId, &MatchEffectId::matchEffectId) > 0;
	});
	// With a count of 3, five cards left become three, while two stay two.
	if (cards.size() > count)
		cards.resize(count);
	return cards;
}

void EffectButton::Init(int effectId, bool flip)
{
	id = effectId;
	if (const MatchEffectData* effect = FindShownEffect(id)) {
		for (const Ref<QM_TextUI>& heading : {title, smallTitle})
			heading->SetText(TextOf(effect->artData->effectTitle));
		text->SetText(DescribeEffect(*effect));
		ResourceLoader::LoadSpriteFromSpriteReference(effect->artData->effectCardIcon, cardBack.Get());
		ResourceLoader::LoadSpriteFromSpriteReference(effect->artData->flippedIcon, flippedIcon.Get());
	}
	Object().SetActive(true);
	animator->SetBool("Flipped", flip);
}

void EffectButton::CardChosen(int chosenId)
{
	button->interactable = false;
	animator->SetTrigger(id == chosenId ? "Chosen" : "NotChosen");
}

void AdventureEffectSelect::OnCreate()
{
	Listen(okButton->onClick, &AdventureEffectSelect::OkPressed);
	okButton->interactable = false;
	// The id and the step are read at the click, so the listeners can be set before any card is
	// dealt.
	for (const Ref<EffectButton>& card : effectBtns)
		Listen(card->button->onClick, [this, card] { CardPicked(card->id, offeredFor); });
}

void AdventureEffectSelect::ShowEffectCards(CampaignId campaignId, CampaignStepId stepId)
{
	const auto& campaign = dynamic_cast<const CampaignLunetData&>(*AllData::Get().allCampaignData.GetCampaignById(campaignId));
	offeredFor = stepId;
	const auto player = Game::Player();
	const LunetAdventureSaveData& save = player->Data().lunetSaveData;

	const std::vector<MatchEffectId> active = save.GetAdventureActiveEffects();
	// Held effects beyond the number of places are not shown: with four effects and three places,
	// the fourth is left out.
	for (size_t i = 0; i < std::min(active.size(), inventoryBtns.size()); ++i)
		inventoryBtns[i]->Init(active[i].matchEffectId, true);
	held->SetActive(!active.empty());

	const std::string accountId = player->HasVessaAccount() ? player->GetVessaAccount()->id : "";
	const auto offered = OfferedEffects(campaign, save, stepId, accountId, effectBtns.size());
	if (offered.size() < effectBtns.size())
		QMDebug::LogErrorFormat("There are only {} effects left to offer", offered.size());
	for (size_t i = 0; i < offered.size(); ++i) {
		const int id = offered[i]->uniqueId;
		// A card that the player has seen before comes with its words up.
		effectBtns[i]->Init(id, save.HasPlayerSeen(id));
	}

	// With nothing to pick, the run would be stuck here.
	okButton->interactable = offered.empty();
}

bool AdventureEffectSelect::TryClose()
{
	// A pick is in the save already, so it can't be taken back by closing.
	if (cardSelected || !Object().IsActive())
		return false;
	Object().SetActive(false);
	return true;
}

void AdventureEffectSelect::CardPicked(int id, CampaignStepId stepId)
{
	// The first call sets the flag and goes on; a second click, even on another card, ends here
	// before it reaches the save.
	if (std::exchange(cardSelected, true))
		return;
	const auto player = Game::Player();
	player->Data().lunetSaveData.AddAdventureCardPicked(id, stepId);
	player->Save();

	for (const Ref<EffectButton>& card : effectBtns)
		card->CardChosen(id);
	for (const Ref<EffectButton>& card : inventoryBtns) {
		// Places that Init never filled still have kNoEffect and stay as they are.
		if (card->HasId())
			card->animator->SetTrigger("Show");
	}
	Audio::Play("CardPlayDefault");
	okButton->interactable = true;
}

void AdventureEffectSelect::OkPressed()
{
	Audio::PlayClick();
	cardPicked();
}
