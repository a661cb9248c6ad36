/*
 * These tests pin down which effects OfferedEffects draws from a campaign's list, for a step, an
 * account and a save. The fixture fills the campaign once. At asks for three effects and returns
 * their ids in the order offered, so the order is tested too.
 */
#include "menus/campaigns/lunet/effect_select.h"

#include "user/save/campaign_saves.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Seven effects with the ids 1 to 7, of which three are offered.
class EffectOffer : public testing::Test {
protected:
	EffectOffer()
	{
		for (int i = 0; i < std::ssize(effects); ++i) {
			effects[i].uniqueId = i + 1;
			// The campaign is given the addresses of the fixture's own array, not effects of its
			// own.
			campaign.potentialMatchEffects.push_back(&effects[i]);
		}
	}

	std::vector<int> At(CampaignStepId step, std::string_view accountId) const
	{
		std::vector<int> ids;
		for (const ChildObjectData* effect : OfferedEffects(campaign, save, step, accountId, 3))
			ids.push_back(effect->uniqueId);
		return ids;
	}

	std::array<ChildObjectData, 7> effects;
	CampaignLunetData campaign;
	LunetAdventureSaveData save;
};

// The account "zik0zj" has the largest seed there is, so that the sum wraps around.
TEST_F(EffectOffer, FollowsFromTheAccountTheStepAndTheRunsBefore)
{
	EXPECT_THAT(At(CampaignStepId::Act2, ""), ElementsAre(6, 4, 3));
	EXPECT_THAT(At(CampaignStepId::Act2, "zik0zj"), ElementsAre(6, 1, 2));
	EXPECT_THAT(At(CampaignStepId::Act4, "zik0zj"), ElementsAre(5, 3, 4));

	save.AddAdventureActiveEffects(1);
	save.AddAdventureActiveEffects(2);
	save.ClearAdventureEffects(true);
	// Effect 2 was held a moment ago and may be offered again. Step and account are as above,
	// where 6, 1, 2 came, so the cleared run has changed the draw.
	EXPECT_THAT(At(CampaignStepId::Act2, "zik0zj"), ElementsAre(2, 7, 6));
}

TEST_F(EffectOffer, LeavesOutWhatTheRunHoldsAndMayRunShort)
{
	for (const int held : {6, 4})
		save.AddAdventureActiveEffects(held);
	// Without 6 and 4 the earlier 6, 4, 3 moves up: 3 comes first, and 7 and 5 follow.
	EXPECT_THAT(At(CampaignStepId::Act2, ""), ElementsAre(3, 7, 5));
	for (const int held : {3, 5, 1})
		save.AddAdventureActiveEffects(held);
	// Five of the seven are held, so two come back although three were asked for.
	EXPECT_THAT(At(CampaignStepId::Act2, ""), ElementsAre(7, 2));
}

} // namespace
