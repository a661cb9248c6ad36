/*
 * Moves match events to and from bytes and turns them into text for reading. It all hangs on one
 * table, built at compile time and indexed by the type code: reading takes the code from the
 * stream and lets that slot build the record, while writing and printing use the event's own type
 * to find its fields. A record type missing from the table can be neither read nor written. The
 * last function stands apart and converts camera shake values to scaled integers.
 */
#include "simbridge/events/sim_event.h"

#include "engine/core/json.h"
#include "simbridge/events/all_events.h"

#include <cmath>
#include <fmt/core.h>

namespace {

// What must be known of a kind of record where only its code is at hand.
struct Kind {
	// Expects the code byte to be consumed already, and reads just the fields after it.
	SimEventPtr (*read)(BinaryReader&);
	FieldView (*fields)(const ISimEvent&);
};

template <class T>
SimEventPtr Read(BinaryReader& reader)
{
	T record;
	ReadFields(reader, FieldsOf(record));
	return MakeSimEvent(std::move(record));
}

template <class T>
FieldView FieldsOfEvent(const ISimEvent& event)
{
	// The slot is picked by the event's own type, so T is the type it holds.
	return FieldsOf(*event.As<T>());
}

template <class... T>
constexpr auto KindsByCode()
{
	// There are as many slots as types. A code beyond the last slot makes at() throw, which stops
	// compilation here.
	std::array<Kind, sizeof...(T)> kinds = {};
	((kinds.at(static_cast<size_t>(T::kType)) = {&Read<T>, &FieldsOfEvent<T>}), ...);
	return kinds;
}

// The order of this list is free, since kType picks the slot, but the codes must run from 0
// without gaps.
constexpr auto kKinds = KindsByCode<UpdateActionsEvent, StartMatchEvent, StartTurnEvent, MulliganCardEvent, EndTurnEvent,
	PingEndTurnEvent, EndMatchEvent, EndMatchRewardsEvent, AddCardToPlayerHandEvent, AddPreviewCardToPlayerHandEvent,
	AddCardToOpponentHandEvent, AddPreviewCardToOpponentHandEvent, LockPlayerInputsEvent, GivePlayerPreviewCardEvent,
	GiveOpponentPreviewCardEvent, PlayerStartPickingTargets, PlayerStopPickingTargets, PlayerHandFullEvent,
	PlayerHandNearingFullEvent, PlayerDeckEmptyEvent, PlayerDeckNearingEmptyEvent, StartPlayCardEvent, PlayerPlayCardEvent,
	OpponentPlayCardEvent, EndPlayCardEvent, PlayEmoteEvent, RemoveCardFromHandEvent, RemovePreviewCardEvent,
	AddMonkeyToPlayFieldEvent, AddPlimpToPlayFieldEvent, AddTrapToPlayFieldEvent, StartMonkeyAttackEvent, CreateProjectileEvent,
	CancelAttackEvent, EndMonkeyAttackEvent, StartMonkeyDefendEvent, EndMonkeyDefendEvent, PlimpStartAttackEvent,
	PlimpTransitionToStagingEvent, PlimpTransitionToTargetEvent, PlimpEndAttackEvent, DiedEvent, HeroStartUseAbilityEvent,
	EndHeroAbilityEvent, HeroGainedPlimptoniumEvent, TargetVariableChangedEvent, CardVariableChangedEvent,
	ConsumableVariableChangedEvent, VictoryConditionVariableChangedEvent, RemovedEvent, ExpiredEvent,
	WaitingForHandConfirmationEvent, HoveredOverCardEvent, PlayersReadyEvent, TargetDataChangedEvent, CardDataChangedEvent,
	WaitingForMapConfirmationEvent, TargetVariableAddedEvent, CardVariableAddedEvent, TargetUsedAbilityEvent,
	TargetPlayAnimationEvent, TargetPlayEffectEvent, MoveMonkeyEvent, ReplaceMonkeyEvent, ReplaceTrapEvent,
	StormIncreasesStartEvent, StormIncreasesEndEvent, LoadMatchEvent, LoadHeroEvent, LoadCardInPlayerHandEvent,
	LoadCardInOpponentHandEvent, LoadMonkeyEvent, LoadPlimpEvent, MoveToInGameEvent, AddInfoEvent, RemoveInfoEvent,
	ShowMessageEvent, LoadMapEvent, ShowMarkerEvent, HideMarkersEvent, ShowHoverCardEvent, HideHoverCardEvent,
	ShowDragAnimationEvent, HideDragAnimationEvent, PlayAudioEvent, DelayEvent, CompleteCampaignStepEvent, AddMonkeyBlockerEvent,
	AddPlimpBlockerEvent, AddCardToPlayerDeckEvent, AddCardToOpponentDeckEvent, BossPhaseChangeEvent,
	AddConsumableToPlayerBeltEvent, RemoveConsumableFromPlayerBeltEvent, StartUseConsumableEvent, EndUseConsumableEvent,
	AddVictoryConditionToPlayerEvent, RemoveVictoryConditionFromPlayerEvent, RemoveAllVictoryConditionsFromPlayerEvent,
	CameraShakeEvent, FinalBattleAnnouncementEvent, PlayerPlimpTrackFullEvent, MessageAnnouncementEvent, UpdateTutorialTextEvent,
	TutorialMessageMarkersEvent, TutorialRemoveMessageMarkersEvent>();
// A repeated code overwrites one slot and leaves another null: codes 0, 1, 1 fill slots 0 and 1
// and leave 2 empty.
static_assert(std::ranges::all_of(kKinds, &Kind::read), "Two records have the same code.");

struct SimEventForm final : ValueType {
	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions&) const override
	{
		// An event nested in a field has the same bytes as one on its own, code first.
		ValueTypes::As<SimEventPtr>(value) = ISimEvent::Deserialize(reader);
	}
	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions&) const override
	{
		ValueTypes::As<SimEventPtr>(value)->Serialize(writer);
	}
};

} // namespace

SimEventPtr ISimEvent::Deserialize(BinaryReader& reader)
{
	const size_t code = reader.Read<uint8_t>();
	// No slot is null, so this bound is the one check needed before the call.
	if (code >= kKinds.size())
		throw BinaryError(fmt::format("SimEventType '{}' not recognized!", code));
	return kKinds[code].read(reader);
}

void ISimEvent::Serialize(BinaryWriter& writer) const
{
	// The code must fit a byte: 256 would go out as 0 and be read as another kind.
	writer.Write<uint8_t>(static_cast<uint8_t>(type));
	WriteFields(writer, Fields());
}

FieldView ISimEvent::Fields() const
{
	// Throws std::out_of_range for a type outside the table.
	return kKinds.at(static_cast<size_t>(type)).fields(*this);
}

std::string ToString(const ISimEvent& event)
{
	// Starts as an object because a default Json is null and would print so if no field were
	// added.
	Json json = Json::object();
	JsonWriter().WriteFields(event.Fields(), json);
	// Prints on one line; invalid UTF-8 in a string is replaced, where the default handler would
	// throw.
	return ToString(event.Type()) + " " + json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

FieldRef AsSimEvent(const SimEventPtr& event)
{
	return InForm<SimEventForm>(event);
}

CameraShakeEvent CameraShakeEvent::Of(float worldUnits, float seconds)
{
	// Rounds down below zero too: a product of -0.5 gives -1, where a bare cast gives 0. The
	// product must fit an int.
	const auto scaled = [](float value) { return static_cast<int>(std::floor(value * IntConversion)); };
	return {.magnitude = scaled(worldUnits), .duration = scaled(seconds)};
}
