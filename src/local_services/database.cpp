#include "local_services/database.h"

#include "engine/system/descriptor.h"
#include "engine/system/files.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Local {
namespace {

// Only another process on the same folder can keep the file busy.
constexpr int kBusyMilliseconds = 250;

// The file will hold hashes of passwords and sessions, and SQLite gives its logs the same rights.
void CreateForOwnerOnly(const std::string& path)
{
	constexpr mode_t kOwnerOnly = S_IRUSR | S_IWUSR;
	Descriptor(open(path.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, kOwnerOnly)).Close();

	// An older file may have lost its rights, for example in a copy of the folder.
	chmod(path.c_str(), kOwnerOnly);
}

void DeleteFiles(const std::string& path)
{
	for (const char* part : {"", "-wal", "-shm"})
		Files::Delete(path + part);
}

bool IsDamage(int result)
{
	return (result & 0xff) == SQLITE_CORRUPT || (result & 0xff) == SQLITE_NOTADB;
}

int Bind(sqlite3_stmt* statement, int index, const SqlValue& bound)
{
	if (const auto* number = std::get_if<int64_t>(&bound.value))
		return sqlite3_bind_int64(statement, index, *number);
	if (const auto* text = std::get_if<std::string_view>(&bound.value))
		return sqlite3_bind_text64(statement, index, text->empty() ? "" : text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
	return sqlite3_bind_null(statement, index);
}

// "CREATE TABLE pets (name TEXT, age INTEGER CHECK (age >= 0))" has two.
std::vector<std::string> PartsOf(std::string_view declaration)
{
	std::vector<std::string> parts(1);
	int depth = 0;
	bool isQuoted = false;
	for (const char letter : declaration.substr(declaration.find('(') + 1)) {
		isQuoted ^= letter == '\'';
		depth += isQuoted ? 0 : (letter == '(') - (letter == ')');
		if (letter == ',' && depth == 0 && !isQuoted)
			parts.emplace_back();
		else if (depth >= 0)
			parts.back() += letter;
	}
	return parts;
}

} // namespace

void ReadThrough(const std::string& file)
{
	const Descriptor opened(open(file.c_str(), O_RDONLY | O_CLOEXEC));
	std::vector<char> block(1 << 20);
	ssize_t count = opened.IsOpen() ? 1 : -1;
	while (count > 0)
		count = TEMP_FAILURE_RETRY(read(opened.Number(), block.data(), block.size()));
	if (count < 0)
		ThrowSystemError("Cannot read " + file);
}

int64_t SqlRow::NextInteger()
{
	return sqlite3_column_int64(statement, column++);
}

std::string SqlRow::NextText()
{
	const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
	const size_t length = sqlite3_column_bytes(statement, column++);
	return text ? std::string(text, length) : "";
}

bool SqlRow::SkipNull()
{
	const bool isNull = sqlite3_column_type(statement, column) == SQLITE_NULL;
	column += isNull;
	return isNull;
}

Database::Database(std::string file, Syncing syncing) : path(std::move(file))
{
	CreateForOwnerOnly(path);
	try {
		Check(sqlite3_open_v2(path.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr));
		Check(sqlite3_busy_timeout(connection, kBusyMilliseconds));
		Execute(syncing == Syncing::Careful ? "PRAGMA synchronous = NORMAL" : "PRAGMA synchronous = OFF");
		Execute("PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON; PRAGMA temp_store = MEMORY");
	} catch (const DatabaseError&) {
		Close();
		throw;
	}

	// This also stops SQLite from emptying the log by itself, in the middle of some request.
	const auto noteCommit = [](void* self, sqlite3*, const char*, int pages) {
		++static_cast<Database*>(self)->commitCount;
		static_cast<Database*>(self)->pagesInLog = pages;
		return SQLITE_OK;
	};
	sqlite3_wal_hook(connection, noteCommit, this);
}

void Database::Declare(Sql tables)
{
	// Without a path, SQLite makes an empty database of its own. It shows what the tables should be like.
	Database example("");
	example.Execute(tables.text);
	for (const auto& [table, declaration, count] : example.All<std::string, std::string, int>(
			 "SELECT name, sql, (SELECT count(*) FROM pragma_table_xinfo(t.name)) FROM sqlite_schema t WHERE type = 'table'")) {
		const int present = *One<int>("SELECT count(*) FROM pragma_table_xinfo(?)", {table});
		for (int column = present; present > 0 && column < count; ++column)
			Execute("ALTER TABLE " + table + " ADD " + PartsOf(declaration).at(column));
	}
	Execute(tables.text);
}

void Database::Execute(const std::string& statements)
{
	Check(sqlite3_exec(connection, statements.c_str(), nullptr, nullptr, nullptr));
}

int Database::Run(Sql sql, SqlValues values)
{
	ForEachRow(sql, values, [](SqlRow) {});
	return sqlite3_changes(connection);
}

bool Database::IsSound()
{
	// Every entry of an index is looked up, and without this each costs a call of the system.
	Execute("PRAGMA mmap_size = 0x7fff0000");
	return One<std::string>("PRAGMA integrity_check(1)") == "ok";
}

void Database::CopyTo(const std::string& file, Syncing syncing)
{
	const std::string unfinished = file + ".new";
	try {
		// A process that was killed may have left a part of one.
		DeleteFiles(unfinished);
		Database copy(unfinished, syncing);

		// With a log, everything would be written twice.
		copy.Execute("PRAGMA journal_mode = OFF");
		sqlite3_backup* backup = sqlite3_backup_init(copy.connection, "main", connection, "main");
		sqlite3_backup_step(backup, -1);
		copy.Check(sqlite3_backup_finish(backup));
		ReadThrough(unfinished);
		if (!copy.IsSound())
			throw DatabaseError(path + " is damaged", true);
		copy.Close();
		Files::Replace(unfinished, file);
	} catch (...) {
		DeleteFiles(unfinished);
		throw;
	}
}

void Database::Close()
{
	for (const auto& [sql, statement] : std::exchange(statements, {}))
		sqlite3_finalize(statement);
	sqlite3_close(std::exchange(connection, nullptr));
}

int64_t Database::ChangeCount() const
{
	return sqlite3_total_changes64(connection);
}

void Database::ForEachRow(Sql sql, SqlValues values, const std::function<void(SqlRow)>& read)
{
	const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(Prepared(sql), sqlite3_reset);
	if (sqlite3_bind_parameter_count(statement.get()) != std::ssize(values))
		throw DatabaseError(std::string("The number of values does not fit: ") + sql.text);

	int index = 0;
	for (const SqlValue& value : values)
		Check(Bind(statement.get(), ++index, value));

	int result = 0;
	while ((result = sqlite3_step(statement.get())) == SQLITE_ROW)
		read(SqlRow(statement.get()));
	Check(result);
}

sqlite3_stmt* Database::Prepared(Sql sql)
{
	sqlite3_stmt*& statement = statements[sql.text];
	if (!statement)
		Check(sqlite3_prepare_v3(connection, sql.text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
	return statement;
}

void Database::Check(int result) const
{
	if (result != SQLITE_OK && result != SQLITE_DONE)
		throw DatabaseError(path + ": " + (connection ? sqlite3_errmsg(connection) : "the database is closed"), IsDamage(result));
}

Transaction::Transaction(Database& database)
	: database(database), isOutermost(!database.connection || sqlite3_get_autocommit(database.connection))
{
	database.Run(isOutermost ? Sql("BEGIN") : Sql("SAVEPOINT nested"));
}

Transaction::~Transaction()
{
	// This fails only when SQLite has already undone the whole transaction, as it may on a full disk.
	if (isOpen)
		sqlite3_exec(
			database.connection, isOutermost ? "ROLLBACK" : "ROLLBACK TO nested; RELEASE nested", nullptr, nullptr, nullptr);
}

void Transaction::Commit()
{
	database.Run(isOutermost ? Sql("COMMIT") : Sql("RELEASE nested"));
	isOpen = false;
}

} // namespace Local
