#include "common/localisation/localization_manager.h"
#include "menus/profile/profile_facts.h"
#include "menus/profile/profile_page.h"
#include "menus/widgets/kit.h"

// A statistic's name and its number.
class StatRow : public Component {
public:
	void Show(const StatLine& line)
	{
		const LocalizationManager& texts = LocalizationManager::Instance();
		const bool ofHero = line.hero != HeroId::None;
		title->SetText(ofHero ? texts.Format(line.titleKey, HeroShortName(line.hero)) : texts.GetText(line.titleKey));
		value->SetText(texts.FormatInt(line.value));
	}

	Ref<QM_TextUI> title;
	Ref<QM_TextUI> value;

	FIELDS(title, value)
};

// The profile's list of statistics.
class StatsTab : public ProfilePage {
public:
	Ref<ItemList> rows;

	FIELDS(rows)

protected:
	void Fill() override
	{
		rows->Clear();
		for (const StatLine& line : StatLines(*player))
			rows->Add<StatRow>().Show(line);
	}
};

REGISTER_KINDS(StatRow, StatsTab);
