/*
 * Keeps a monkey's view in step with its card, its variables and the legal actions of its half.
 * Init and UpdateData set the art and the card, and variable changes pass through UpdateVariable
 * to CardUnit. ShowReadiness gathers what decides whether the monkey can shoot; it runs with each
 * ShowVariables and whenever ToggleReadyVFX changes the flag.
 */
#include "ingame_ui/units/monkey.h"

#include "engine/input/collider.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/board/travel.h"
#include "ingame_ui/halves/player_ui.h"
#include "simbridge/client/client_bridge.h"

using Monkey = InGameUI::Monkey;
REGISTER_KINDS(Monkey);

void Monkey::Init(ClientBridge& bridge, PlayerUI& owner, ObjectId objectId, const MonkeyCardData& data,
	std::vector<CosmeticId> ownersCosmetics, bool flip)
{
	artData = &ArtOf<MonkeyArtData>(data);
	card = cardData = &data;
	cosmetics = std::move(ownersCosmetics);
	InitUnit(owner, objectId, data, artData->figure, artData->Effects(), flip);
	ownMonkey = bridge.IsClientPlayer(playerId);
	if (auto* button = Object().FindBelow<ColliderButton>())
		Listen(button->OnMouseDown, [this] { onGrabbedMonkey(*this); });
	// Added only if the card has no such variable, so that a value it brought along is kept.
	if (!HasVariable(VariableId::IsAttacking))
		variables.Add(VariableId::IsAttacking, 0);
	UpdateDisplay();
}

Task<> Monkey::UpdateData(const MonkeyCardData* data)
{
	if (!data)
		return {};

	artData = &ArtOf<MonkeyArtData>(*data);
	cardData = data;
	return Become(*data, artData->figure);
}

Task<> Monkey::UpdateVariable(VariableId variable, int value, int change)
{
	if (variable == VariableId::IsStunned && value != 0)
		PlaySound(&AudioCardData::stunnedCardData);
	return CardUnit::UpdateVariable(variable, value, change);
}

Task<> Monkey::UseAbility(int, int64_t animationKey, int64_t effectKey, Target*)
{
	Trigger("UsedAbility");
	co_await PlayAnimation(animationKey);
	co_await PlayEffect(effectKey);
}

Task<> Monkey::Killed()
{
	PlaySound(&AudioCardData::destroyCardData);
	Vanish();
	return {};
}

void Monkey::MakeWay()
{
	RetireEffects();
	killed = true;
	for (BoxCollider* collider : Object().FindAllBelow<BoxCollider>())
		collider->Destroy();
	// The effect is started but not waited for, so the caller can go on placing the next monkey.
	PlayEffect(GetEffect("Farewell"), Variables());
}

void Monkey::ToggleReadyVFX(bool on)
{
	readyVFX = on;
	ShowReadiness();
}

void Monkey::ShowVariables()
{
	CardUnit::ShowVariables();
	ShowReadiness();
}

void Monkey::ShowReadiness()
{
	// Without a half there are no legal actions to read, so the parameters keep their values.
	if (!player)
		return;

	const AvailableActions& actions = player->availableActions;
	const bool hasTargets = std::ranges::count(actions.canAttackWithMonkeys, id, &AttackWithMonkey::id) > 0;
	SetBool("FXActive", readyVFX);
	SetBool("NoAmmo", !HasAmmo());
	SetBool("IsActivePlayer", actions.isActivePlayer);
	SetBool("OwnMonkey", ownMonkey);
	SetBool("HasAttackTargets", hasTargets);

	// A controller cannot combine parameters.
	SetBool("CanShoot", readyVFX && ownMonkey && actions.isActivePlayer && hasTargets);
	// A monkey whose MaxAmmo is 0 sets NoAmmo but not Spent, since it had nothing to use up.
	SetBool("Spent", !HasAmmo() && GetBool(VariableId::MaxAmmo));
}

void Monkey::OnUpdate()
{
	// A negative boardIndex means no place on the board, and then the monkey is not moved from
	// here.
	if (boardIndex >= 0)
		HurryTowards(Object(), boardPosition);
}
