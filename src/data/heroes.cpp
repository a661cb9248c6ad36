/*
 * Completes hero records after they are read, and answers questions about heroes by walking short
 * lists: the avatar table, and the separate id lists of heroes and bosses.
 */
#include "data/heroes.h"

#include "common/basics/debug.h"

#include <algorithm>

REGISTER_KINDS(HeroData);

namespace {

// The first match wins. The three Dread Plimp bosses share one avatar.
constexpr std::pair<HeroId, CosmeticId> kDefaultAvatars[] = {
	{HeroId::Harrow, CosmeticId::AvatarHarrowThink},
	{HeroId::Pyralis, CosmeticId::AvatarPyrelHeat},
	{HeroId::Solenne, CosmeticId::AvatarSolennePremium},
	{HeroId::Fernwald, CosmeticId::AvatarFernwaldPremium},
	{HeroId::Lunet, CosmeticId::AvatarLunetPremium},
	{HeroId::Kestrel, CosmeticId::AvatarKestrelPremium},
	{HeroId::LancerVane, CosmeticId::AvatarLancerPremium},
	{HeroId::MountainFernwald, CosmeticId::AvatarMtFernwaldPremium},
	{HeroId::Nocturna, CosmeticId::AvatarNocturnaPremium},
	{HeroId::DreadPlimpArmouredCore, CosmeticId::AvatarDreadPlimp},
	{HeroId::DreadPlimpDeckManipulation, CosmeticId::AvatarDreadPlimp},
	{HeroId::DreadPlimpBoardDestruction, CosmeticId::AvatarDreadPlimp},
};

} // namespace

CosmeticId HeroData::GetDefaultAvatar() const
{
	for (const auto& [hero, avatar] : kDefaultAvatars) {
		if (hero == heroId)
			return avatar;
	}
	// Reached by HeroId::None and any hero missing from the table; the caller still gets a usable
	// avatar.
	QMDebug::LogErrorFormat("No such hero set up to return a default avatar: ({0})", ToString(heroId));
	return CosmeticId::AvatarBaseScout;
}

void HeroData::AfterRead(JsonReader& reader)
{
	TriggerObjectData::AfterRead(reader);
	// Core and custom triggers are separate lists, so each has to be checked.
	ReportUndeclaredAmounts(coreTriggers, reader);
	ReportUndeclaredAmounts(customTriggers, reader);
	// An id given in the record is kept; only HeroId::None is replaced by the one parsed from the
	// name.
	TakeIdFromName(heroId, HeroId::None, *this, reader);
}

bool AllHeroesData::IsHero(HeroId id) const
{
	return std::ranges::count(heroesOnly, id) > 0;
}

bool AllHeroesData::IsBoss(HeroId id) const
{
	return std::ranges::count(bossesOnly, id) > 0;
}
