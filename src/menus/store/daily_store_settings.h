#pragma once

struct Sku;

// Throws std::runtime_error, which names the first part of the document's daily store that is missing or broken.
void ValidateDailyStoreSettings(const Sku& sku);
