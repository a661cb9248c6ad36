/*
 * Serves fixed lists of target types, each built on its first call and then shared by reference
 * for the rest of the program.
 */
#include "data/targets.h"

namespace TargetHelper {

const std::vector<TargetType>& GetAllTargetTypes()
{
	static const std::vector types = EnumValues<TargetType>();
	return types;
}

const std::vector<TargetType>& GetAllFriendlyTargetTypes()
{
	// The player's hand and deck card types are left out.
	static const std::vector types = {TargetType::PlayerPlimp, TargetType::PlayerMonkey, TargetType::PlayerHero};
	return types;
}

const std::vector<TargetType>& GetAllFriendlyMonkeyTypes()
{
	static const std::vector types = {TargetType::PlayerMonkey};
	return types;
}

const std::vector<TargetType>& GetAllFriendlyPlimpTypes()
{
	static const std::vector types = {TargetType::PlayerPlimp};
	return types;
}

} // namespace TargetHelper
