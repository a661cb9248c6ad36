/*
 * Keeps a map of the hover cards that are wanted and builds each one in the background.
 * ShowHoverCard enters the id first and then starts Build, which checks after loading the card,
 * and again after its picture, whether that entry still stands. A HoverCardSpacer on the card
 * places and scales it every frame. Hiding erases the entry at once and leaves the card to shrink
 * by itself. Updates also keep units' cards in step with their units and take down the banner.
 */
#include "ingame_ui/cards/hover_cards.h"

#include "common/assets/resource_loader.h"
#include "common/runtime/scene_object_extensions.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/board_unit.h"

REGISTER_KINDS(HoverCards);

namespace {

// A growing or shrinking card covers half of what is left in this time.
constexpr float kHalfLife = 1.f / 60;
constexpr float kVanishesBelow = 0.25f;
constexpr float kCloseEnough = 0.002f;

constexpr int kOverOtherCards = 50;
constexpr int kShrinkMilliseconds = 400;
constexpr int kBannerMilliseconds = 1200;
constexpr float kPlimpLimitShowDuration = 0.2f;

// At that distance from the camera.
float PixelsPerUnit(float distance)
{
	const Camera* camera = Camera::Main();
	if (!camera)
		return 1;
	const Vector3 middle = camera->ViewportToWorldPoint({0.5f, 0.5f, distance});
	// Half the width in pixels over half the width in world units: 1920 pixels and an edge 2 units
	// from the middle give 960 / 2 = 480.
	return camera->PixelRect().width / 2 / Distance(middle, camera->ViewportToWorldPoint({1, 0.5f, distance}));
}

// Null for what is no monkey or Plimp, and for one that is leaving.
const CardUnit* LivingUnit(ObjectId id)
{
	const auto* unit = dynamic_cast<const CardUnit*>(InGameUI::TryGetTarget(id));
	return unit && !unit->killed ? unit : nullptr;
}

// Needs a card that has its spacer, which holds for what GetHoverCard returns, as Build adds the
// spacer before it stores the card. The card may be destroyed by others during the delay, hence
// the check after it.
Task<> ShrinkAway(Ref<Cards::Card> card)
{
	card->Object().GetComponent<HoverCardSpacer>()->SetHoverScale(0);
	co_await TaskUtils::DelayBasedOnGameTime(kShrinkMilliseconds);
	if (card)
		card->Object().Destroy();
}

} // namespace

void HoverCardSpacer::Init(float distance, float offset)
{
	graphicsContainer = Object().GetComponent<Cards::Card>()->graphics;
	hoverDistance = distance;
	hoverOffset = offset;
}

bool HoverCardSpacer::SetHoverPosition(Vector3 objectPosition)
{
	const Camera* camera = Camera::Main();
	const bool isOnTheLeft = camera && camera->WorldToViewportPoint(objectPosition).x < 0.5f;
	// A point at 0.3 of the view's width puts the card on the right, one at 0.5 or beyond on the
	// left. Without a camera it goes left.
	side = isOnTheLeft ? 1 : -1;
	currentScale = 0;
	Place();
	return isOnTheLeft;
}

void HoverCardSpacer::OnUpdate()
{
	// The exponent makes the pace independent of the frame rate: 1/60 of a second leaves half of
	// the gap, 1/30 a quarter.
	currentScale = Lerp(hoverScale, currentScale, std::exp2(-Clock::DeltaTime() / kHalfLife));
	// The gap would never quite close by halving. A shrinking card vanishes once below 0.25, while
	// a growing one has to come within 0.002 of its full scale.
	if (std::abs(currentScale - hoverScale) < (hoverScale == 0 ? kVanishesBelow : kCloseEnough))
		currentScale = hoverScale;
	Place();
}

void HoverCardSpacer::Place()
{
	const Camera* camera = Camera::Main();
	graphicsContainer->SetActive(camera && currentScale > 0);
	if (!camera)
		return;

	// Taken from the camera on each call, so the card keeps its place on the screen when the
	// camera moves.
	const Quaternion facing = camera->Object().WorldRotation();
	const Vector3 middle = camera->ViewportToWorldPoint({0.5f, 0.5f, hoverDistance});
	HandTransform{middle + facing * Vector3::kRight * side * hoverOffset, facing}.ApplyTo(Object());
	graphicsContainer->localScale = Vector3::kOne * currentScale;
}

void HoverCards::ShowHoverCard(ObjectId objectId, const CardData* cardData, const VariableMap& variables, Vector3 objectPosition,
	const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics, int markerId)
{
	if (!cardData || hovers.contains(objectId))
		return;

	// Entered before anything loads, so a second call for this id is turned away and a hide in the
	// meantime can call the build off.
	hovers[objectId] = {.ticket = ++lastTicket, .followsUnit = LivingUnit(objectId) != nullptr, .shown = variables};
	// A unit's states have badges. What a storm will send has none yet.
	Build(objectId,
		{.data = cardData,
			.variables = variables,
			.cosmetics = cosmetics,
			.takesPointer = false,
			.inMatch = true,
			.printsKeywords = objectId == kStormId},
		objectPosition, infos, markerId);
}

Task<> HoverCards::Build(
	ObjectId objectId, CardBuilder::Order order, Vector3 objectPosition, std::vector<int64_t> infos, int markerId)
{
	// Has to be read before the first wait, because showing another card raises lastTicket.
	const int ticket = lastTicket;
	// Looks the entry up afresh each time, since it may be erased during a wait. If an id is shown
	// with ticket 1, hidden, and shown again with ticket 2, the first build finds ticket 2 and
	// gives up.
	const auto wanted = [&] {
		Hover* hover = hovers.Find(objectId);
		return hover && hover->ticket == ticket ? hover : nullptr;
	};

	Ref<Cards::Card> card;
	try {
		card = co_await CardBuilder::Build(std::move(order), Object());
	} catch (...) {
		// The next hover may try again.
		if (wanted())
			hovers.erase(objectId);
		throw;
	}
	if (!card)
		co_return;

	Hover* hover = wanted();
	if (!hover) {
		card->Object().Destroy();
		co_return;
	}

	CardCues::BringForward(*card, kOverOtherCards);
	if (objectId == kScriptedId)
		SetLayerRecursively(card->Object(), Layers::Named("Spotlight"));

	// It grows from nothing once its picture is there.
	const Task<> picture = CardBuilder::PreparePicture(*card, PixelsPerUnit(hoverDistance));
	const Ref<HoverCardSpacer> spacer = card->Object().AddComponent<HoverCardSpacer>();
	spacer->Init(hoverDistance, hoverOffset);
	// The spacer's own default is 1, which would let the card grow before its picture has loaded.
	spacer->SetHoverScale(0);
	// The pointer from the check above still holds, as nothing has waited since. From here on
	// HideHoverCard finds the card and shrinks it.
	hover->card = card;
	hover->anchoredLeft = spacer->SetHoverPosition(objectPosition);
	card->ShowInfos(infos, hover->anchoredLeft);
	co_await picture;
	// A card hidden during the wait is already in the hands of ShrinkAway. Setting its scale to 1
	// would make it grow again.
	if (!spacer || !wanted())
		co_return;
	spacer->SetHoverScale(1);
	CardCues::PlaySelectSound(*card);

	if (const MarkerData* marker = markerId > 0 ? ShownRecords::FindMarker(markerId) : nullptr)
		co_await ResourceLoader::InstantiateAsync(marker->markerTemplate, &card->GetRoot(marker->markerContainerName));
}

void HoverCards::HideHoverCard(ObjectId objectId)
{
	if (Cards::Card* card = GetHoverCard(objectId))
		ShrinkAway(card);
	// For a card that is still loading this is all it takes: its build finds no entry and destroys
	// the card.
	hovers.erase(objectId);
}

void HoverCards::HideAllHoverCards()
{
	// Each call erases its entry, so the loop starts from the new first one and ends when none is
	// left.
	while (!hovers.empty())
		HideHoverCard(hovers.begin()->first);
}

Cards::Card* HoverCards::GetHoverCard(ObjectId objectId) const
{
	const Hover* hover = hovers.Find(objectId);
	return hover ? hover->card.Get() : nullptr;
}

void HoverCards::OnUpdate()
{
	FollowUnits();
	UpdateBanner();
}

void HoverCards::FollowUnits()
{
	// HideHoverCard erases from the map, so the ids are collected and hidden after the loop over
	// it.
	std::vector<ObjectId> gone;
	for (auto& [id, hover] : hovers) {
		// Changes during loading are not lost: shown still holds the older variables, and the
		// first pass with a card sees the difference.
		if (!hover.followsUnit || !hover.card)
			continue;

		const CardUnit* unit = LivingUnit(id);
		// A unit that now has other card data loses its hover card, as only variables and infos
		// are updated in place.
		if (!unit || unit->GetCardData() != hover.card->cardData) {
			gone.push_back(id);
		} else if (unit->Variables() != hover.shown) {
			hover.shown = unit->Variables();
			hover.card->UpdateVariables(hover.shown);
			hover.card->ShowInfos(unit->GetActiveInfos(), hover.anchoredLeft);
		}
	}
	for (const ObjectId id : gone)
		HideHoverCard(id);
}

void HoverCards::AddMarkerLocation(SceneObject* location)
{
	markerLocations.emplace_back(location);
}

SceneObject* HoverCards::FindMarker(std::string_view markerName) const
{
	const auto found = std::ranges::find_if(
		markerLocations, [&](const Ref<SceneObject>& location) { return location && location->name == markerName; });
	return found == markerLocations.end() ? nullptr : found->Get();
}

Task<> HoverCards::ShowMarker(int markerId)
{
	const MarkerData* data = ShownRecords::FindMarker(markerId);
	if (!data)
		co_return;

	// One without a location is ours all the same, so that it goes with the screen.
	SceneObject* location = FindMarker(data->markerContainerName);
	const Ref<SceneObject> marker =
		co_await ResourceLoader::InstantiateAsync(data->markerTemplate, location ? location : &Object());
	markers.push_back(marker);
}

void HoverCards::HideMarkers()
{
	for (const Ref<SceneObject>& marker : std::exchange(markers, {})) {
		if (marker)
			marker->Destroy();
	}
}

void HoverCards::ShowOrUpdatePlimpLimitReached()
{
	showPlimpLimit = true;
	plimpLimitMessage->SetActive(true);
}

void HoverCards::ReleasePlimpLimit()
{
	showPlimpLimit = false;
	// The banner stays 0.2 seconds longer, so a release followed soon by another show does not
	// make it flicker.
	plimpLimitLinger = kPlimpLimitShowDuration;
}

Task<> HoverCards::ShowPlimpLimitReachedAsync()
{
	ShowOrUpdatePlimpLimitReached();
	co_await TaskUtils::DelayBasedOnGameTime(kBannerMilliseconds);
	showPlimpLimit = false;
}

void HoverCards::UpdateBanner()
{
	plimpLimitLinger = std::max(0.f, plimpLimitLinger - Clock::DeltaTime());
	// Both must have ended: the request itself, and the time that ReleasePlimpLimit adds after it.
	if (!showPlimpLimit && plimpLimitLinger == 0)
		plimpLimitMessage->SetActive(false);
}
