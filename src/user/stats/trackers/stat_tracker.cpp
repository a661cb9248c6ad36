/*
 * Answers two questions for the trackers: whether the own hero has a child with a given record id,
 * and which boss parameter fits the opponent.
 */
#include "user/stats/trackers/stat_tracker.h"

#include "data/match_records.h"

#include <algorithm>

bool StatTracker::HeroCarries(int childId) const
{
	return std::ranges::any_of(player.hero->children, [=](const ChildObject* child) { return child->data->uniqueId == childId; });
}

int StatTracker::BossId() const
{
	return OpponentHero() >= HeroId::DreadPlimpArmouredCore && OpponentHero() <= HeroId::DreadPlimpBoardDestruction ? 1 : 0;
}
