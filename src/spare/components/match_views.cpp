/*
 * Turns a list of target kinds into the matching views from both halves of the board. ViewsOfType
 * gathers one kind, and GetTargetsOfType joins the results.
 */
#include "spare/components/match_views.h"

#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"

REGISTER_KINDS(InGameAdventureUI);

namespace {

std::vector<Target*> ViewsOfType(const PlayerUI& own, const PlayerUI& opponent, TargetType type)
{
	// Copies to base pointers, so that monkeys, Plimps and heroes share one return type.
	const auto all = [](const auto& views) { return std::vector<Target*>(views.begin(), views.end()); };
	switch (type) {
	case TargetType::OpponentMonkey:
		return all(opponent.playFieldUI->Monkeys());
	case TargetType::PlayerMonkey:
		return all(own.playFieldUI->Monkeys());
	case TargetType::OpponentPlimp:
		return all(opponent.playFieldUI->Plimps());
	case TargetType::PlayerPlimp:
		return all(own.playFieldUI->Plimps());
	case TargetType::OpponentHero:
		return {opponent.GetHeroUI()};
	case TargetType::PlayerHero:
		return {own.GetHeroUI()};
	default:
		return {};
	}
}

} // namespace

std::vector<Target*> GetTargetsOfType(const PlayerUI& own, const PlayerUI& opponent, const std::vector<TargetType>& targetTypes)
{
	std::vector<Target*> found;
	for (const TargetType type : targetTypes) {
		for (Target* view : ViewsOfType(own, opponent, type)) {
			// A kind listed twice adds nothing the second time, and each view keeps the place
			// where it was first found.
			if (std::ranges::count(found, view) == 0)
				found.push_back(view);
		}
	}
	return found;
}
