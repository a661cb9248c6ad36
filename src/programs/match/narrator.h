#pragma once

#include "simbridge/events/sim_event.h"
#include "simulation/match/zuv_collection.h"

#include <unordered_map>

struct HeroArtData;
struct HeroStartUseAbilityEvent;
struct TargetVariableChangedEvent;

// Tells the records that one seat was sent as lines for a person to read, with the names of the active ILocProvider.
// Players go by their heroes' names, and a second unit of one name is "Scribe 2".
class Narrator {
public:
	// Empty for a record that is only show. Give it every record in order: it learns the objects' names from them.
	std::string Describe(const ISimEvent& event);

private:
	struct Side {
		std::string name;
		const HeroArtData* art = nullptr;
	};

	void LearnNames(const ISimEvent& event);
	const std::string& Christen(ObjectId id, const std::string& title);

	std::string DescribeFlow(const ISimEvent& event) const;
	std::string DescribeAction(const ISimEvent& event) const;
	std::string DescribeAbility(const HeroStartUseAbilityEvent& ability) const;
	std::string DescribeOutcome(const ISimEvent& event) const;
	std::string DescribeChange(const TargetVariableChangedEvent& changed) const;
	std::string NameOf(ObjectId id) const;

	ZuvCollection<Side> sides;
	std::unordered_map<ObjectId, std::string> names;
	std::unordered_map<std::string, int> namesakes;
};
