/*
 * Keeps a Plimp's view in step with its variables and moves it along its path. UpdateVariable
 * plays the sounds of a change and keeps marks up to date before CardUnit takes over, and
 * ShowVariables derives the animator parameters. SetPath starts a walk that OnUpdate advances
 * frame by frame, pausing while attacking is set. Killed and Expired both end in Leave, which sets
 * killed only after the last effect has been awaited.
 */
#include "ingame_ui/units/plimp.h"

#include "ingame_ui/screen/history_text.h"

#include <numeric>

using Plimp = InGameUI::Plimp;
REGISTER_KINDS(Plimp);

namespace {

// How many quarters of its health are gone entirely.
int DamageState(int health, int maxHealth)
{
	// With 76 of 100 health, 3.04 rounds up to 4 and the state is 0; with 75 it is 1, and with 0
	// it is 4. Health above the maximum is clamped to state 0.
	return maxHealth > 0 ? 4 - static_cast<int>(std::ceil(std::clamp(4.0 * health / maxHealth, -4.0, 4.0))) : 0;
}

} // namespace

void Plimp::Init(
	PlayerUI& owner, ObjectId objectId, const PlimpCardData& data, std::vector<CosmeticId> ownersCosmetics, bool flip)
{
	artData = &ArtOf<PlimpArtData>(data);
	card = cardData = &data;
	cosmetics = std::move(ownersCosmetics);
	InitUnit(owner, objectId, data, artData->figure, artData->Effects(), flip);
	ClearIncomingDamage();
}

Task<> Plimp::UpdateData(const PlimpCardData* data)
{
	if (!data)
		return {};

	artData = &ArtOf<PlimpArtData>(*data);
	cardData = data;
	return Become(*data, artData->figure);
}

Task<> Plimp::UpdateVariable(VariableId variable, int value, int change)
{
	AddHistoryOfChange(HistoryText::Card(*card), variable, change);
	if (variable == VariableId::CurrentHealth && change > 0)
		PlaySound(&AudioCardData::healCardData);
	if (variable == VariableId::IsOnFire && value != 0)
		PlaySound(&AudioCardData::burningCardData);
	if (variable == VariableId::IsStunned && value != 0)
		PlaySound(&AudioCardData::stunnedCardData);
	if (variable == VariableId::HealthModifier) {
		// A gain is stored as a mark of its own, and a loss of 2 removes one mark of exactly 2. If
		// none matches, the list stays as it is.
		if (change > 0)
			marks.push_back(change);
		else if (const auto lost = std::ranges::find(marks, -change); lost != marks.end())
			marks.erase(lost);
	}
	return CardUnit::UpdateVariable(variable, value, change);
}

// Those that it arrived with are known only as a sum.
std::vector<int> Plimp::Marks() const
{
	std::vector<int> all = marks;
	// With a HealthModifier of 5 and one known mark of 2, the remaining 3 is added as a single
	// mark.
	const int others = GetInt(VariableId::HealthModifier) - std::accumulate(all.begin(), all.end(), 0);
	if (others > 0)
		all.push_back(others);
	return all;
}

Task<> Plimp::Killed()
{
	PlaySound(&AudioCardData::destroyCardData);
	return Leave("Popped", artData->poppedEffect);
}

Task<> Plimp::Expired()
{
	return Leave("Expired", artData->expiredEffect);
}

Task<> Plimp::Leave(std::string_view trigger, const EffectData* effect)
{
	RetireEffects();
	ClearIncomingDamage();
	Trigger(trigger);
	SetBool("Gone", true);
	co_await PlayEffect(effect, Variables());
	killed = true;
}

bool Plimp::CanAttack() const
{
	return !GetBool(VariableId::IsStunned) && !GetBool(VariableId::IsFrozen) && GetInt(VariableId::CurrentDelay) == 0;
}

int Plimp::GetDamage() const
{
	if (GetBool(VariableId::NoDamageOnLeak))
		return 0;
	// Health of 3 with a MaxAttackCount of 2 gives 6; health below 0 gives 0 and not a negative
	// amount.
	return std::max(0, GetInt(VariableId::CurrentHealth) * GetInt(VariableId::MaxAttackCount));
}

void Plimp::SetIncomingDamage(const IncomingShot& shot)
{
	plimpUI->SetIncomingDamage(DamagePreview::Of(variables, Marks(), shot), variables);
	SetBool("Targetted", true);
}

void Plimp::ClearIncomingDamage()
{
	plimpUI->ClearIncomingDamage();
	SetBool("Targetted", false);
}

void Plimp::SetPath(SplineClone spline)
{
	// From wherever an earlier path has brought it.
	if (pathSpline)
		spline.points.front().position = Object().WorldPosition();
	pathSpline = std::move(spline);
	pathTime = 0;
}

Task<> Plimp::UpdateEffects(const ViewVariables& values)
{
	co_await CardUnit::UpdateEffects(values);
	// The Plimp may have gone during the wait. One without the variable keeps its look, as a
	// missing value is not a ban on attacking.
	if (!Exists() || !HasVariable(VariableId::CanAttack))
		co_return;

	SetBool("CanAttack", GetBool(VariableId::CanAttack));
	co_await Wear("CantAttack", !GetBool(VariableId::CanAttack));
}

void Plimp::ShowVariables()
{
	CardUnit::ShowVariables();
	SetInt("PlimpDelay", GetInt(VariableId::CurrentDelay));
	SetInt("DamageState", DamageState(GetInt(VariableId::CurrentHealth), GetInt(VariableId::MaxHealth)));
	// The method CanAttack does not read the variable of the same name, so both are tested.
	SetBool("AboutToStrike", CanAttack() && !GetBool(VariableId::Immobile) && GetVariable(VariableId::CanAttack) != 0);
}

void Plimp::OnUpdate()
{
	if (!pathSpline || attacking)
		return;

	// At the default speed of 4, a frame of 0.05 seconds adds 0.2, so a path takes a quarter of a
	// second whatever its length. The cap makes the last step land on the path's end.
	pathTime = std::min(1.0f, pathTime + Clock::DeltaTime() * travelSpeed);
	const Vector2 point = SplineEx::GetPoint(*pathSpline, pathTime);
	Object().SetWorldPosition({point.x, 0, point.y});
	if (pathTime >= 1)
		pathSpline.reset();
}
