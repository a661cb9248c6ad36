#pragma once

#include "engine/text/text.h"
#include "simbridge/model/game_info.h"

struct CardData;
struct StormChildObjectData;

// The next storm, as seen from one round.
struct StormForecast {
	// None when no storm is to come. Entry 0 of the table is not used, and its last one serves all later rounds.
	static std::optional<StormForecast> Of(const std::vector<StormInfo>& stormIds, int currentRound);

	std::string GetLocsKey() const;
	VariableMap GetVariables() const;

	// What it sends; null for a storm that sends nothing. Late storms send Plimps that have outgrown their card.
	const CardData* GetCard() const;
	VariableMap GetCardVariables() const;
	std::vector<CosmeticId> GetCosmetics() const;

	int roundsLeft = 0;
	StormInfo info;
	const StormChildObjectData* data = nullptr;
};

// Counts the rounds to the next storm, and answers its hover panel.
class StormIndicator : public Component {
public:
	void SetTable(bool disabled, std::vector<StormInfo> table);

	// Whether a hero allows storms may change during a match.
	void ShowRound(int round, bool allowedByHeroes);

	const std::optional<StormForecast>& Forecast() const { return forecast; }

	VariableMap GetStormVariables() const { return forecast ? forecast->GetVariables() : VariableMap(); }
	std::string GetStormLocsKey() const { return forecast ? forecast->GetLocsKey() : ""; }
	void HoveredOverStorm(bool hoveredOver) const;

	// Its animator hears the bool "ThisRound".
	Ref<SceneObject> stormContainer;
	Ref<Text> stormCountdown;

	FIELDS(stormContainer, stormCountdown)

private:
	std::vector<StormInfo> stormIds;
	std::optional<StormForecast> forecast;
};
