/*
 * Checks how an event finds its bulk data in a served document, whose path ends in the event's
 * folder and id.
 */
#include "settings/served_documents.h"
#include "spare/tools/remote_data_event.h"
#include "vessa/errors/errors.h"

namespace {

struct Note {
	int value = 0;

	FIELDS(value)
};

struct NoteEvent : RemoteDataServerEvent<EmptyMetadata, Note> {
	std::string DataFolder() const override { return "notes"; }
};

using RemoteDataEvent = ServedDocumentsTest;

TEST_F(RemoteDataEvent, AnEventFetchesItsBulkOnceAndAgainAfterAFailure)
{
	const LogCapture log;
	const auto event = std::make_shared<NoteEvent>();
	// Without an id there is nothing to fetch, and the result is null rather than an error.
	EXPECT_EQ(Outcome(event->GetData()), nullptr);
	event->dataId = "a";
	EXPECT_THROW(Outcome(event->GetData()), Vessa::NotFoundException);

	documents["/storage/static/appdocs/21/notes/a"] = R"({"value": 1})";
	EXPECT_EQ(Outcome(event->GetData())->value, 1);
	// With the fetcher's cache emptied, the data can only come from the event itself. The two
	// calls counted below are the failed fetch and the good one.
	StorageDataFetcher::ClearCache("notes", "a");
	EXPECT_EQ(event->GetData().Result(), event->CachedEventData());
	EXPECT_EQ(services->calls.size(), 2);
}

} // namespace
