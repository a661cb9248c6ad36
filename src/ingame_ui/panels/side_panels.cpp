/*
 * Decides which side panels a match offers, fills them, and keeps no more than one open. OnCreate
 * gathers the panels and ties their buttons to Toggle, which closes them all before it opens one.
 * The blocker is switched along with them, and its state is what IsAnyOpen reports, so panels
 * should be opened through Toggle and not by SetOpen alone. Init picks the panels from the kind of
 * match and the campaign, and adds a row for each effect that has something to show.
 */
#include "ingame_ui/panels/side_panels.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"

namespace {

// Only a challenge gives its player effects that nobody has told them of yet.
std::vector<MatchEffectId> OwnEffects(const InGameUI::InGameMenuData& match)
{
	return match.gameInfo.GameType == GameType::DailyChallenge ? OnlyOwnEffects(match.playerEffectIds, match.opponentEffectIds)
															   : std::vector<MatchEffectId>();
}

// Whether there is any that the players are told about.
bool HasMatchEffects(const InGameUI::InGameMenuData& match)
{
	using enum GameType;
	// These kinds never offer the effects panel, whatever effect ids they carry.
	constexpr std::array kWithout = {Tutorial, Training, RankedDuel, PrivateMatch, RankedSeason, FakeRankedDuel};
	const auto isShown = [](const MatchEffectId& id) { return FindShownEffect(id.matchEffectId) != nullptr; };
	return std::ranges::count(kWithout, match.gameInfo.GameType) == 0 &&
		(std::ranges::any_of(match.opponentEffectIds, isShown) || std::ranges::any_of(OwnEffects(match), isShown));
}

const CampaignStepData* FindStep(const GameInfo& gameInfo)
{
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(gameInfo.CampaignId);
	// Null means that either the campaign or the step is unknown, and ShowTitle then falls back to
	// the kind of match.
	if (!campaign)
		return nullptr;
	const auto step = std::ranges::find(campaign->campaignSteps, gameInfo.CampaignStepId, &CampaignStepData::campaignStepId);
	return step == campaign->campaignSteps.end() ? nullptr : *step;
}

std::vector<MatchEffectId> Union(std::vector<MatchEffectId> first, const std::vector<MatchEffectId>& second)
{
	// The first list was passed by value, so its entries can be moved out below. The order of
	// first appearance is kept: A, B joined with B, C gives A, B, C.
	first.insert(first.end(), second.begin(), second.end());
	std::vector<MatchEffectId> all;
	for (MatchEffectId& effect : first) {
		if (std::ranges::count(all, effect) == 0)
			all.push_back(std::move(effect));
	}
	return all;
}

void Offer(SidePanel& panel, bool offered)
{
	// Only the button is switched. The panel's own object is left as it was.
	panel.button->Object().SetActive(offered);
}

} // namespace

void SidePanel::SetOpen(bool open)
{
	Object().SetActive(open);
	// The animator is optional, so a button without one still works.
	if (auto* look = button->Object().GetComponent<Animator>())
		look->SetBool("Open", open);
}

// The options change volumes, and the game may end while they are open.
void SidePanel::OnDisable()
{
	Audio::SaveAudioPrefs();
}

void SidePanels::OnCreate()
{
	// A closed panel is an inactive object, so the search must include those or their buttons
	// would stay unconnected.
	for (SidePanel* panel : Object().FindAllBelow<SidePanel>(Search::IncludeInactive)) {
		panels.push_back(panel);
		Listen(panel->button->onClick, [this, panel] { Toggle(*panel); });
		Listen(panel->closeButton->onClick, [this, panel] { Toggle(*panel); });
	}
	Listen(blockerObject->onClick, &SidePanels::CloseAll);
}

void SidePanels::Toggle(SidePanel& panel)
{
	Audio::PlayClick();
	// This has to be read before CloseAll, which closes this panel too. Read afterwards, it would
	// be true each time, and a press on an open panel's button would open it again.
	const bool opens = !panel.IsOpen();
	CloseAll();
	panel.SetOpen(opens);
	blockerObject->Object().SetActive(opens);
}

void SidePanels::CloseAll()
{
	for (const Ref<SidePanel>& panel : panels)
		panel->SetOpen(false);
	blockerObject->Object().SetActive(false);
}

void SidePanels::Init(const InGameUI::InGameMenuData& match)
{
	const GameInfo& game = match.gameInfo;
	// The three flags exclude one another, with the boss first, then the items, then the effects.
	// A boss battle in the items campaign therefore offers only the boss panel of these three.
	const bool isBossBattle = game.GameType == GameType::BossBattle;
	const bool hasItems = !isBossBattle && game.CampaignId == CampaignId::LancersBattleground;
	const bool hasEffects = !isBossBattle && !hasItems && HasMatchEffects(match);

	Offer(*historyPanel, !game.IsTutorial());
	Offer(*mapInfoPanel, !game.IsTutorial());
	// The boss panel is a component of its own, and its object must also carry a SidePanel, which
	// holds the button.
	Offer(*bossEffectsPanel->Object().GetComponent<SidePanel>(), isBossBattle);
	Offer(*itemsPanel, hasItems);
	Offer(*matchEffectPanel, hasEffects);

	if (isBossBattle)
		bossEffectsPanel->SetBossEffects(Union(match.opponentEffectIds, match.playerEffectIds));
	if (hasEffects) {
		ShowTitle(game);
		// Rows are added without clearing the container, so Init is meant to run once for a
		// screen.
		AddMatchEffectToList(match, *matchEffectContainer);
	}
	if (hasItems) {
		AddMatchEffectToList(match, *itemsBattleEffectContainer);
		for (const int id : MatchScreenServices::Get().GetBattlegroundItemIds()) {
			if (const MatchEffectData* item = FindShownEffect(id))
				effectTemplate->AddRow(*itemsContainer, *item);
		}
	}
}

void SidePanels::ShowTitle(const GameInfo& gameInfo)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const CampaignStepData* step = FindStep(gameInfo);
	actName->SetText(texts.GetText(step ? step->stepName : GameTypeExtensions::ToTitleLocsKey(gameInfo.GameType)));
	if (step) {
		actDescription->SetText(texts.GetText(step->stepDescription));
	} else if (gameInfo.GameType == GameType::DailyChallenge) {
		const int seed = gameInfo.GetSeed(MatchScreenServices::Get().GetDailyChallengeId());
		actDescription->SetText(texts.Format("Seed", std::to_string(seed)));
	}
	// A match with neither a step nor a seed leaves the text untouched, and an empty description
	// is hidden.
	actDescription->Object().SetActive(!actDescription->GetText().empty());
}

void SidePanels::AddMatchEffectToList(const InGameUI::InGameMenuData& match, SceneObject& parent)
{
	for (const MatchEffectId& id : match.opponentEffectIds) {
		// Only the ids are compared, so an effect that both sides have gets one mirrored row even
		// if its variables differ, and that row shows the opponent's. With 1 and 2 for the
		// opponent and 2 and 3 for the player, this loop covers 1 and 2, and 3 is left to the next
		// one.
		const bool shared = std::ranges::count(match.playerEffectIds, id.matchEffectId, &MatchEffectId::matchEffectId) > 0;
		if (const MatchEffectData* effect = FindShownEffect(id.matchEffectId))
			effectTemplate->AddRow(
				parent, *effect, id.modifiedVariables, shared ? InfoPopup::Sides::Mirrored : InfoPopup::Sides::One);
	}
	for (const MatchEffectId& id : OwnEffects(match)) {
		if (const MatchEffectData* effect = FindShownEffect(id.matchEffectId))
			effectTemplate->AddRow(parent, *effect, id.modifiedVariables, InfoPopup::Sides::Own);
	}
}

void SidePanels::ShowMap(const MapData& map)
{
	const MapArtData& art = *map.mapArtData;
	// A map need not have an effect, and its description is then converted with no variables. The
	// art data, by contrast, must be there.
	const VariableMap variables = map.mapEffectData ? map.mapEffectData->AllVariables() : VariableMap();
	mapTitleText->SetText(LocalizationManager::Instance().GetText(art.mapName));
	mapDescriptionText->SetText(CardTextConverter::ConvertDescription(art.mapDescription, variables));
	ResourceLoader::LoadSpriteFromSpriteReference(art.mapIcon, mapIcon);
}

REGISTER_KINDS(SidePanel, SidePanels);
