// How the play field's views come, change and go.

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/animation/follow_parent.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/board_layout.h"
#include "ingame_ui/board/delay_group.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/board/projectile.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/blocker.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "ingame_ui/units/trap.h"

#include <fmt/format.h>
#include <ranges>

using TaskUtils::DelayBasedOnGameTime;

namespace {

// In a non-silent AddMonkey the task stays open this long after the view stands on its slot.
constexpr int kMonkeyArrivalMilliseconds = 500;
constexpr int kTrapReplacementMilliseconds = 10;

// The shots of a volley fly ever faster, up to so many times as fast as the first.
constexpr float kHastePerShot = 0.35f;
// With 0.35 per shot the sixth shot of a volley flies at 2.75, and from the seventh on 3.1 is cut
// to 3.
constexpr float kMostHaste = 3;
// In seconds, counted from the shot before and not from the first, so a volley can last longer
// than this as a whole.
constexpr double kLongestGapInVolley = 1;

// So do the Plimps of one turn, though each blow should still be seen. What a blow sets off may take a while.
constexpr float kMostHasteOfAttack = 2;
constexpr double kLongestGapBetweenAttacks = 3;

// A record that an event names by its id, or the art of one.
template <class Kind, class Base>
const Kind& Require(const Base* record, std::string_view what, int64_t id)
{
	// A null record stays null through the cast, so a missing record and one of another kind end
	// in the same error.
	const auto* ofKind = dynamic_cast<const Kind*>(record);
	if (!ofKind)
		ThrowMissingRecord(what, std::to_string(id));
	return *ofKind;
}

// Asked before anything is made: a view that finds no place would stay on the board, out of reach of all records.
void RequirePlace(int index, int places)
{
	if (index < 0 || index >= places)
		throw std::out_of_range(fmt::format("The board has no place {}", index));
}

template <class View>
View& ViewOn(SceneObject& object)
{
	View* view = object.GetComponent<View>();
	if (view)
		return *view;
	// The error is built while the object can still give its name. The object is destroyed before
	// the throw, so that no half-made unit stays on the board.
	const AssetError error(fmt::format("The template {} lacks the component of its view", object.name));
	object.Destroy();
	throw error;
}

// The list can hold empty references to views that are already destroyed. They are dropped here,
// so callers may use each pointer without a check.
template <class View>
std::vector<View*> Existing(const std::vector<Ref<View>>& views)
{
	std::vector<View*> existing(views.begin(), views.end());
	std::erase(existing, nullptr);
	return existing;
}

template <class View>
std::vector<View*> Living(const std::vector<Ref<View>>& views)
{
	std::vector<View*> living = Existing(views);
	std::erase_if(living, [](const View* view) { return view->killed; });
	return living;
}

// Takes the first match in order of creation and does not look at the killed flag. Empty
// references are passed over before the id is read.
template <class View>
View* WithId(const std::vector<Ref<View>>& views, ObjectId id)
{
	const auto found = std::ranges::find_if(views, [id](const View* view) { return view && view->GetId() == id; });
	return found == views.end() ? nullptr : found->Get();
}

// The variables go in before the display is refreshed, so that the view is up to date by the time
// InGameUI learns of it.
void Register(Target& view, const VariableMap& variables)
{
	for (const auto& [id, value] : variables)
		view.AddOrUpdateVariable(id, value);
	view.UpdateDisplay();
	InGameUI::AddTarget(view);
}

void PlayCardSound(const CardArtData& art)
{
	if (!art.cardAudioData)
		return;
	Audio::PlayFromAudioData(art.cardAudioData->playCardData);
	Audio::PlayFromAudioData(art.cardAudioData->effectCardData);
}

} // namespace

// Null when the field is gone before the template has arrived.
Task<Ref<SceneObject>> PlayFieldUI::InstantiateUnit(TemplateReference unitTemplate)
{
	const Ref<SceneObject> object = co_await ResourceLoader::InstantiateAsync(unitTemplate, &Object());
	co_return Exists() && player ? object : nullptr;
}

// The record, its art and the slot are checked before the template loads, so bad input throws with
// nothing made. The arguments are taken by value because the task still needs them after it has
// been suspended.
Task<> PlayFieldUI::AddMonkey(
	CardId cardId, ObjectId monkeyId, VariableMap variables, std::vector<CosmeticId> cosmetics, int playfieldIndex, bool silent)
{
	RequirePlace(playfieldIndex, kMonkeyAnchorCount);
	const auto& card = Require<MonkeyCardData>(AllData::Get().allCardsData.GetCardWithId(cardId), "monkey card", int(cardId));
	const auto& art = Require<MonkeyArtData>(card.cardArtData, "art of the monkey card", int(cardId));
	const Ref<SceneObject> object = co_await InstantiateUnit(art.monkeyTemplate);
	if (!object)
		co_return;

	Monkey& monkey = ViewOn<Monkey>(*object);
	Listen(monkey.onGrabbedMonkey, [this](Monkey& grabbed) { onGrabbedMonkey(grabbed); });
	monkey.Init(*bridge, *player, monkeyId, card, cosmetics, flipEntities);
	PutOnSlot(monkey, playfieldIndex);
	Register(monkey, variables);
	monkeys.emplace_back(monkey);

	// The card may have been dropped through a placeholder that still waits on this slot. That one
	// is told which view has come for it; if none waits here, nothing is linked.
	const std::vector<MonkeyPlaceholder*> waiting = WaitingMonkeyPlaceholders();
	if (const auto own = std::ranges::find(waiting, playfieldIndex, &MonkeyPlaceholder::boardIndex); own != waiting.end())
		(*own)->connectedMonkey = monkey;

	// A silent arrival ends the task as soon as the view stands, with neither sound nor wait.
	if (silent)
		co_return;
	PlayCardSound(art);
	co_await DelayBasedOnGameTime(kMonkeyArrivalMilliseconds);
}

// Writes slot, position and facing together, so that they can't disagree. AddMonkey and MoveMonkey
// both place through here, and a slot without an anchor throws before the monkey is changed.
void PlayFieldUI::PutOnSlot(Monkey& monkey, int slot)
{
	const SceneObject& anchor = *monkeyAnchors.at(slot);
	// A shift left over from making room for a dragged card must not carry over to the new slot.
	monkey.offset = 0;
	monkey.boardIndex = slot;
	monkey.boardPosition = anchor.WorldPosition();
	monkey.startingDirection = anchor.WorldRotation() * Vector3::kForward;
	monkey.Object().SetWorldPosition(monkey.boardPosition);
}

// Takes no place on the track as an argument: UpdatePlimpPositions hands out the anchor once the
// view is listed and linked to its placeholder.
Task<> PlayFieldUI::AddPlimp(
	CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int placeholderId)
{
	const auto& card = Require<PlimpCardData>(AllData::Get().allCardsData.GetCardWithId(cardId), "Plimp card", int(cardId));
	const auto& art = Require<PlimpArtData>(card.cardArtData, "art of the Plimp card", int(cardId));
	const Ref<SceneObject> object = co_await InstantiateUnit(art.plimpTemplate);
	if (!object)
		co_return;

	Plimp& plimp = ViewOn<Plimp>(*object);
	plimp.Init(*player, id, card, cosmetics, flipEntities);
	Register(plimp, variables);
	plimps.emplace_back(plimp);

	// The opponent's placeholders share one id, and the newest is meant.
	for (Placeholder* placeholder : placeHolders | std::views::reverse) {
		if (auto* own = dynamic_cast<PlimpPlaceholder*>(placeholder); own && own->uniqueId == placeholderId) {
			own->connectedPlimp = plimp;
			break;
		}
	}
	// Has to come after the view is listed, and before boardPosition is read below to put the
	// object on its place.
	UpdatePlimpPositions();
	PlayCardSound(art);
	object->SetWorldPosition(plimp.boardPosition);
}

// Traps stand on the anchors of the track, so the index is checked against the Plimp anchors and
// not the monkey slots.
Task<> PlayFieldUI::AddTrap(int64_t trapId, ObjectId id, VariableMap variables, int playfieldIndex)
{
	RequirePlace(playfieldIndex, kPlimpAnchorCount);
	const auto& data = Require<TrapData>(AllData::Get().allTrapsData.GetTrapWithId(int(trapId)), "trap", trapId);
	const auto& art = Require<TrapArtData>(data.trapArtData, "art of the trap", trapId);
	const Ref<SceneObject> object = co_await InstantiateUnit(art.trapTemplate);
	if (!object)
		co_return;

	Trap& trap = ViewOn<Trap>(*object);
	trap.Init(*player, id, data, flipEntities);
	trap.boardIndex = playfieldIndex;
	trap.boardPosition = plimpAnchors.at(playfieldIndex);
	object->SetWorldPosition(trap.boardPosition);
	traps.emplace_back(trap);
	Register(trap, variables);
}

// Makes the view only. The caller sets its place and notes it as blocked, and unlike the other
// units a blocker does not go through Register.
Task<Ref<InGameUI::Blocker>> PlayFieldUI::CreateBlocker(int64_t blockerDataId, ObjectId blockerId)
{
	const auto& data = Require<BlockerData>(AllData::Get().allBlockerData.GetDataWithId(blockerDataId), "blocker", blockerDataId);
	const auto& art = Require<BlockerArtData>(data.artData, "art of the blocker", blockerDataId);
	const Ref<SceneObject> object = co_await InstantiateUnit(art.blockerTemplate);
	if (!object)
		co_return nullptr;
	Blocker& blocker = ViewOn<Blocker>(*object);
	blocker.Init(*player, blockerId, data);
	co_return blocker;
}

Task<> PlayFieldUI::AddMonkeyBlocker(int64_t blockerDataId, ObjectId blockerId, int index)
{
	RequirePlace(index, kMonkeyAnchorCount);
	const Ref<Blocker> blocker = co_await CreateBlocker(blockerDataId, blockerId);
	if (!blocker)
		co_return;
	blocker->boardIndex = index;
	blocker->Object().SetWorldPosition(SlotPosition(index));
	// Noted only once the view stands, so a load that ends without a view blocks nothing.
	blockedSlots.push_back(index);
}

Task<> PlayFieldUI::AddPlimpBlocker(int64_t blockerDataId, ObjectId blockerId, int index)
{
	RequirePlace(index, kPlimpAnchorCount);
	const Ref<Blocker> blocker = co_await CreateBlocker(blockerDataId, blockerId);
	if (!blocker)
		co_return;
	blocker->boardIndex = index;
	blocker->Object().SetWorldPosition(plimpAnchors.at(index));
	blockedAnchors.push_back(index);

	// A Plimp that already stands on the blocked anchor is locked there.
	const std::vector<Plimp*> views = GetAllPlimps();
	if (const auto underneath = std::ranges::find(views, index, &Plimp::boardIndex); underneath != views.end())
		(*underneath)->lockInPlace = true;
}

Task<> PlayFieldUI::MoveMonkey(ObjectId monkeyId, int playfieldPosition)
{
	if (Monkey* monkey = GetMonkey(monkeyId))
		PutOnSlot(*monkey, playfieldPosition);
	co_return;
}

// The anchor is looked up first, so a position beyond the track throws before the Plimp's index
// changes. An unknown id is ignored.
Task<> PlayFieldUI::MovePlimp(ObjectId plimpId, int playfieldPosition)
{
	Plimp* plimp = GetPlimp(plimpId);
	if (!plimp)
		co_return;
	plimp->boardPosition = plimpAnchors.at(playfieldPosition);
	plimp->boardIndex = playfieldPosition;
	plimp->Object().SetWorldPosition(plimp->boardPosition);
}

// No coroutine itself: it hands on the task of the animation. Without a view or an animation key
// it returns an empty task, and MakeWay is not called either.
Task<> PlayFieldUI::ReplaceMonkey(ObjectId monkeyId)
{
	Monkey* monkey = GetMonkey(monkeyId);
	if (!monkey || !monkey->artData->replaceAnimationKey)
		return {};
	monkey->MakeWay();
	return monkey->PlayAnimation(monkey->artData->replaceAnimationKey->uniqueId);
}

Task<> PlayFieldUI::ReplaceTrap(ObjectId)
{
	return DelayBasedOnGameTime(kTrapReplacementMilliseconds);
}

// A null target and one that is no BoardUnit both fail the cast and give an empty task, so callers
// need not check first.
Task<> PlayFieldUI::KillTarget(Target* target)
{
	auto* unit = dynamic_cast<BoardUnit*>(target);
	return unit ? unit->Killed() : Task<>();
}

Task<> PlayFieldUI::ExpireTarget(Target* target)
{
	auto* unit = dynamic_cast<CardUnit*>(target);
	return unit ? unit->Expired() : Task<>();
}

// The kind is found by looking the id up in each list in turn; a target in none of them is left
// alone. Remove is not awaited, so the caller goes on at once.
void PlayFieldUI::RemoveTarget(Target* target)
{
	if (!target)
		return;
	if (Monkey* monkey = GetMonkey(target->GetId()))
		Remove<Monkey>(monkey, monkeys);
	else if (Plimp* plimp = GetPlimp(target->GetId()))
		Remove<Plimp>(plimp, plimps);
	else if (Trap* trap = GetTrap(target->GetId()))
		Remove<Trap>(trap, traps);
}

template <class View>
Task<> PlayFieldUI::Remove(Ref<View> view, std::vector<Ref<View>>& list)
{
	// One that is taken away alive must not stand about as though it still counted.
	if (!view->killed)
		view->Vanish();
	// Seconds become whole milliseconds, rounded up so that the art is not cut short: 0.0125
	// seconds give 13.
	co_await DelayBasedOnGameTime(int(std::ceil(view->artData->expireTime * 1000)));
	// The field or the view may have been destroyed during the wait, and then there is nothing
	// left to clean up.
	if (!Exists() || !view)
		co_return;
	view->RemoveEffects();
	if constexpr (std::is_same_v<View, Plimp>) {
		if (view->groupingController)
			view->groupingController->TryRemovePlimp(*view);
	}
	// Effects, group and InGameUI let go of the view while it still exists; destroying it comes
	// last.
	InGameUI::RemoveTarget(*view);
	view->Object().Destroy();
	// Clears out every empty reference in the list, not just the one to this view.
	std::erase(list, nullptr);
}

void PlayFieldUI::UpdateMonkeys()
{
	for (Monkey* monkey : Monkeys())
		monkey->UpdateDisplay();
}

void PlayFieldUI::UpdatePlimps()
{
	for (Plimp* plimp : Plimps())
		plimp->UpdateDisplay();
}

InGameUI::Monkey* PlayFieldUI::GetMonkey(ObjectId id) const
{
	return WithId(monkeys, id);
}

InGameUI::Plimp* PlayFieldUI::GetPlimp(ObjectId id) const
{
	return WithId(plimps, id);
}

InGameUI::Trap* PlayFieldUI::GetTrap(ObjectId id) const
{
	return WithId(traps, id);
}

std::vector<InGameUI::Monkey*> PlayFieldUI::GetAllMonkeys() const
{
	return Existing(monkeys);
}

std::vector<InGameUI::Plimp*> PlayFieldUI::GetAllPlimps() const
{
	return Existing(plimps);
}

std::vector<InGameUI::Trap*> PlayFieldUI::GetAllTraps() const
{
	return Existing(traps);
}

std::vector<InGameUI::Monkey*> PlayFieldUI::Monkeys() const
{
	return Living(monkeys);
}

std::vector<InGameUI::Plimp*> PlayFieldUI::Plimps() const
{
	return Living(plimps);
}

// Killed Plimps are left out by Plimps(), and one that can't attack adds 0. Two ready ones with 3
// and 4 and an unready one with 2 make 7.
int PlayFieldUI::GetPlimpDamage() const
{
	int damage = 0;
	for (const Plimp* plimp : Plimps())
		damage += plimp->CanAttack() ? plimp->GetDamage() : 0;
	return damage;
}

Task<> PlayFieldUI::PlayEffect(const EffectData* effect)
{
	if (!effect)
		co_return;
	if (effect->effect.RuntimeKeyIsValid()) {
		// The load is not awaited. The flip flag is copied into the callback, which therefore
		// doesn't need the field when the instance arrives.
		ResourceLoader::InstantiateAsync(
			effect->effect, &Object(), [flip = flipEntities](ResourceLoader::InstanceHandle instance) {
				if (SceneObject* object = instance.Result()) {
					if (flip)
						Flipper::FlipAll(*object);
					// Clears whatever placement the template was saved with, so the effect sits at
					// the field's own origin.
					object->localPosition = {};
					object->localRotation = {};
					object->localScale = Vector3::kOne;
				}
			});
	}
	// Runs without a valid template too, so the effect's wait still holds.
	co_await WaitForEffect(*effect);
}

float PlayFieldUI::HasteOfShot(Target* from, Target* target, int64_t projectileId)
{
	// Must be worked out before volley is overwritten below. Either the same target or the same
	// thrower with the same kind is enough.
	const bool isAlike = target == volley.target || (from == volley.from && projectileId == volley.projectileId);
	const bool isNextOfRow = isAlike && Clock::Time() - volley.lastShot < kLongestGapInVolley;
	// The new value is built in full from the old volley before it is assigned, so shots + 1
	// counts on from the shot before. Three alike shots in quick succession get 1, 1.35 and 1.7.
	volley = {
		.from = from,
		.target = target,
		.projectileId = projectileId,
		.lastShot = Clock::Time(),
		.shots = isNextOfRow ? volley.shots + 1 : 0,
	};
	return std::min(1 + kHastePerShot * float(volley.shots), kMostHaste);
}

// lastAttack starts at minus infinity, so the first attack never counts as a follower. Attacks in
// a row get 1, 1.35 and 1.7, and from the fourth on 2.05 is cut to 2.
float PlayFieldUI::HasteOfAttack()
{
	const bool isNextOfRow = Clock::Time() - charge.lastAttack < kLongestGapBetweenAttacks;
	charge = {.lastAttack = Clock::Time(), .attacks = isNextOfRow ? charge.attacks + 1 : 0};
	return std::min(1 + kHastePerShot * float(charge.attacks), kMostHasteOfAttack);
}

Task<> PlayFieldUI::CreateProjectile(Ref<Target> from, Ref<Target> target, int64_t projectileId)
{
	const auto& art =
		Require<ProjectileArtData>(AllData::Get().allArtData.GetArtDataWithId(projectileId), "projectile", projectileId);
	const Ref<SceneObject> object = co_await InstantiateUnit(art.GetCosmeticTemplate());
	if (!object)
		co_return;
	// The thrower can vanish while the template loads. Without it there is no place to start from,
	// so the projectile is dropped and the task ends without a wait.
	if (!from) {
		object->Destroy();
		co_return;
	}

	Projectile& projectile = ViewOn<Projectile>(*object);
	projectile.Init(art);
	projectile.SetFrom(*from);
	// Has to follow SetFrom, which may assign a speed of its own and would overwrite the haste.
	// The larger of the two wins: 1.2 from SetFrom and 1.7 here give 1.7.
	projectile.FlyAtLeast(HasteOfShot(from, target, projectileId));
	// SetFrom may also decide the marker's name. The position must be set before TravelToTarget,
	// which takes its start from where the object stands.
	object->SetWorldPosition(from->GetPosition(projectile.GetEjectMarker()));
	projectile.TravelToTarget(target, art.projectileTargetMarker, projectile.GetProjectileTravelTime());
	// The flight above is not awaited; only this delay holds up the caller. It shrinks with the
	// speed: 0.5 seconds at speed 2 become 250 milliseconds.
	co_await DelayBasedOnGameTime(int(projectile.GetProjectileDelayTime() * 1000));
}
