/*
 * Checks the cached download of small JSON documents against the fixture's fake server. Tests put
 * text on it through Served, read with ValueOf or refresh with UpdateCache, and then judge the
 * value together with services->calls, which shows whether a request was made at all. The last
 * test stands apart and checks that the storage factory hands out one shared manager for a path.
 */
#include "common/time/timer.h"
#include "settings/remote/static_documents.h"
#include "settings/remote/storage_factory.h"
#include "settings/served_documents.h"
#include "vessa/errors/errors.h"
#include "vessa/utils/texture_material.h"

using namespace StorageDataFetcher;

namespace {

struct Note {
	int value = 0;

	FIELDS(value)
};

class StaticDocuments : public ServedDocumentsTest {
protected:
	std::string& Served(const std::string& name) { return documents["/storage/static/appdocs/21/notes/" + name]; }

	static StorageFile File(const auto& name) { return StorageFile::Of<Note>("notes", name); }

	// Gives -1 when there is no document, so served values must differ from it. A read that fails
	// outright passes its exception on to the test.
	static int ValueOf(const std::string& name)
	{
		const auto note = Outcome(Get<Note>("notes", name));
		return note ? note->value : -1;
	}
};

TEST_F(StaticDocuments, ReadersShareOneObjectUntilAnUpdateFindsItOld)
{
	Served("a") = " \n{\"value\": 1} ";
	const auto first = Get<Note>("notes", "a");
	EXPECT_EQ(Outcome(Get<Note>("notes", "a")), Outcome(first));

	Served("a") = Vessa::TextureMaterial::change(R"({"value": 2})");
	Outcome(UpdateCache(File("a"), OnFailure::Throw));
	QMTimer::Tick(30);
	// Neither the early update nor a plain read after the timer has moved by 30 makes a request;
	// the update below does.
	EXPECT_EQ(ValueOf("a"), 1);
	EXPECT_EQ(services->calls.size(), 1);

	UpdateCache(File("a"), OnFailure::Throw);
	EXPECT_EQ(ValueOf("a"), 2);
}

TEST_F(StaticDocuments, TheDevicesCopyServesWhenTheServerDoesNot)
{
	Served("a") = R"({"value": 1})";
	ValueOf("a");
	documents.clear();
	for (const bool offline : {false, true}) {
		services->offline = offline;
		// Drops the object in memory, or the read would not get as far as the device's copy. The
		// first round has a server without the document, the second has no connection.
		ClearCache("notes", "a");
		EXPECT_EQ(ValueOf("a"), 1);
	}

	const LogCapture log;
	EXPECT_THROW(ValueOf("never seen"), Vessa::NetworkException);
	EXPECT_EQ(log.Count("[StorageDataFetcher] @ UpdateCache for https://priority.zuv.invalid/"), 1);
}

TEST_F(StaticDocuments, WhatIsNoDocument)
{
	const LogCapture log;
	Served("list") = "[1]";
	Served("damaged") = Vessa::TextureMaterial::change(R"({"value": 2})") + 'x';
	Served("wrong") = R"({"value": []})";
	EXPECT_EQ(ValueOf("list"), -1);
	EXPECT_EQ(ValueOf("damaged"), -1);
	EXPECT_THROW(ValueOf("wrong"), JsonError);
	Outcome(UpdateCache(File("wrong"), OnFailure::GoOn));
	EXPECT_EQ(log.Count("@ UpdateCache"), 3);

	EXPECT_THROW(ValueOf(""), std::invalid_argument);
	EXPECT_THROW(ValueOf("../../secret"), std::invalid_argument);
}

TEST_F(StaticDocuments, ABatchGoesFourAtATime)
{
	std::vector<StorageFile> files;
	for (int number = 0; number < 10; ++number) {
		Served(std::to_string(number)) = ToJsonText(Note{number});
		files.push_back(File(number));
	}
	HoldEveryAnswer();
	const Task<> batch = UpdateCache(files, "batch", OnFailure::Throw);
	StepFrames(10);
	// With every answer held, the calls seen here are those open at once: 4 of the 10.
	EXPECT_EQ(services->calls.size(), 4);

	LetAnswersPass();
	Outcome(batch);
	EXPECT_EQ(ValueOf("9"), 9);
	EXPECT_EQ(services->calls.size(), 10);
}

TEST_F(StaticDocuments, OrInOneRequestForAllThatAreOld)
{
	InstallSettings(R"({"settings": {"useMultiDownloads": true}})");
	Served("fresh") = "{}";
	// Read beforehand, so it still counts as fresh and the joint request below names a and b
	// alone.
	ValueOf("fresh");
	const Json texts = {{"notes/unasked", "{}"}, {"notes/a", "{oops"}, {"notes/b", R"({"value": 2})"}};
	documents["/storage/static/multi?appid=21&files=notes/a,notes/b"] = Json{{"data", texts.dump()}}.dump();

	const LogCapture log;
	UpdateCache({File("a"), File("fresh"), File("b")}, "batch", OnFailure::GoOn);
	EXPECT_EQ(ValueOf("b"), 2);
	EXPECT_EQ(services->calls.size(), 2);
	// Of the three entries b is usable, while notes/unasked was not requested and notes/a is not
	// JSON.
	EXPECT_EQ(log.Count("@ UpdateCache for notes/"), 2);
}

TEST(StorageFactory, EachStorageHasOneManager)
{
	using namespace StorageManagerFactory;
	const auto banners = CreateStorageManager(StoragePath::ImageBanners);
	banners->Write(1, "banner");
	Finish(PurgeUserStorages());
	EXPECT_TRUE(banners->Exists("banner"));

	EXPECT_EQ(CreateStorageManager(StoragePath::ImageBanners, {}, Purge::Yes), banners);
	EXPECT_FALSE(banners->Exists("banner"));
}

} // namespace
