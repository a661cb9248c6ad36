#include "local_services/documents/documents.h"

#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "local_services/envelopes.h"
#include "settings/application.h"
#include "settings/remote/profanity_filter.h"
#include "settings/remote/update_settings.h"
#include "vessa/utils/hash.h"
#include "vessa/utils/texture_material.h"

#include <fmt/core.h>

namespace Local {
namespace {

constexpr int kAppId = QMApplication::APP_ID;
constexpr const char* kBranch = "live";
constexpr const char* kWordList = "settings/word_list.json";

WebResponse DocumentOf(std::string bytes, std::string_view path = {})
{
	const char* type = path.ends_with(".png") ? "image/png" : path.ends_with(".jpg") ? "image/jpeg" : "application/octet-stream";
	const std::string tag = '"' + Vessa::Hash::HexMD5(bytes) + '"';
	return {.status = 200, .headers = {{"Content-Type", type}, {"ETag", tag}}, .body = std::move(bytes)};
}

void AddFixed(Routes& routes, const std::string& path, std::string bytes)
{
	routes.AddDocument(path, [response = DocumentOf(std::move(bytes), path)](DateTime) { return response; });
}

// A game that could not read these would ask for them for ever, or let every name pass.
void CheckFiles(const Options& options)
{
	const std::string updates = fmt::format("services/documents/appdocs/{}/appdocs/UpdateSettings", kAppId);
	FromJsonText<UpdateSettings>(ReadWholeFile(ContentPath(updates)), JsonReader(updates));
	try {
		if (options.servesStrangers)
			ProfanityFilter::Packaged();
	} catch (const std::exception& failure) {
		throw JsonError(fmt::format("{}: {}", kWordList, failure.what()));
	}
}

// Content may have comments, but no game can read them in what it downloads.
std::string WithoutComments(std::string document)
{
	if (Json::accept(document) || !Json::accept(document, true))
		return document;
	return Json::parse(document, nullptr, true, true).dump();
}

// Signs, scrambles and hashes the text only when it has changed.
Routes::Document Following(Documents::Source source)
{
	return [source, lastText = std::string(), response = WebResponse()](DateTime now) mutable {
		if (std::string text = source(now); text != lastText || !response.HasReply()) {
			response = DocumentOf(Vessa::TextureMaterial::change(Envelopes::Signed(text)));
			lastText = std::move(text);
		}
		return response;
	};
}

} // namespace

Documents::Documents(LocalServices& services) : services(services)
{
	CheckFiles(services.options);

	// Each file is served under its path in this folder. No request ever names a file.
	const std::string folder = "services/documents/";
	for (const std::string& path : Files::ListFiles(ContentPath(folder), true))
		AddFixed(*services.routes, path, WithoutComments(ReadWholeFile(ContentPath(folder + path))));

	AddFixed(*services.routes, "appdocs/4/appdocs/qm-profanity-list-regex.json", ReadWholeFile(ContentPath(kWordList)));

	const Json branches = {{"Default", {{"branch", kBranch}}}};
	AddFixed(*services.routes, fmt::format("appdocs/{}/appdocs/skuBranch", kAppId), Envelopes::Signed(branches.dump()));
}

void Documents::ServeSettings(Source settings)
{
	// The game takes such a beginning for a wrapper, cuts it off, and would then retry for ever.
	if (settings(services.Now()).starts_with(R"({"settings":{)"))
		throw std::logic_error("The settings document must not begin with its member \"settings\"");

	// Asked once now, so that the game's first request finds it encoded.
	const Routes::Document document = Following(std::move(settings));
	document(services.Now());

	const std::string name = Vessa::Hash::HexMD5(fmt::format("{}_{}{}", kAppId, QMApplication::SKU_ID, kBranch));
	services.routes->AddDocument(fmt::format("qmapi/skusettings/{}.json", name), document);
}

void Documents::ServeBankCatalogue(std::string catalogue)
{
	AddFixed(
		*services.routes, fmt::format("storage/static/appdocs/{}/appdocs/bank_purchasable_items", kAppId), std::move(catalogue));
}

} // namespace Local
