#pragma once

#include "engine/core/fields.h"
#include "engine/system/guid.h"

namespace Vessa {

NAMED_ENUM(Environments, int32_t, STAGING, PRODUCTION);

// The base addresses of one set of servers.
struct UrlsDefinition {
	std::string api;
	std::string cdn;
	std::string webview;
	std::string priority;
	std::string gameServices;

	FIELDS(Required(api), Required(cdn), Required(webview), Required(priority), Required(gameServices))
};

// The hosts and keys of this build, from "settings/services.json", which says what each is for.
struct Deployment {
	struct Scrambler {
		int32_t baseOffset = 0;
		int32_t period = 1;

		FIELDS(Within(0, 255, baseOffset), Within(1, 255, period))
	};

	// Read on first use. The program may change it before it starts the clients, as for another server.
	static Deployment& Current();

	UrlsDefinition staging;
	UrlsDefinition production;
	std::string dataHealthCollector;
	std::string skuSignature;
	std::string providerHash;
	std::string gameServicesSalt;
	Scrambler scrambler;
	Guid adminGuid;
	std::string saveSecret;

	FIELDS(Required(staging), Required(production), dataHealthCollector, Required(skuSignature), providerHash,
		Required(gameServicesSalt), Required(scrambler), Required(adminGuid), Required(saveSecret))
};

const UrlsDefinition& GetUrlsForEnum(Environments environment);

// The address with its own path replaced by this one, which is escaped and cannot climb out with "..".
std::string WithPath(std::string_view address, std::string_view path);

std::string GetUriForVessa(Environments environment, std::string_view path = {});
std::string GetUriForCdn(Environments environment, std::string_view path = {});
std::string GetUriForWebview(Environments environment, std::string_view path = {});
std::string GetUriForPriorityCdn(Environments environment, std::string_view path = {});

} // namespace Vessa
