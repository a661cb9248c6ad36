/*
 * Runs the map of Lunet's adventure: it marks the step the player has reached, moors the barge
 * there and fills the tab for what is selected. OnCreate finds player, campaign and steps and sets
 * the listeners, then OnOpen lays out the map through InitSteps. Selecting a step comes back
 * through ShowInfo, which stores activeStepId for the play and claim buttons. InitSteps also works
 * out runCompleted, on which the end panel depends. SailOn repeats the layout after progress and
 * animates the change.
 */
#include "menus/campaigns/lunet/lunet_the_amazing.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "engine/animation/tween.h"
#include "ingame_ui/panels/info_popup.h"
#include "menus/common/currency_widgets.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "menus/framework/rate_utils.h"
#include "simbridge/model/premade_setups.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

REGISTER_KINDS(LunetTheAmazing, HoverPicture);

using TaskExtensions::RunAsync;

namespace {

constexpr CampaignId kCampaign = CampaignId::LunetTheAmazing;

// From the middle of a step to that of the barge. It keeps to the upper bank, since the names are below the steps.
constexpr Vector3 kMooring = {-88, 26, 0};

constexpr Timing kVoyage = {.seconds = 0.6, .ease = Ease::InOut, .realTime = true};

// Of the harbour's sky into that of the journey.
constexpr float kBackgroundTime = 1;

const CampaignLunetData& Adventure()
{
	// The record must exist, and the cast to a reference throws when it is of another kind.
	return dynamic_cast<const CampaignLunetData&>(*AllData::Get().allCampaignData.GetCampaignById(kCampaign));
}

} // namespace

void HoverPicture::Show(const SpriteReference& picture, Tooltip& tooltip, std::string title, std::string description)
{
	ResourceLoader::LoadSpriteFromSpriteReference(picture, icon.Get());
	// A picture that is shown again would otherwise keep its old listener, with the old texts,
	// beside the new one.
	onHoverChanged.Clear();
	Listen(onHoverChanged, [=, this, tooltip = Ref<Tooltip>(tooltip)](bool hovered) {
		if (tooltip)
			tooltip->OnHovered(hovered, &Object(), title, description, Sprite());
	});
}

void LunetTheAmazing::OnCreate()
{
	Menu::OnCreate();
	Audio::PlayMusic("MusicMainMenu");
	player = Game::PlayerWithWallets();
	// Without a player, campaign stays unset and no listeners are added; OnOpen makes the same
	// test before it touches either.
	if (!player)
		return;
	campaign = &Adventure();
	player->Data().lunetSaveData.CheckPrologueProgress(player->Data().lunetPrologueSaveData);
	for (LunetCampaignStep* step : scrollRect->content->FindAllBelow<LunetCampaignStep>()) {
		steps.push_back(step);
		Listen(step->toggle->onValueChanged, &LunetTheAmazing::StepToggled);
	}

	// Set without an event and before its listener is added, so that showing the saved state does
	// not write it back.
	mirrorMode->SetIsOnWithoutNotify(player->Data().lunetSaveData.mirrorModeEnabled);
	ListenToPanels();
	Listen(choiceStep->toggle->onValueChanged, &LunetTheAmazing::StepToggled);
	choiceStep->Init([this] { ShowTab(choiceTab.Get()); });
	// Laying out the map anew fetches its texts in the new language; it also closes the open tab.
	Listen(LocalizationManager::Instance().OnLanguageChanged, &LunetTheAmazing::InitSteps);
}

void LunetTheAmazing::ListenToPanels()
{
	Listen(playBtn->onClick, &LunetTheAmazing::PlayClicked);
	Listen(talkingHeads->dialogueCompleted, &LunetTheAmazing::EndTalking);
	Listen(adventureEffect->cardPicked, &LunetTheAmazing::StartMatch);
	Listen(rewardClaim->onClick, [this] { RunAsync(ClaimStepRewardAsync()); });
	for (const Ref<Button>& button : {storeBtn, lockStoreBtn}) {
		Listen(button->onClick, [] {
			Audio::PlayClick();
			GoTo(MenuNames::Store);
		});
	}
	Listen(lockSymbol->onClick, [this] {
		// The lock is a plain button, so whether its tab is open tells the first click from the
		// second. DeselectAll sends no events, which leaves the tabs to ShowTab.
		const bool opens = !lockTab->IsActive();
		DeselectAll();
		ShowTab(opens ? lockTab.Get() : nullptr);
	});

	Listen(mirrorMode->onValueChanged, &LunetTheAmazing::MirrorToggled);
	Listen(mirrorMode->onHoverChanged, [this](bool hovered) {
		tooltip->OnHovered(hovered, &mirrorMode->Object(), TextOf("MirrorModeName"), TextOf("MirrorModeDescription"), Sprite());
	});
	Listen(randomEffectIcon->onHoverChanged, [this](bool hovered) {
		tooltip->OnHovered(hovered, &randomEffectIcon->Object(), TextOf("Lunet.EffectToCome"),
			TextOf("Lunet.EffectToCome.Description"), Sprite());
	});
	// The button that opens the question and those that cancel it share one handler, as it only
	// flips the panel. The copy keeps resetBtn out of the member list.
	std::vector<Ref<Button>> resetToggles = resetAdventureCancelBtns;
	resetToggles.push_back(resetBtn);
	for (const Ref<Button>& button : resetToggles)
		Listen(button->onClick, [this] { TogglePanel(*resetConfirmPanel); });
	for (const Ref<Button>& button : resetAdventureConfirmBtns)
		Listen(button->onClick, [this] { RunAsync(ResetAdventure()); });
	for (const Ref<Button>& button : adventureCompleteCancelBtns)
		Listen(button->onClick, [this] { TogglePanel(*adventureCompletePanel); });
}

Task<> LunetTheAmazing::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	if (!player)
		co_return;
	RateUtils::ShowRateGamePopupAsync();
	lockSymbol->Object().SetActive(!player->PlayerAdventureManager->HasPurchasedAdventure(kCampaign));
	InitSteps();
	// A whole kBackgroundTime moves the alpha by 1, so the right sky is there at once, with no
	// fade on opening.
	ShowBackground(kBackgroundTime);

	// An ending whose chest was opened in an earlier run.
	const auto match = std::dynamic_pointer_cast<const AdventureMenuData>(openData);
	// A chest that still waits holds the panel back; claiming the last one opens it from
	// ClaimStepRewardAsync.
	if (match && match->win && runCompleted && !WaitingChest())
		adventureCompletePanel->SetActive(true);
}

bool LunetTheAmazing::HasCustomEscKey()
{
	if (PressEscapeButton())
		return true;
	// An open dialogue is enough, and the cards are then not asked. Otherwise TryClose decides,
	// and it refuses once a card has been picked.
	if (!talkingHeads->Object().IsActive() && !adventureEffect->TryClose())
		return false;
	talkingHeads->Object().SetActive(false);
	// Without this, Play would stay dead after backing out.
	loadingSinglePlayerLevel = false;
	return true;
}

// The map.

void LunetTheAmazing::InitSteps()
{
	ShowTab(nullptr);
	DeselectAll();
	// The loop below only ever adds to it, so it has to start false for a run that was reset.
	runCompleted = false;
	// Leftover scrolling would carry the view away from where SnapTo puts it.
	scrollRect->velocity = {};
	for (const Ref<LunetCampaignStep>& step : steps) {
		bool current = step->GetIsCurrentStep();
		if (current) {
			// The step is next but lies on another path than the chosen one, so the player still
			// stands at the fork. The barge moors at the choice, and the step is not set up as
			// current.
			const bool isAtFork = int(step->Place().path) != player->Data().lunetSaveData.chosenPath;
			SnapTo(isAtFork ? choiceStep->Object() : step->Object());
			// Sends its event, unlike the calls in DeselectAll.
			if (isAtFork)
				choiceStep->toggle->SetIsOn(true);
			current = !isAtFork;
		}
		// One last step whose predecessor is completed is enough to end the run, whichever path it
		// lies on.
		runCompleted |= step->Place().GetLastStep() && step->GetPreviousCompleted();
		RunAsync(step->Init(current, [this](const Selection& selection) { ShowInfo(selection); }));
	}
	CheckPrologueCompleted();
}

void LunetTheAmazing::SailOn()
{
	// InitSteps jumps straight to the new place, so barge and view are noted before and after it.
	// The tween then goes from the old values at share 0 to the new ones at share 1.
	const Vector3 quay = barge->localPosition;
	const Vector2 view = scrollRect->NormalizedPosition();
	InitSteps();
	const Vector3 nextQuay = barge->localPosition;
	const Vector2 nextView = scrollRect->NormalizedPosition();
	Tween::Run(this, kVoyage, [=, this](float share) {
		barge->localPosition = Lerp(quay, nextQuay, share);
		// A player who drags the map keeps hold of the view while the barge sails on.
		if (!scrollRect->IsDragging())
			scrollRect->SetNormalizedPosition(Lerp(view, nextView, share));
	});
}

void LunetTheAmazing::DeselectAll()
{
	// No events here, or StepToggled would close tabs in between; callers set the tab themselves.
	choiceStep->toggle->SetIsOnWithoutNotify(false);
	for (const Ref<LunetCampaignStep>& step : steps)
		step->toggle->SetIsOnWithoutNotify(false);
}

void LunetTheAmazing::SnapTo(const SceneObject& target)
{
	barge->localPosition = target.localPosition + kMooring;
	scrollRect->ScrollTo(target);
	// The shift is a share of the scroll range: with an offset of 0.1, a position of 0.5 becomes
	// 0.4.
	scrollRect->SetNormalizedPosition(scrollRect->NormalizedPosition() - Vector2{offset, 0});
}

void LunetTheAmazing::CheckPrologueCompleted()
{
	// Asks for the claimed chest, so winning the prologue's matches alone is not enough.
	const bool isCompleted = player->HasClaimedAdventureReward(kCampaign, CampaignStepId::PrologueReward);
	mirrorMode->Object().SetActive(isCompleted);
	resetBtn->Object().SetActive(isCompleted);
}

void LunetTheAmazing::OnUpdate()
{
	Menu::OnUpdate();
	// The menu may be gone after the base update.
	if (Exists())
		ShowBackground(Clock::UnscaledDeltaTime());
}

// The journey's sky lies over that of the harbour.
void LunetTheAmazing::ShowBackground(float seconds)
{
	const SceneObject& view = *scrollRect->viewport;
	// The harbour counts as left once transformPoint lies left of the middle of the view.
	const bool hasLeftHarbour = view.ToLocal(transformPoint->WorldPosition()).x < view.LocalRect().Center().x;
	// An update of 0.25 seconds moves the alpha by 0.25. Turning back halfway fades from the value
	// reached, and the clamp stops it at 0 and 1.
	const float step = seconds / kBackgroundTime;
	float& alpha = adventureBackground->color.a;
	alpha = std::clamp(alpha + (hasLeftHarbour ? step : -step), 0.f, 1.f);
}

// The tabs.

// A second click on what is selected closes its tab.
void LunetTheAmazing::StepToggled()
{
	// The whole group is asked, because a toggle that goes off when another goes on must not close
	// the new tab.
	if (std::ranges::none_of(choiceStep->toggle->Group()->Toggles(), &Toggle::IsOn))
		ShowTab(nullptr);
}

void LunetTheAmazing::ShowTab(SceneObject* tab)
{
	// With nullptr no tab matches, so all four close.
	for (const Ref<SceneObject>& each : {infoTab, rewardInfoTab, choiceTab, lockTab})
		each->SetActive(each.Get() == tab);
}

void LunetTheAmazing::ShowInfo(const Selection& selection)
{
	// Stored first, because SelectedMatch reads it further down. The return for a chest has to
	// come before those calls.
	activeStepId = selection.stepId;
	const CampaignStepData* step = campaign->GetCampaignStepData(selection.stepId);
	if (const auto* chest = dynamic_cast<const CampaignLunetRewardStepData*>(step))
		return ShowRewardInfo(selection, *chest);

	ShowTab(infoTab.Get());
	// Just one of the three shows: the store when the step is not owned, Play when it is owned and
	// unlocked, the lock when it is owned but still locked.
	storeBtn->Object().SetActive(!selection.owned);
	playBtn->Object().SetActive(selection.owned && selection.unlocked);
	stepLocked->SetActive(selection.owned && !selection.unlocked);
	infoTitle->SetText(TextOf(step->stepName));
	infoSubheader->SetText(TextOf(step->stepDescription));
	ShowOpponent(SelectedMatch());
	ShowEffects(SelectedMatch(), selection.unlocked);
}

void LunetTheAmazing::ShowOpponent(const CampaignLunetStepData& step)
{
	const HeroData* hero = AllData::Get().allHeroesData.GetHero(step.opponentDeck.heroId);
	heroIcon->Show(step.icon, *tooltip, TextOf("Opponent"), hero ? TextOf(hero->heroArtData->heroName) : "");

	mapIcon->Object().SetActive(step.map != nullptr);
	if (!step.map)
		return;
	const MapArtData& art = *step.map->mapArtData;
	// A map without an effect has no numbers to put into its description, so it gets an empty set.
	const VariableMap variables = step.map->mapEffectData ? step.map->mapEffectData->AllVariables() : VariableMap();
	mapIcon->Show(
		art.mapIconSmall, *tooltip, TextOf(art.mapName), CardTextConverter::ConvertDescription(art.mapDescription, variables));
}

void LunetTheAmazing::ShowEffects(const CampaignLunetStepData& step, bool unlocked)
{
	effectsContainer->Clear();
	std::vector<MatchEffectId> effects = GetOpponentEffects(step);
	// RunEffectsOf cuts the list to what this step takes, so the tab shows no effect that the
	// match would leave out.
	for (const MatchEffectId& effect : RunEffectsOf(step))
		effects.push_back(effect);
	for (const MatchEffectId& each : effects) {
		if (const MatchEffectData* effect = FindShownEffect(each.matchEffectId))
			effectsContainer->Add<HoverPicture>().Show(
				effect->artData->smallImage, *tooltip, TextOf(effect->artData->effectTitle), DescribeEffect(*effect));
	}
	randomEffectIcon->Object().SetActive(unlocked && WantsAnotherEffect(step));
	// An empty list alone is not enough: a step that takes picked cards will have effects, even if
	// the run holds none yet.
	noEffects->SetActive(effects.empty() && step.activePickedCards == 0);
}

void LunetTheAmazing::ShowRewardInfo(const Selection& selection, const CampaignLunetRewardStepData& chest)
{
	ShowTab(rewardInfoTab.Get());
	// Claimed goes before locked. A chest opened in an earlier run and locked again in this one
	// shows as claimed, with neither the claim button nor the lock.
	const bool isClaimed = player->HasClaimedAdventureReward(kCampaign, chest.campaignStepId);
	rewardClaim->Object().SetActive(selection.unlocked && !isClaimed);
	ShowClaimed(chest, isClaimed);
	rewardLocked->SetActive(!selection.unlocked && !isClaimed);
	rewardTitle->SetText(TextOf(chest.stepName));
	rewardSubheader->SetText(TextOf(chest.stepDescription));
	ShowRewards(selection.rewards);
}

void LunetTheAmazing::ShowClaimed(const CampaignLunetRewardStepData& chest, bool isClaimed)
{
	rewardClaimedBtn->Object().SetActive(isClaimed);
	rewardClaimedBtn->SetText(TextOf(chest.lastStep ? "Lunet.LastClaimed" : "Lunet.Claimed"));
}

void LunetTheAmazing::ShowRewards(const BankItem::Rewards& rewards)
{
	rewardContainer->Clear();
	for (const BankItem::Reward& reward : rewards) {
		for (const auto& [name, amount] : reward.reward) {
			const CurrencyObject* currency = AllData::Get().allCurrencyData.GetCurrencyFromName(name);
			// A currency that the data does not know gets no tile, and the rest are still shown.
			if (!currency)
				continue;
			// The tile has to exist first, since its description is tied to the tile's own object.
			auto& tile = rewardContainer->Add<CurrencyUI>();
			tile.Init(amount, *currency, DescribeCurrency(tooltip, tile.Object(), *currency));
		}
	}
}
