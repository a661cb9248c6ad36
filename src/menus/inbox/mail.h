#pragma once

#include "user/progress/gift_manager.h"

// One entry of the inbox: a letter from the settings document, or a gift from the account service.
struct Mail {
	// A letter that was read, or a gift that is used up.
	bool IsClaimed(const ZuvPlayer& player) const;

	// The event of a letter, or the message of a gift.
	std::string id;

	// No letter is older than the player's account.
	DateTime start;

	// Only for a gift.
	std::optional<User::CodeModel> code;

	// Only for a letter: the stem of its texts' keys, and perhaps the source of a picture.
	std::string locs;
	std::string banner;
};

// The newest first, without the letters that were deleted.
std::vector<Mail> ListMail(const ZuvPlayer& player);
