/*
 * Builds one player's half of the match and carries out the changes to it. Init wires the hand,
 * field and preview at once, then loads hero, name plate and deck corner one after another;
 * SetStartingValues fills those three, so Init's task must have ended first. New cards are posed
 * on the deck and go from there to the hand, while other calls bring cards back to it. Board calls
 * pass straight on to the play field. Objects can go during a wait, so the coroutines test for
 * that before they carry on.
 */
#include "ingame_ui/halves/player_ui.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/animation/tween.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_builder.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/deck_ui.h"
#include "ingame_ui/halves/name_ui.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/panels/emotes.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/hero_ui.h"
#include "menus/widgets/tooltip.h"

#include <fmt/format.h>

REGISTER_KINDS(PlayerUI);

namespace {

constexpr int kHandMessageMilliseconds = 1200;
constexpr int kSendBackMilliseconds = 500;

// How a card is shuffled into the deck.
struct Shuffle {
	int holdMilliseconds;
	float turnSeconds;
	float flightSeconds;
};

// By these figures the slow way takes 1.5 + 0.2 + 0.5 = 2.2 seconds, the quick one 0.2 + 0 + 0.1 =
// 0.3.
constexpr Shuffle kSlowShuffle = {.holdMilliseconds = 1500, .turnSeconds = 0.2f, .flightSeconds = 0.5f};
constexpr Shuffle kQuickShuffle = {.holdMilliseconds = 200, .turnSeconds = 0, .flightSeconds = 0.1f};

// Null when the container went during the load.
template <class View>
Task<Ref<View>> LoadView(TemplateReference reference, Ref<SceneObject> container)
{
	if (!container)
		co_return nullptr;
	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(reference, container);
	// Tested again because the container may have been destroyed while the template loaded. That
	// ends quietly with null, whereas a template that lacks the wanted view is an error and
	// throws.
	if (!container)
		co_return nullptr;

	View* view = instance ? instance->GetComponent<View>() : nullptr;
	if (!view)
		throw AssetError(fmt::format("The template '{}' is no view for {}", reference.AssetGUID, container->name));
	co_return view;
}

Task<> Glide(Ref<SceneObject> object, HandTransform to, float seconds)
{
	// The start is read once, and both poses are copied into the step, so each frame blends
	// between the same two ends however the object has moved since.
	const HandTransform from = HandTransform::Of(*object);
	return Tween::Run(object, {.seconds = seconds, .ease = Ease::InOut}, [=](float way) {
		HandTransform{
			Lerp(from.position, to.position, way), Slerp(from.rotation, to.rotation, way), Lerp(from.scale, to.scale, way)}
			.ApplyTo(*object);
	});
}

} // namespace

FIELDS_OF(PlayerUI, Component, handUI, playFieldUI, cardPreviewUI, Optional(emoteUI), cardSpawnLocation, playCardHolderLeft,
	playCardHolderCenter, playCardHolderRight, handMessage, handFullText, Optional(tooltip), playerHeroUITemplate,
	playerBossUITemplate, playerNameUITemplate, playerBossNameUITemplate, playerDeckUITemplate, playerBossDeckUITemplate,
	playerHeroContainer, playerHeroUIContainer, playerNameUIContainer, playerDeckUIContainer)

Task<> PlayerUI::Init(std::shared_ptr<ClientBridge> clientBridge, int playerNumber, bool flipEntities, GameType gameType)
{
	// The parameter is empty after this move, so the lines below must use the member.
	bridge = std::move(clientBridge);
	playerId = playerNumber;
	hasEndedTurn = opponentTurn = true;
	availableActions = {};
	handUI->Init(*this);
	playFieldUI->Init(*this, *bridge, flipEntities);
	cardPreviewUI->Init(bridge);
	// Init is no coroutine: all the lines above have run by the time it returns, and the task
	// covers only the loads.
	return LoadUIElements(gameType, flipEntities);
}

Task<> PlayerUI::LoadUIElements(GameType gameType, bool flipEntities)
{
	const bool boss = gameType == GameType::BossBattle;
	heroUI = co_await LoadView<HeroUI>(boss ? playerBossUITemplate : playerHeroUITemplate, playerHeroUIContainer);
	// The half may have gone while the template loaded, so this is asked after each of the three
	// loads, before the new view is set up.
	if (!Exists())
		co_return;
	heroUI->Init(*this, flipEntities);

	playerNameUI = co_await LoadView<NameUI>(boss ? playerBossNameUITemplate : playerNameUITemplate, playerNameUIContainer);
	if (!Exists())
		co_return;
	playerNameUI->Init();

	playerDeckUI = co_await LoadView<PlayerDeckUI>(boss ? playerBossDeckUITemplate : playerDeckUITemplate, playerDeckUIContainer);
	if (!Exists())
		co_return;
	deckUI = playerDeckUI->Object().FindBelow<DeckUI>();

	// It has no numbers yet.
	playerDeckUI->Object().SetActive(false);
	if (emoteUI)
		emoteUI->Init(*this, bridge);
}

// The name and the cosmetics come by value because they are read again after the wait for the
// hero, when a caller's own copies might be gone.
Task<> PlayerUI::SetStartingValues(
	std::string playerName, const HeroData* data, ObjectId id, VariableMap modifiedVariables, std::vector<CosmeticId> cosmetics)
{
	activeCosmetics = cosmetics;
	// The call is virtual, so a derived half can give the hero more places to search.
	const std::vector<SceneObject*> containers = GetUITransforms();
	co_await heroUI->SetStartingValues(
		data, id, std::move(modifiedVariables), playerHeroContainer, tooltip, {containers.begin(), containers.end()}, cosmetics);
	if (!Exists())
		co_return;

	playerNameUI->SetStartingValues(playerName, cosmetics);
	deckUI->SetStartingData(cosmetics);
	// Ends the hiding that LoadUIElements began, once the hero has its values.
	playerDeckUI->Object().SetActive(true);
}

void PlayerUI::SetSeasonData(int seasonNumber, int tier, int innerTier)
{
	playerNameUI->SetSeasonData(seasonNumber, tier, innerTier);
}

std::vector<SceneObject*> PlayerUI::GetUITransforms() const
{
	return {playerHeroContainer, playerHeroUIContainer, playerNameUIContainer, playerDeckUIContainer};
}

HeroUI* PlayerUI::GetHeroUI() const
{
	return heroUI;
}

void PlayerUI::StartTurn(int round, int playerTurn)
{
	currentRound = round;
	currentTurn = playerTurn;
	hasEndedTurn = opponentTurn = false;
}

void PlayerUI::OpponentStartTurn(int round, int playerTurn)
{
	currentRound = round;
	currentTurn = playerTurn;
	hasEndedTurn = opponentTurn = true;
}

void PlayerUI::LockInputs(int inputLock)
{
	InputController::SetInputLock(static_cast<InputLockType>(inputLock));
}

bool PlayerUI::PlayEmote(int emoteId)
{
	// Also false for a half without an emote panel, which is an optional field.
	return emoteUI && emoteUI->PlayEmote(static_cast<CosmeticId>(emoteId));
}

Task<> PlayerUI::ShowHandMessage(std::string locs)
{
	// Each call takes a number, and only the latest may hide the message. If a second call comes
	// 500 ms after the first, the first wakes at 1200, finds 2 instead of its own 1 and leaves the
	// text up; the second hides it at 1700.
	const int message = ++handMessagesShown;
	handMessage->SetActive(true);
	handFullText->SetText(LocalizationManager::Instance().GetText(locs));
	co_await TaskUtils::DelayBasedOnGameTime(kHandMessageMilliseconds);
	if (Exists() && message == handMessagesShown)
		handMessage->SetActive(false);
}

HandTransform PlayerUI::DeckPose() const
{
	return HandTransform::Of(*cardSpawnLocation);
}

Task<Ref<Cards::Card>> PlayerUI::CreateCard(
	ObjectId id, CardId cardId, VariableMap changedVariables, std::vector<CosmeticId> cosmetics)
{
	const CardData* data = AllData::Get().allCardsData.GetCardWithId(cardId);
	const Ref<Cards::Card> card = co_await CardBuilder::Build(
		{.data = data, .id = id, .variables = std::move(changedVariables), .cosmetics = std::move(cosmetics), .inMatch = true},
		Object());
	// Posed before the card is handed out, so that its first move starts from the deck.
	if (card)
		DeckPose().ApplyTo(*card->graphics);
	co_return card;
}

Task<> PlayerUI::AddCard(Ref<Cards::Card> card, int /*deckSize*/, bool /*instant*/)
{
	deckUI->DrawCard();
	MoveCardToHand(*card);
	// An already finished task: nothing here waits for the card to reach its place in the hand.
	return {};
}

void PlayerUI::MoveCardToHand(Cards::Card& card)
{
	handUI->AddCard(card);
}

Task<> PlayerUI::AddCardToDeck(Ref<Cards::Card> card, int multiCardIndex, bool playerCard)
{
	// Only index 0 of the player's own batch is slow. Three own cards shown in turn take about 2.2
	// + 0.3 + 0.3 = 2.8 seconds, three of the opponent's about 0.9.
	const Shuffle shuffle = playerCard && multiCardIndex == 0 ? kSlowShuffle : kQuickShuffle;
	HandTransform shown = HandTransform::Of(*playCardHolderCenter);
	shown.ApplyTo(*card->graphics);
	co_await Playback::Linger(shuffle.holdMilliseconds);

	// Position and scale stay as they were shown, so the first glide only turns the card in place.
	shown.rotation = shown.rotation * Quaternion::AroundAxis(Vector3::kUp, 180);
	// The card may be destroyed during any of the waits, so it is tested before each step, and the
	// remaining ones are then skipped.
	if (card)
		co_await Glide(card->graphics, shown, shuffle.turnSeconds);
	if (card)
		co_await Glide(card->graphics, DeckPose(), shuffle.flightSeconds);
	if (card)
		DestroyCard(*card);
}

Task<> PlayerUI::SendCardToDeck(std::vector<Ref<Cards::Card>> cards)
{
	// Locks the card's place in the hand to the deck instead of moving the graphics here. Each Ref
	// is followed untested, so the list must hold living cards.
	for (const Ref<Cards::Card>& card : cards)
		card->handSpacer->SetLockedPosition(DeckPose());
	// A set pause, which does not look at whether the cards have arrived.
	return Playback::Linger(kSendBackMilliseconds);
}

void PlayerUI::DestroyCard(Cards::Card& card)
{
	card.Object().Destroy();
}

// From here on the field's own task is handed back, so whoever awaits the call waits for the
// field's work.
Task<> PlayerUI::AddPlimp(CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int placeholderId)
{
	return playFieldUI->AddPlimp(cardId, id, std::move(variables), std::move(cosmetics), placeholderId);
}

Task<> PlayerUI::AddMonkey(
	CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int playFieldPosition, bool silent)
{
	return playFieldUI->AddMonkey(cardId, id, std::move(variables), std::move(cosmetics), playFieldPosition, silent);
}

Task<> PlayerUI::AddPlimpBlocker(int64_t blockedDataId, ObjectId id, int index)
{
	return playFieldUI->AddPlimpBlocker(blockedDataId, id, index);
}

Task<> PlayerUI::AddMonkeyBlocker(int64_t blockedDataId, ObjectId id, int index)
{
	return playFieldUI->AddMonkeyBlocker(blockedDataId, id, index);
}

Task<> PlayerUI::ReplaceMonkey(ObjectId id)
{
	return playFieldUI->ReplaceMonkey(id);
}

Task<> PlayerUI::MoveMonkey(ObjectId id, int playfieldPosition)
{
	return playFieldUI->MoveMonkey(id, playfieldPosition);
}

Task<> PlayerUI::AddTrap(int64_t dataId, ObjectId id, VariableMap variables, int playFieldPosition)
{
	return playFieldUI->AddTrap(dataId, id, std::move(variables), playFieldPosition);
}

Task<> PlayerUI::ReplaceTrap(ObjectId id)
{
	return playFieldUI->ReplaceTrap(id);
}
