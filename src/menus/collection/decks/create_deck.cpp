/*
 * Lets the player pick a hero and type a name, and hands both to the callback given to Show. Init
 * must come first, as it sets the host that the buttons call. Show builds a toggle for each hero
 * on offer and turns one on, which leads through its listener to SelectHero. Confirming waits for
 * the profanity filter before the callback runs.
 */
#include "menus/collection/decks/create_deck.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "settings/remote/profanity_filter.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(HeroSelectButton, CreateDeck);

namespace {

constexpr Color kLockedTint = {0.5f, 0.47f, 0.65f};
// A key for TextOf. It gives the proposed name and also replaces one that the filter blocks.
constexpr const char* kDefaultName = "NewDeck";

// The first campaign gives him away.
constexpr HeroId kHeroOfTheTutorial = HeroId::Pyralis;

} // namespace

void CreateDeck::OnCreate()
{
	Listen(closeButton->onClick, [this] { host->CloseCreateDeck(); });
	Listen(backgroundButton->onClick, [this] { host->CloseCreateDeck(); });
	Listen(storeButton->onClick, &CreateDeck::GetHeroClicked);

	// The proposed name makes way for what is typed.
	Listen(deckName->onSelect, [this] { deckName->Select(); });
	Listen(deckName->onValueChanged, [this](const std::string& name) { confirmButton->interactable = !name.empty(); });
	Listen(deckName->onSubmit, [this] { confirmButton->Click(); });
	Listen(confirmButton->onClick, [this] { TaskExtensions::RunAsync(CreateDeckClicked()); });
}

void CreateDeck::Init(CollectionHost& newHost)
{
	host = &newHost;
	selectedHero = host->Record().showHeroId;
}

void CreateDeck::Show(Confirmed newOnConfirmDeck)
{
	OnConfirmDeck = std::move(newOnConfirmDeck);
	Object().SetActive(true);
	deckName->SetText(TextOf(kDefaultName));

	// The first hero on offer is the fallback, and the selected one replaces it. With heroes A, B
	// and C and B selected, A is taken, then B, and C changes nothing. If the selected hero is not
	// on offer, A stays.
	Toggle* chosen = nullptr;
	heroContainer->Clear();
	for (const HeroData* hero : AllData::Get().allHeroesData.allHeroes) {
		if (!hero->availableToPlayer)
			continue;
		auto& tile = heroContainer->Add<HeroSelectButton>();
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroPortrait, tile.heroPortraitImg.Get());
		if (!Game::Player()->IsHeroUnlocked(hero->heroId))
			tile.heroPortraitImg->color = kLockedTint;
		// A toggle also reports when it goes off; that is ignored, so a change of hero selects
		// once.
		Listen(tile.selectBtn->onValueChanged, [this, id = hero->heroId](bool isOn) {
			if (isOn)
				SelectHero(id);
		});
		if (!chosen || hero->heroId == selectedHero)
			chosen = tile.selectBtn.Get();
	}
	// Done after the loop, when the listeners are in place: this is what fills in the name, the
	// abilities and the right button.
	if (chosen)
		chosen->SetIsOn(true);
}

void CreateDeck::SelectHero(HeroId hero)
{
	Audio::PlaySelect();
	selectedHero = hero;
	heroName->SetText(TextOf(AllData::Get().allHeroesData.GetHero(hero)->heroArtData->heroName));
	heroAbilityInfo->ShowHeroAbilities(hero);
	const bool isUnlocked = Game::Player()->IsHeroUnlocked(hero);
	// A locked hero can be looked at too, but gets the store button in place of the confirm
	// button.
	confirmButton->Object().SetActive(isUnlocked);
	storeButton->Object().SetActive(!isUnlocked);
	storeButtonText->SetText(TextOf(hero == kHeroOfTheTutorial ? "CompleteTutorial" : "PurchaseHero"));
}

void CreateDeck::GetHeroClicked()
{
	host->Record().showHeroId = selectedHero;
	if (selectedHero == kHeroOfTheTutorial)
		host->GoToTutorial();
	else
		host->ShowStore(StoreMenuData(StoreTab::Heroes));
}

Task<> CreateDeck::CreateDeckClicked()
{
	// Both are copied before the wait, during which the player may type or choose something else.
	const std::string name = deckName->GetText();
	const HeroId hero = selectedHero;
	// The scope lives until the coroutine ends and so spans the wait for the filter.
	const BusyFlag::Scope scope = creating.Begin();
	if (name.empty() || !scope)
		co_return;

	const bool isBlocked = co_await ProfanityFilter::Contains(name);
	// The panel may have been destroyed or closed during the wait. Exists is asked first, before
	// its object is touched.
	if (!Exists() || !Object().IsActive())
		co_return;
	if (isBlocked) {
		deckName->SetText(TextOf(kDefaultName));
		co_return;
	}
	Audio::Play("DeckCreated");
	if (const AudioHeroData* audio = AllData::Get().allHeroesData.GetHero(hero)->heroArtData->heroAudioData)
		Audio::PlayFromAudioDataList(audio->heroVoiceSelectData);
	// The panel neither makes the deck nor closes itself; that is left to the callback.
	if (OnConfirmDeck)
		OnConfirmDeck(name, hero);
}
