/*
 * Checks how a database file from an older game gets the tables and columns of today. Declare is
 * given the wanted tables and adds to an existing table the columns it lacks, or throws where that
 * is impossible. Two further tests compare whole schemas by asking SQLite about them, so a new
 * table or column makes them fail until its author has thought of old files and removed accounts.
 */
#include "support/local_services/local_services_test.h"

#include <gmock/gmock.h>

using namespace Local;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Database, GivesAnOldTableItsNewColumns)
{
	const TemporaryFolder folder;
	// Every call opens the same file again, so each set of tables meets what the earlier ones have
	// left.
	const auto open = [&](Sql tables) {
		auto database = std::make_unique<Database>(folder.path + "/pets.sqlite");
		database->Declare(tables);
		return database;
	};
	open("CREATE TABLE accounts (id TEXT PRIMARY KEY); INSERT INTO accounts VALUES ('ada');"
		 "CREATE TABLE pets (name TEXT, UNIQUE (name)); INSERT INTO pets VALUES ('Rex')");

	// The default contains a comma and brackets inside quotes, which must not be taken for the end
	// of a column. The index needs the new owner column, so it can only be made after that has
	// been added.
	constexpr Sql kPets = R"(
		CREATE TABLE IF NOT EXISTS pets (
			name TEXT,
			sound TEXT NOT NULL DEFAULT 'woof, (woof)',
			owner TEXT REFERENCES accounts ON DELETE CASCADE,
			UNIQUE (name));
		CREATE INDEX IF NOT EXISTS pets_by_owner ON pets (owner))";
	const auto database = open(kPets);
	database->Run("INSERT INTO pets VALUES ('Tom', 'miaow', 'ada')");
	// Tom goes with his owner, which shows that the added column kept its cascade. Rex has no
	// owner, stays, and has the default sound.
	database->Run("DELETE FROM accounts");
	EXPECT_EQ(database->One<std::string>("SELECT group_concat(name || ': ' || sound) FROM pets"), "Rex: woof, (woof)");
	// With nothing left to add, opening again must not write to the file.
	EXPECT_EQ(open(kPets)->CommitCount(), 0);

	// SQLite cannot add a NOT NULL column without a default, since the old rows would have no
	// value for it.
	EXPECT_THAT([&] { open("CREATE TABLE IF NOT EXISTS pets (name, sound, owner, weight INTEGER NOT NULL)"); },
		ThrowsMessage<DatabaseError>(HasSubstr("Cannot add a NOT NULL column")));

	// What is written by position would go astray.
	EXPECT_THAT([&] { open("CREATE TABLE IF NOT EXISTS pets (name, age, sound, owner)"); },
		ThrowsMessage<DatabaseError>(HasSubstr("duplicate column name: owner")));
}

TEST_F(LocalServicesTest, StartOnTheTablesOfTheFirstGames)
{
	const TemporaryFolder folder;
	Options options = Services().options;
	options.folder = folder.path;
	Database first(folder.path + '/' + LocalServices::kDatabaseName);
	// CREATE TABLE AS takes over only names and one row of zeros, without keys or constraints.
	// That is enough here, as only missing columns are looked for.
	first.Declare(R"(
		CREATE TABLE accounts AS SELECT 0 id, 0 short_code, 0 email, 0 password_hash, 0 display_name, 0 safe_name, 0 age,
			0 age_stated_at, 0 country, 0 continent, 0 avatar, 0 wants_news, 0 wants_marketing, 0 remove_at;
		CREATE TABLE claims AS SELECT 0 account, 0 kind, 0 period;
		CREATE TABLE cloud_files AS SELECT 0 account, 0 name, 0 tag, 0 metadata, 0 data;
		CREATE TABLE daily_stores AS SELECT 0 account, 0 day, 0 rerolls, 0 tokens;
		CREATE TABLE days_served AS SELECT 0 day;
		CREATE TABLE linking_codes AS SELECT 0 account, 0 fingerprint, 0 made_at;
		CREATE TABLE play_sessions AS SELECT 0 account, 0 session, 0 ends_at;
		CREATE TABLE quests AS SELECT 0 account, 0 state;
		CREATE TABLE recent_replies AS SELECT 0 number, 0 account, 0 request, 0 sent_at, 0 reply;
		CREATE TABLE score_sums AS SELECT 0 board, 0 score;
		CREATE TABLE scores AS SELECT 0 board, 0 account, 0 score, 0 reached, 0 metadata;
		CREATE TABLE sessions AS SELECT 0 number, 0 key, 0 account;
		CREATE TABLE support_cases AS SELECT 0 number, 0 account, 0 opened_at, 0 type, 0 version, 0 device, 0 body;
		CREATE TABLE wallets AS SELECT 0 account, 0 wallet, 0 item, 0 amount)");
	// SQLite makes sqlite_sequence itself for AUTOINCREMENT, so it is not counted.
	constexpr Sql kTables = "SELECT count(*) FROM sqlite_schema WHERE type = 'table' AND name != 'sqlite_sequence'";
	EXPECT_EQ(first.One<int>(kTables), Services().database.One<int>(kTables))
		<< "Make the new table above too, so that the columns that it gets later are tried.";
	// The services are about to open the same file, so this connection has to be gone.
	first.Close();

	const auto columnsOf = [](Database& database) {
		// Sorted by table and then by position, so the comparison also notices columns in another
		// order.
		return database.All<std::string>(R"(SELECT t.name || '.' || c.name FROM sqlite_schema t, pragma_table_info(t.name) c
			WHERE t.type = 'table' AND t.name != 'sqlite_sequence' ORDER BY t.name, cid)");
	};
	const auto services = LocalServices::Start(options);
	const std::vector<std::string> columns = columnsOf(services->database);
	EXPECT_EQ(columns, columnsOf(Services().database));
	// Ties the version to the number of columns over all tables. A new column changes the 61 and
	// brings up the message.
	EXPECT_EQ(std::pair(*services->database.One<int>("PRAGMA user_version"), columns.size()), std::pair(1, size_t{61}))
		<< "Older games cannot write to a table with a new column. Let them refuse the file: raise kVersion in disk_writer.h, "
		   "and put both numbers here.";
	services->Stop();
}

TEST_F(LocalServicesTest, EveryTableForgetsARemovedAccount)
{
	// Lists the tables with an account column but no cascading reference to accounts. Rows in such
	// a table would outlive their account.
	EXPECT_THAT(Services().database.All<std::string>(R"(
		SELECT t.name FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table' AND c.name = 'account'
			AND NOT EXISTS (SELECT 1 FROM pragma_foreign_key_list(t.name) k
				WHERE k."from" = 'account' AND k."table" = 'accounts' AND k.on_delete = 'CASCADE'))"),
		testing::IsEmpty())
		<< "Declare the account with REFERENCES accounts ON DELETE CASCADE.";
}
