/*
 * Checks how failed requests become outcomes for their callers, how display names are fetched and
 * cached, and how a creator code is kept. All three suites are the same fixture under different
 * names. The name and code helpers are static, so the tests take care that changes of account,
 * restarts and settings do not leave wrong values in them.
 */
#include "settings/document/sku_settings.h"
#include "support/player/player_test.h"
#include "user/name_cache.h"
#include "user/nexus_code_manager.h"
#include "user/request_handler.h"

#include <gmock/gmock.h>

namespace {

using RequestHandler = PlayerTest;
using Names = PlayerTest;
using CreatorCode = PlayerTest;

constexpr const char* kSearch = "user/search";

TEST_F(RequestHandler, TurnsTheServicesFailuresIntoOutcomes)
{
	// Wraps the exception in a task that has already failed and returns what the callbacks heard:
	// "network", the code from the services, or an empty string if neither was called.
	const auto outcomeOf = [&](const auto& failure, const std::string& errorMessage = {}) {
		std::string heard;
		const TaskCompletionSource<int> request;
		request.SetFailure(std::make_exception_ptr(failure));
		const auto response = Await(VessaRequestHandler::Request(request.GetTask(),
			{.errorMessage = errorMessage,
				.catchNetwork = [&] { heard = "network"; },
				.catchInvalidRequest = [&](const std::string& code) { heard = code; }}));
		EXPECT_FALSE(response.success);
		return heard;
	};
	EXPECT_EQ(Await(VessaRequestHandler::Request(TaskFromResult(7))).result, 7);
	EXPECT_EQ(outcomeOf(Vessa::InvalidRequestException("", {.type = "ERR_NO"})), "ERR_NO");
	// Neither callback hears of an invalid session; the game is told instead.
	EXPECT_EQ(outcomeOf(Vessa::InvalidSessionException(""), "Unheard "), "");
	EXPECT_EQ(game->invalidSessions, 1);
	// An exception that does not come from a request is a bug and must pass through, not end as a
	// failed response.
	EXPECT_THROW(outcomeOf(std::logic_error("bug")), std::logic_error);

	const LogCapture log;
	// An unreadable reply goes to the network callback. The log entry starts with the caller's
	// message and includes the reply.
	EXPECT_EQ(outcomeOf(Vessa::InvalidResponseException("", "garbled"), "No ranks! "), "network");
	EXPECT_THAT(
		log.Messages(LogSeverity::Error), ElementsAre(AllOf(testing::StartsWith("No ranks! "), testing::HasSubstr("garbled"))));
}

TEST_F(Names, AreFetchedInBatchesAndOnlyOnce)
{
	const std::string known = SignUp("Robin").id;
	// With the 249 strangers this makes 254 ids, too many for a single request.
	std::vector<std::string> ids = {known, known, "", "no_vessa1", "cached"};
	for (int stranger = 0; stranger < 249; ++stranger)
		ids.push_back("stranger" + std::to_string(stranger));
	PlayerNameCache::UpdateCacheForId("cached", "Wren");

	wire->Hold(kSearch);
	const auto asking = PlayerNameCache::GetAppropriateDisplayNames(ids);
	StepFrames(5);
	// All three batches are out at the same time; none waits for the reply to another.
	EXPECT_EQ(wire->held, 3);
	wire->Release();
	auto names = Await(asking);
	// One name fewer than ids, because the known id is in the list twice. The empty id gets an
	// entry as well.
	EXPECT_EQ(names.size(), ids.size() - 1);
	EXPECT_EQ(names[known], "Robin");
	EXPECT_EQ(names["cached"], "Wren");
	EXPECT_EQ(names["stranger0"], "Player");

	for (const char* id : {known.c_str(), "", "no_vessa1"})
		Await(PlayerNameCache::GetAppropriateDisplayName(id));
	// Still the three batches from above: asking again for these ids needs no request.
	EXPECT_EQ(wire->CountOf(kSearch), 3);
}

TEST_F(Names, AreAskedForAgainAfterAFailure)
{
	wire->Fail(kSearch);
	// "Player" stands in for the missing name but must not be cached, or the second call would
	// give it again.
	EXPECT_EQ(Await(PlayerNameCache::GetAppropriateDisplayName(account.id)), "Player");
	wire->Mend();
	EXPECT_EQ(Await(PlayerNameCache::GetAppropriateDisplayName(account.id)), "Tester");
}

TEST_F(Names, AChildSeesSafeOnesWhateverWasAskedBeforeIt)
{
	const std::string other = SignUp("Rude").id;
	wire->Hold(kSearch);
	// This request is made for the first account and answered only once a child is signed in. Its
	// reply must not fill the cache that the child reads.
	const Task<> adultsRequest = PlayerNameCache::CacheAppropriateDisplayName(other);
	LogOut();
	Await(player->AccountController().LogInToNewChildAccount());
	ASSERT_TRUE(player->IsChildAccount());
	wire->Release();
	Await(adultsRequest);
	// A child gets neither the real name nor the general "Player", but some other name.
	EXPECT_THAT(Await(PlayerNameCache::GetAppropriateDisplayName(other)), testing::Not(testing::AnyOf("Rude", "Player", "")));
}

TEST_F(CreatorCode, IsKeptInTheSaveAndShownWhileTheFeatureIsOn)
{
	wire->Answer("payment/nexus/creator", TestWire::Signed(R"({"valid": true})"));
	EXPECT_TRUE(Await(NexusCodeManager::IsValidCreatorId(" robin ")));
	NexusCodeManager::SetValidCreatorId(" robin ");
	Restart();
	// While the feature is off the saved code is hidden, not deleted: it shows up again as soon as
	// the setting changes.
	EXPECT_FALSE(NexusCodeManager::HasValidCreatorId() || NexusCodeManager::CreatorId());

	ChangeSettings([](Sku& sku) { sku.settings.nexus.isEnabled = true; });
	EXPECT_TRUE(NexusCodeManager::HasValidCreatorId());
	// The spaces around the code given above are gone.
	EXPECT_EQ(NexusCodeManager::CreatorId(), "robin");
	NexusCodeManager::ClearSavedCode();
	// Restarting again shows that the clearing was saved too.
	Restart();
	EXPECT_FALSE(NexusCodeManager::HasValidCreatorId() || NexusCodeManager::CreatorId());
}

} // namespace
