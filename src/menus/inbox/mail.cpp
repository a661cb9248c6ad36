#include "menus/inbox/mail.h"

#include "common/records/text_source.h"
#include "settings/document/sku_settings.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr TimeSpan kLastCallTime = std::chrono::days(2);

// Its id changes near the end, so that it is unread once more.
std::optional<Mail> BossNotice(const ZuvPlayer& player)
{
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	if (!event || player.PlayerXPManager->GetPlayerLevel() < SkuSettings::Current().settings.bossBattleLevelRequirement)
		return std::nullopt;
	if (event->IsEndingWithin(kLastCallTime))
		return Mail{.id = event->id + "_ending", .start = event->endDate - kLastCallTime, .locs = "BossBattleIsEnding"};
	return Mail{.id = event->id + "_started", .start = event->startDate, .locs = "BossBattleHasStarted"};
}

// Everybody states an age when signing up. An older letter was waiting since then.
DateTime ArrivalOf(const ZuvPlayer& player)
{
	const auto account = player.GetVessaAccount();
	return account ? DateTime::FromUnixTime(std::chrono::milliseconds(account->Info().ageTimestamp)) : DateTime();
}

} // namespace

bool Mail::IsClaimed(const ZuvPlayer& player) const
{
	return player.Data().claimedInboxItems.contains(code ? code->code : id);
}

std::vector<Mail> ListMail(const ZuvPlayer& player)
{
	const DateTime arrival = ArrivalOf(player);
	std::vector<Mail> all;
	if (const auto notice = BossNotice(player))
		all.push_back(*notice);
	for (const auto& events : {SkuSettings::GetActiveEvents<PatchNotesEvent>(), SkuSettings::GetEndedEvents<PatchNotesEvent>()}) {
		for (const auto& notes : events)
			all.push_back({.id = notes->id,
				.start = std::max<DateTime>(notes->startDate, arrival),
				.locs = notes->LocsKey(),
				.banner = notes->BannerKey()});
	}

	// One that came with an update waits for it: an older game lacks its words.
	std::erase_if(all, [&](const Mail& letter) {
		return player.Data().deletedPatchNotes.contains(letter.id) || !ILocProvider::Active().ContainsKey(letter.locs + ".Title");
	});

	for (const auto& [messageId, code] : player.gifting->GetInboxCodes())
		all.push_back({.id = messageId, .start = code.createdTime, .code = code});
	std::ranges::stable_sort(all, std::greater(), &Mail::start);
	return all;
}
