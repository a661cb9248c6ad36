#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/profile/profile_facts.h"
#include "menus/profile/profile_page.h"
#include "menus/widgets/kit.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

// A statistic's name and its number. Its template says which one it is.
class StatRow : public Component {
public:
	void ShowTotal(const ZuvPlayer& player)
	{
		const LocalizationManager& texts = LocalizationManager::Instance();
		title->SetText(texts.GetText(titleKey));
		value->SetText(texts.FormatInt(StatTotal(player, stat)));
	}

	// The title takes the hero's name.
	void ShowOfHero(const ZuvPlayer& player, HeroId hero)
	{
		const LocalizationManager& texts = LocalizationManager::Instance();
		title->SetText(texts.Format(titleKey, HeroShortName(hero)));
		value->SetText(texts.FormatInt(player.PlayerStatsManager->GetHeroCachedStat(stat, hero)));
	}

	StatType stat = {};
	std::string titleKey;
	Ref<QM_TextUI> title;
	Ref<QM_TextUI> value;

	FIELDS(Required(stat), titleKey, title, value)
};

// A hero's portrait, and the rows that are about that hero.
class HeroStats : public Component {
public:
	void Show(const ZuvPlayer& player, const HeroData& hero)
	{
		Object().name = hero.name;
		ResourceLoader::LoadSpriteFromSpriteReference(hero.heroArtData->heroPortrait, portrait.Get());
		for (StatRow* row : Object().FindAllBelow<StatRow>())
			row->ShowOfHero(player, hero.heroId);
	}

	Ref<Image> portrait;

	FIELDS(portrait)
};

// The profile's statistics: the totals, and then each of the player's heroes.
class StatsTab : public ProfilePage {
public:
	Ref<SceneObject> totals;
	Ref<ItemList> heroes;

	FIELDS(totals, heroes)

protected:
	void Fill() override
	{
		for (StatRow* row : totals->FindAllBelow<StatRow>())
			row->ShowTotal(*player);
		heroes->Clear();
		for (const HeroId hero : ListedHeroes(*player))
			heroes->Add<HeroStats>().Show(*player, *AllData::Get().allHeroesData.GetHero(hero));
	}
};

REGISTER_KINDS(StatRow, HeroStats, StatsTab);
