/*
 * Chooses which rewards get a stage of their own, and plays such a stage. UnlocksOf only describes
 * them: cards and heroes are wrapped in closures and built when RewardStage::Show calls them. Show
 * then sets picture, caption, rarity effects and voice and starts the animation, whose event
 * raises onCompleted. Hide sets a flag that Show and the event's handler both test, since either
 * may still be pending when the stage is hidden.
 */
#include "menus/rewards/reward_stage.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/animation/animation_events.h"
#include "ingame_ui/cards/card_builder.h"
#include "menus/rewards/hero_displays.h"
#include "menus/rewards/rarity_effects.h"
#include "user/wallets/reward_group.h"

REGISTER_KINDS(RewardStage);

namespace {

constexpr TimeSpan kFadingTime = 300ms;

using Unlocks = std::vector<Unlock>;

auto CardView(const CardData& card, std::vector<CosmeticId> cosmetics = {})
{
	// The closure copies the order, but the order holds a bare pointer to the card, so the card's
	// record must outlive the unlock.
	const CardBuilder::Order order = {.data = &card, .cosmetics = std::move(cosmetics), .takesPointer = false};
	return [order](SceneObject& container) { return CardBuilder::Build(order, container); };
}

auto HeroView(const HeroData& hero, HeroCard::Edition edition)
{
	// The hero is held by reference and not copied; its record must outlive the unlock too.
	return [&hero, edition](SceneObject& container) { return HeroCard::Build(hero, edition, container); };
}

// Only the kind Card has its rarity as caption. MaxCard gets an empty key, and Show then leaves
// the stage's caption as it is.
void AddCards(Unlocks& unlocks, UnlockKind kind, const User::RewardGroup& group)
{
	for (const auto& [id, copies] : group.cards) {
		if (const CardData* card = AllData::Get().allCardsData.allCards.Find(id))
			unlocks.push_back({.kind = kind,
				.captionKey = kind == UnlockKind::Card ? ToString(card->cardRarity) : "",
				.build = CardView(*card),
				.rarity = card->cardRarity});
	}
}

} // namespace

Unlocks UnlocksOf(const User::RewardGroup& rewards, const User::RewardGroup& overpurchaseRewards)
{
	const AllData& all = AllData::Get();
	Unlocks unlocks;
	// The blocks follow the order of UnlockKind. RewardPanel takes unlocks from the front, so
	// moving a block changes the order of the reveal.
	for (const HeroId id : rewards.heroes) {
		if (const HeroData* hero = all.allHeroesData.GetHero(id))
			unlocks.push_back({.kind = UnlockKind::Hero,
				.captionKey = hero->heroArtData->heroDescription,
				.build = HeroView(*hero, HeroCard::Edition::Plain),
				.hero = id});
	}
	for (const CampaignId id : rewards.adventures) {
		if (const CampaignData* campaign = all.allCampaignData.GetCampaignById(id))
			unlocks.push_back({.kind = UnlockKind::Adventure, .captionKey = campaign->titleLocs, .picture = campaign->largeIcon});
	}
	// A card back is shown on the empty card, with the back as its only cosmetic. That card's
	// record is dereferenced here, so the data must contain it.
	for (const CosmeticId id : rewards.cardBacks)
		unlocks.push_back({.kind = UnlockKind::CardBack,
			.captionKey = ToString(id) + ".Name",
			.build = CardView(*all.allCardsData.GetCardWithId(CardId::EmptyCard), {id})});
	for (const HeroId id : rewards.heroCards) {
		if (const HeroData* hero = all.allHeroesData.GetHero(id))
			unlocks.push_back({.kind = UnlockKind::HeroCard, .build = HeroView(*hero, HeroCard::Edition::Master)});
	}
	AddCards(unlocks, UnlockKind::Card, rewards);
	AddCards(unlocks, UnlockKind::MaxCard, overpurchaseRewards);
	return unlocks;
}

Task<> RewardStage::Show(Unlock unlock)
{
	if (unlock.build)
		co_await unlock.build(*container);
	// Building may take a while, and the stage can be hidden or destroyed meanwhile. Without this
	// check, "Show" could be triggered after "Hide".
	if (!Exists() || hidden)
		co_return;

	picture->Object().SetActive(unlock.picture.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(unlock.picture, picture);
	if (!unlock.captionKey.empty())
		caption->SetText(LocalizationManager::Instance().GetText(unlock.captionKey));

	// What has no rarity shines like the rarest.
	ShowRarity(Object(), unlock.rarity == Rarity::None ? Rarity::UltraRare : unlock.rarity);
	// A MaxCard has a rarity as well, but goes without this sound.
	if (unlock.kind == UnlockKind::Card)
		PlayRaritySweetener(unlock.rarity);
	// UnlocksOf sets the hero for the kind Hero alone, so the master card of a hero does not bring
	// that hero's line.
	if (const auto* line = voiceLines.Find(unlock.hero))
		Audio::PlayFromAudioData(*line);

	// The animation may still send its event after a skip. Without the test, that would call the
	// panel's UpdateRewards again and cut the next stage short.
	Listen(Ref<AnimationEventListener>(Object().GetComponent<AnimationEventListener>())->OnTrigger, [this] {
		if (!hidden)
			onCompleted();
	});
	animator->SetTrigger("Show");
}

Task<> RewardStage::Hide()
{
	hidden = true;
	animator->SetTrigger("Hide");
	// The object stays for 300 ms so that the fade can be seen. It may be destroyed from outside
	// in that time, hence the check before Destroy.
	co_await Delay(kFadingTime);
	if (Exists())
		Object().Destroy();
}
