#pragma once

#include "data/all_data.h"
#include "settings/document/events.h"

// Null for a stage without settings, or whose boss has no record.
inline const BossArtData* BossArtOf(const BossBattleEvent::Stage& stage)
{
	const AllData& all = AllData::Get();
	for (const auto& boss : all.bossBattleData.possibleBosses) {
		const HeroData* hero = all.allHeroesData.GetHero(boss.bossId);
		if (hero && stage.settings && ToString(boss.bossId) == stage.settings->BossId)
			return dynamic_cast<const BossArtData*>(hero->heroArtData);
	}
	return nullptr;
}
