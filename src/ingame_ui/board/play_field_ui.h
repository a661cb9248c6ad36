#pragma once

#include "common/records/asset_references.h"
#include "data/ids.h"
#include "data/variables.h"
#include "engine/input/collider.h"
#include "engine/math/curve.h"
#include "ingame_ui/screen/in_game_ui.h"

#include <limits>

class ClientBridge;
class Line;
class MonkeyPlaceholder;
class Placeholder;
class PlayerUI;
class PlimpGroupingController;
class Target;
struct CardData;
struct EffectData;
struct MonkeyRow;

// One player's side of the board: the monkey slots, the Plimp track, and the views that stand on them. It holds no
// rules. All that it decides is how monkeys make room for a dragged card, and where on the track each Plimp stands.
class PlayFieldUI : public Component {
public:
	using Monkey = InGameUI::Monkey;
	using Plimp = InGameUI::Plimp;
	using Trap = InGameUI::Trap;
	using Blocker = InGameUI::Blocker;

	// The far side of the screen mirrors its anchors, its track and its units.
	void Init(PlayerUI& player, ClientBridge& bridge, bool flipEntities);

	// The units. A card, trap or blocker that the catalogue lacks fails the task; an id without a view is skipped.

	Task<> AddMonkey(CardId cardId, ObjectId monkeyId, VariableMap variables, std::vector<CosmeticId> cosmetics,
		int playfieldIndex, bool silent);
	Task<> AddPlimp(CardId cardId, ObjectId id, VariableMap variables, std::vector<CosmeticId> cosmetics, int placeholderId);
	Task<> AddTrap(int64_t trapId, ObjectId id, VariableMap variables, int playfieldIndex);
	Task<> AddMonkeyBlocker(int64_t blockerDataId, ObjectId blockerId, int index);
	Task<> AddPlimpBlocker(int64_t blockerDataId, ObjectId blockerId, int index);

	Task<> MoveMonkey(ObjectId monkeyId, int playfieldPosition);
	Task<> MovePlimp(ObjectId plimpId, int playfieldPosition);
	Task<> ReplaceMonkey(ObjectId monkeyId);
	Task<> ReplaceTrap(ObjectId trapId);

	// These three take any target, or none.
	Task<> KillTarget(Target* target);
	Task<> ExpireTarget(Target* target);

	// The view stays listed, and keeps its place, for its art's expire time.
	void RemoveTarget(Target* target);

	// Refresh what the living ones show.
	void UpdateMonkeys();
	void UpdatePlimps();

	// Null when there is none. Killed views are found until they are removed.
	Monkey* GetMonkey(ObjectId id) const;
	Plimp* GetPlimp(ObjectId id) const;
	Trap* GetTrap(ObjectId id) const;

	// In order of creation, killed ones included.
	std::vector<Monkey*> GetAllMonkeys() const;
	std::vector<Plimp*> GetAllPlimps() const;
	std::vector<Trap*> GetAllTraps() const;

	// The living ones.
	std::vector<Monkey*> Monkeys() const;
	std::vector<Plimp*> Plimps() const;

	// What the Plimps that are ready would deal.
	int GetPlimpDamage() const;

	// How many times as fast as usual the next Plimp strikes.
	float HasteOfAttack();

	// The placeholders of cards that are being placed.

	// Null for a card that is no unit.
	Placeholder* AddCardPlaceholder(
		const CardData* cardData, Vector3 position, const VariableMap& variables, const std::vector<CosmeticId>& cosmetics);
	void SetPlaceholderValid(int placeholderId, bool valid);

	// The delay is in seconds. Monkeys that made room go back to their slots.
	void HideCardPlaceholder(int placeholderId, float delay);

	// Puts it on the slot nearest to the pointer, or to a point of the board, and shows how the monkeys would make room.
	void UpdateMonkeyPlaceholder(int placeholderId);
	void UpdateMonkeyPlaceholder(int placeholderId, Vector3 point);
	void UpdatePlaceholderMonkeyPosition(MonkeyPlaceholder& placeholder);
	bool HasSpaceForMonkey(const MonkeyPlaceholder& currentObject) const;

	// The track.

	// Gives every Plimp and Plimp placeholder its anchor. Runs every frame by itself.
	void UpdatePlimpPositions();
	void ChangePlimpGroup(Plimp& plimp);

	// Effects. The tasks end when the next record may play, not when the effect is over.

	Task<> PlayEffect(const EffectData* effect);

	// Without a target it flies to the middle of the board.
	Task<> CreateProjectile(Ref<Target> from, Ref<Target> target, int64_t projectileId);

	// Aiming.

	// The line ends on the target when that is valid, and otherwise at endPos.
	void SetTargetingMarkerPositions(bool validTarget, Vector3 startPos, Vector3 endPos, Vector3 targetPosition);
	void SetTargetingLine(Vector3 start, Vector3 end, bool validTarget);
	void SetTargetingMarker(bool validTarget, Vector3 targetPosition);
	void ClearTargetingMarker();

	// Only a field that has one detects hovering, over the units of both sides.
	void SetPlayArea(BoxCollider* collider);

	void OnHoveredOverCard(ObjectId id, const CardData* cardData, const VariableMap& variables, Vector3 position,
		const std::vector<int64_t>& infoIds, const std::vector<CosmeticId>& cosmetics);
	void OnHoveredOffCard();

	// The unit under the pointer is told of once more.
	void RenewHover();

	Event<Monkey&> onGrabbedMonkey;

	// The unit's id, card, variables, position, info ids and cosmetics.
	Event<ObjectId, const CardData*, const VariableMap&, Vector3, const std::vector<int64_t>&, const std::vector<CosmeticId>&>
		onHoveredOverCard;
	Event<ObjectId> onHoveredOffCard;

	// Null and 0 while nothing is hovered.
	const CardData* hoveredCard = nullptr;
	ObjectId hoverId{0};

	// In the world. Anchor 0 is the one from which a Plimp attacks.
	std::vector<Vector3> plimpAnchors;

	std::vector<Ref<SceneObject>> monkeyAnchors;
	std::vector<Ref<PlimpGroupingController>> plimpDelayGroups;
	Ref<Line> line;
	Ref<Line> lineHead;
	Curve lineHeightCurve;
	Ref<SceneObject> targettingObject;

	// On the monkey that a card would replace.
	Ref<SceneObject> replacedMark;
	Ref<MonkeyPlaceholder> monkeyPlaceHolderTemplate;
	Ref<Placeholder> plimpPlaceholderTemplate;

	// Where the opponent's card is shown while it is played.
	Ref<SceneObject> playedCardContainer;

	FieldView Fields() const override;

protected:
	void OnUpdate() override;

private:
	Task<Ref<SceneObject>> InstantiateUnit(TemplateReference unitTemplate);
	Task<Ref<Blocker>> CreateBlocker(int64_t blockerDataId, ObjectId blockerId);
	template <class View>
	Task<> Remove(Ref<View> view, std::vector<Ref<View>>& list);

	Vector3 SlotPosition(int slot) const;
	void PutOnSlot(Monkey& monkey, int slot);
	int NearestSlot(Vector3 point, const MonkeyRow& row) const;
	Placeholder* FindPlaceholder(int placeholderId) const;
	std::vector<MonkeyPlaceholder*> WaitingMonkeyPlaceholders(const MonkeyPlaceholder* except = nullptr) const;
	Task<> HidePlaceholderLater(int placeholderId, float delay);

	void Mirror();
	void MarkReplaced() const;
	void PlacePlimp(Plimp& plimp, int index);
	void UpdatePlimpGroup(Plimp& plimp);

	// How many times as fast as usual.
	float HasteOfShot(Target* from, Target* target, int64_t projectileId);

	void UpdateHover(const std::vector<RayHit>& hits);
	void UpdateSelectedObject(const std::vector<RayHit>& hits);

	Ref<PlayerUI> player;
	ClientBridge* bridge = nullptr;
	bool flipEntities = false;
	Ref<BoxCollider> playAreaCollider;

	// All in order of creation.
	std::vector<Ref<Monkey>> monkeys;
	std::vector<Ref<Plimp>> plimps;
	std::vector<Ref<Trap>> traps;
	std::vector<Ref<Placeholder>> placeHolders;

	// In a full row, whose slot the dragged card takes.
	Ref<Monkey> replaced;

	// The last shots in a row: at one target, or one kind by one thrower at several.
	struct Volley {
		Ref<Target> from;
		Ref<Target> target;
		int64_t projectileId = 0;
		double lastShot = 0;
		int shots = 0;
	};
	Volley volley;

	// The last Plimps to strike one after the other.
	struct Charge {
		double lastAttack = -std::numeric_limits<double>::infinity();
		int attacks = 0;
	};
	Charge charge;

	// Blockers never leave, so their places are all that is kept.
	std::vector<int> blockedSlots;
	std::vector<int> blockedAnchors;
};
