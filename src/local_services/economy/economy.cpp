#include "local_services/economy/economy.h"

#include "engine/core/json.h"
#include "local_services/documents/documents.h"
#include "local_services/economy/content.h"

#include <fmt/core.h>

namespace Local {

Economy::Economy(LocalServices& services)
	: content(services.options.economy ? *services.options.economy : EconomyContent::Shipped()), settings(content.settings),
	  calendar(content)
{
	// The game would retry for ever a document that it cannot read.
	Sku::Parse(SettingsDocument(services.Now()));

	Documents& documents = services.Get<Documents>();
	documents.ServeSettings([this](DateTime now) { return SettingsDocument(now); });
	documents.ServeBankCatalogue(content.catalogueText);
}

const std::string& Economy::SettingsDocument(DateTime now) const
{
	if (settingsDocument.empty() || settingsDay != DayOf(now)) {
		// The events come first: the game takes a document that begins with "settings" for one in a wrapper.
		const std::string_view otherMembers = std::string_view(content.settingsText).substr(1);
		settingsDocument = fmt::format(R"({{"events":{},{})", calendar.EventsAt(now).dump(), otherMembers);
		settingsDay = DayOf(now);
	}
	return settingsDocument;
}

} // namespace Local
