/*
 * Gives tests a fake content service that answers from a map of path to text, which they may
 * change between requests. A path that is not in the map is left to the fake's own answer. To look
 * at requests in flight, a test calls HoldEveryAnswer before they start and LetAnswersPass
 * afterwards.
 */
#pragma once

#include "common/records/text_source.h"
#include "settings/document/sku_settings.h"
#include "support/services/fake_services.h"
#include "vessa/deployment.h"
#include "vessa/utils/hash.h"

#include <gmock/gmock.h>

// A content server with whatever documents a test puts on it.
class ServedDocumentsTest : public testing::Test {
protected:
	ServedDocumentsTest()
	{
		Vessa::Deployment::Current().skuSignature = FakeServices::kSkuSignature;
		services->intercept = [this](const FakeServices::Call& call) -> std::optional<WebResponse> {
			const auto found = documents.find(call.path);
			if (found == documents.end())
				return std::nullopt;
			// The ETag is derived from the text, so replacing a document changes its tag as well.
			return WebResponse{.status = 200, .headers = {{"ETag", Vessa::Hash::HexMD5(found->second)}}, .body = found->second};
		};
	}

	static void InstallSettings(std::string_view json) { SkuSettings::SetInstance(SkuSettings::ParseAndValidate(json)); }

	void HoldEveryAnswer()
	{
		services->hold = [](const FakeServices::Call&) { return true; };
	}

	void LetAnswersPass()
	{
		// Without this, requests made after the release would be held again.
		services->hold = {};
		services->Release();
	}

	// Notes what the loading screen is told.
	LoadErrorCallback ShowError()
	{
		return [this](const std::string& text) { shown.push_back(text); };
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();

	// By path.
	std::map<std::string, std::string> documents;
	std::vector<std::string> shown;
};
