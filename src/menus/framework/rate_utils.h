#pragma once

namespace RateUtils {

// Asks for a rating where there is a store to give it in: after a win, and not again before the settings' interval is over.
void ShowRateGamePopupAsync();

} // namespace RateUtils
