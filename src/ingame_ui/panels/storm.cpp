/*
 * Works out from a table of rounds when the next storm comes and what it brings, and shows the
 * countdown. SetTable stores the table, and ShowRound builds a new forecast from it, so a changed
 * table has no effect until the next ShowRound. A forecast exists only if its record and art were
 * found, which is why its methods use both unchecked. The hover panel is fed from that same
 * forecast.
 */
#include "ingame_ui/panels/storm.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/animation/animator.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/input/client_ui.h"

namespace {

// The indicator stands on the left, so the card takes the right.
constexpr Vector3 kHoverOrigin = {-1, 0, 0};

} // namespace

std::optional<StormForecast> StormForecast::Of(const std::vector<StormInfo>& stormIds, int currentRound)
{
	if (stormIds.empty())
		return {};

	const int last = static_cast<int>(stormIds.size()) - 1;
	// Rounds are held between 1 and the last entry. With five entries and a storm only in entry 3,
	// round 1 finds it with 2 rounds left. Round 9 reads entry 4, and the search below does not
	// move on.
	const auto entryOf = [&](int round) { return stormIds[std::min(std::max(round, 1), last)]; };
	int next = std::max(currentRound, 0);
	while (next < last && entryOf(next).stormDataId < 0)
		++next;

	const StormInfo info = entryOf(next);
	// The cast also gives null for a record that is not a storm, and there is then no forecast.
	const auto* data = dynamic_cast<const StormChildObjectData*>(AllData::Get().allChildrenData.GetChildWithId(info.stormDataId));
	if (!data || !data->stormArtData)
		return {};
	return StormForecast{.roundsLeft = next - currentRound, .info = info, .data = data};
}

std::string StormForecast::GetLocsKey() const
{
	return data->stormArtData->stormDescription + (roundsLeft == 0 ? ".ThisTurn" : roundsLeft == 1 ? ".NextTurn" : ".InXTurns");
}

VariableMap StormForecast::GetVariables() const
{
	VariableMap variables = data->AllVariables();
	// A custom count of 0 leaves the record's own amount in place.
	if (info.customCount != 0)
		variables[VariableId::SpawnAmount] = info.customCount;
	return variables;
}

const CardData* StormForecast::GetCard() const
{
	const bool isCustom = info.customCardId != CardId::EmptyCard && info.customCardId != CardId::UNDEFINED;
	return isCustom ? AllData::Get().allCardsData.allCards.Find(info.customCardId) : data->stormArtData->stormCardData;
}

VariableMap StormForecast::GetCardVariables() const
{
	// The card must not be null here, so callers check GetCard first.
	VariableMap variables = GetCard()->AllVariables();
	for (const auto& [variable, value] : data->AllVariables()) {
		// The storm's values replace only those that the card already has; its other variables are
		// not added.
		if (int* own = variables.Find(variable))
			*own = value;
	}
	// Of several, the card says how many, as one does that can be played so often.
	variables[VariableId::CardPlayCharges] = GetVariables()[VariableId::SpawnAmount];
	return variables;
}

std::vector<CosmeticId> StormForecast::GetCosmetics() const
{
	std::vector<CosmeticId> ids;
	for (const CosmeticObject* cosmetic : data->stormArtData->stormCosmetics)
		ids.push_back(cosmetic->cosmeticId);
	return ids;
}

void StormIndicator::SetTable(bool disabled, std::vector<StormInfo> table)
{
	// An empty table gives no forecast for any round, so a disabled storm needs no flag of its
	// own.
	stormIds = disabled ? std::vector<StormInfo>() : std::move(table);
}

void StormIndicator::ShowRound(int round, bool allowedByHeroes)
{
	forecast = allowedByHeroes ? StormForecast::Of(stormIds, round) : std::nullopt;
	stormContainer->SetActive(forecast.has_value());
	if (!forecast)
		return;
	stormCountdown->SetText(forecast->roundsLeft > 0 ? std::to_string(forecast->roundsLeft) : "");
	if (auto* animator = stormContainer->GetComponent<Animator>())
		animator->SetBool("ThisRound", forecast->roundsLeft == 0);
}

void StormIndicator::HoveredOverStorm(bool hoveredOver) const
{
	ClientUI* half = InGameUI::GetClientUI();
	const CardData* card = forecast ? forecast->GetCard() : nullptr;
	if (!half)
		return;
	// Leaving is passed on even without a card, so a panel opened earlier can close after the
	// forecast has gone.
	if (!hoveredOver)
		half->OnHoveredOffCard(HoverCards::kStormId);
	else if (card) {
		const VariableMap variables = forecast->GetCardVariables();
		half->OnHoveredOverCard(HoverCards::kStormId, card, variables, kHoverOrigin, card->GetActiveInfos(variables, false),
			forecast->GetCosmetics());
	}
}

REGISTER_KINDS(StormIndicator);
