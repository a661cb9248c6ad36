/*
 * Fills an inbox line from its mail: one with a code is shown as a gift, one without as a letter
 * titled from its text key.
 */
#include "menus/inbox/inbox_row.h"

#include "common/localisation/localization_manager.h"

#include <ctime>

namespace {

DateTime InLocalTime(DateTime utc)
{
	const std::time_t seconds = utc.UnixTime() / 1s;
	std::tm local = {};
	localtime_r(&seconds, &local);
	// The offset is the one in force at that moment. At two hours, 22:30 UTC becomes 00:30 of the
	// next day.
	return utc + std::chrono::seconds(local.tm_gmtoff);
}

} // namespace

void InboxRow::Refresh(const ZuvPlayer& player)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const bool isGift = mail.code.has_value();
	const bool claimed = mail.IsClaimed(player);
	flavourTxt->SetText(texts.GetText(isGift ? mail.code->message : mail.locs + ".Title"));
	date->SetText(texts.FormatDate(InLocalTime(mail.start), "d"));
	icon->sprite = isGift ? giftIcon : letterIcon;
	notificationPip->SetActive(!claimed);
	readBtn->Object().SetActive(!isGift);
	claimBtn->Object().SetActive(isGift && !claimed);
	claimedNote->SetActive(isGift && claimed);
}

REGISTER_KINDS(InboxRow);
