/*
 * Decides which cosmetics a picker lists and what the player may do with them, from the record's
 * flags, the wallet, and the running season and store offers. The lists are made by filtering all
 * cosmetics and then moving some to the front. Results are worked out anew at each call, so a
 * caller must ask again after the wallet or an event changes.
 */
#include "menus/profile/cosmetic_rules.h"

#include "data/all_data.h"
#include "settings/document/sku_settings.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

template <class Kind>
std::vector<const Kind*> AllOfKind()
{
	std::vector<const Kind*> found;
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		if (const auto* ofKind = dynamic_cast<const Kind*>(cosmetic))
			found.push_back(ofKind);
	}
	return found;
}

bool IsHeld(const ZuvPlayer& player, const CosmeticObject& cosmetic)
{
	return player.PlayerCosmeticManager->HasPurchasedCosmetic(cosmetic.cosmeticId);
}

bool CanBeHadNow(const CosmeticObject& cosmetic)
{
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	// An index of zero or less belongs to no season. An index of 3 matches while season 3 runs; in
	// season 4 the store offers decide.
	if (season && cosmetic.seasonIndex > 0 && cosmetic.seasonIndex == season->metadata.SeasonNumber())
		return true;
	return IsOnOffer(cosmetic);
}

} // namespace

bool IsOnOffer(const CosmeticObject& cosmetic)
{
	const auto sellsIt = [&](const auto& offer) { return offer->IsItemEnabled(cosmetic.limitedTimeKey); };
	return !cosmetic.limitedTimeKey.empty() &&
		std::ranges::any_of(SkuSettings::GetActiveEvents<LimitedTimeStoreItems>(), sellsIt);
}

bool IsAvailable(const ZuvPlayer& player, const CosmeticObject& cosmetic)
{
	// The purchased flag says that the cosmetic has to be bought, not that this player has done
	// so.
	return !cosmetic.purchased || IsHeld(player, cosmetic);
}

bool IsOffered(const ZuvPlayer& player, const CosmeticObject& cosmetic)
{
	return !cosmetic.hideFromPlayer || IsHeld(player, cosmetic) || CanBeHadNow(cosmetic);
}

std::vector<const AvatarCosmeticObject*> OfferedAvatars(const ZuvPlayer& player)
{
	auto avatars = AllOfKind<AvatarCosmeticObject>();
	std::erase_if(avatars, [&](auto* avatar) { return !IsOffered(player, *avatar); });
	// Stable, so both groups keep their order: locked A, free B, locked C, free D becomes B, D, A,
	// C.
	std::ranges::stable_partition(avatars, [&](auto* avatar) { return IsAvailable(player, *avatar); });
	return avatars;
}

std::vector<const EmoteCosmeticObject*> OfferedEmotes(const ZuvPlayer& player)
{
	auto emotes = AllOfKind<EmoteCosmeticObject>();
	// Stricter than for avatars: a hidden emote stays out even when it is held.
	std::erase_if(emotes, [](auto* emote) { return emote->hideFromPlayer; });
	std::ranges::stable_partition(emotes, [&](auto* emote) { return IsHeld(player, *emote); });
	return emotes;
}

EmoteAction ActionFor(const ZuvPlayer& player, const EmoteCosmeticObject& emote)
{
	const auto& loadout = player.Data().selectedEmotes;
	// The order of the checks matters. An emote that is no longer available gives Buy even if it
	// is still in the loadout, and one in a full loadout can still be taken out. With 7 chosen
	// another gives Assign, with 8 MakeRoom.
	if (!IsAvailable(player, emote))
		return EmoteAction::Buy;
	if (loadout.contains(emote.cosmeticId))
		return EmoteAction::Unassign;
	return loadout.size() < kMaxSelectedEmotes ? EmoteAction::Assign : EmoteAction::MakeRoom;
}

void DropLostEmotes(ZuvPlayer& player)
{
	// A wallet that could not be read says nothing about what is lost.
	if (!player.PlayerCosmeticManager->CachedCosmetics())
		return;
	// Walks the records and not the loadout, so removing an entry does not disturb the loop. Free
	// emotes stay, since IsAvailable holds for them.
	for (const EmoteCosmeticObject* emote : AllOfKind<EmoteCosmeticObject>()) {
		if (IsAvailable(player, *emote) || !player.Data().selectedEmotes.contains(emote->cosmeticId))
			continue;
		player.Data().RemoveSelectedEmote(emote->cosmeticId);
		player.Save();
	}
}
