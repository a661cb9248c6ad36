#pragma once

#include "engine/core/clock.h"

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Local {

struct DatabaseError : std::runtime_error {
	explicit DatabaseError(const std::string& message, bool isDamage = false) : std::runtime_error(message), isDamage(isDamage) {}

	// The file is not what SQLite has written.
	bool isDamage;
};

// To be called before IsSound. What the disk cannot read is an error here; in the mapped file of the check it would be a signal,
// and end the process.
void ReadThrough(const std::string& file);

// The text of a statement. Only a constant can be one, so nothing that a caller sent ever becomes SQL.
struct Sql {
	consteval Sql(const char* text) : text(text) {}

	const char* text;
};

// What is bound to a "?". Bools and enumerations are stored as integers, and times as ticks.
struct SqlValue {
	template <class T>
		requires std::is_integral_v<T> || std::is_enum_v<T>
	SqlValue(T number) : value(static_cast<int64_t>(number))
	{}
	SqlValue(DateTime time) : value(time.ticks) {}
	SqlValue(std::string_view text) : value(text) {}
	SqlValue(const std::string& text) : value(std::string_view(text)) {}
	SqlValue(const char* text) : value(std::string_view(text)) {}
	SqlValue(std::nullopt_t) {}
	template <class T>
	SqlValue(const std::optional<T>& maybe) : SqlValue(maybe ? SqlValue(*maybe) : SqlValue(std::nullopt))
	{}

	std::variant<std::monostate, int64_t, std::string_view> value;
};

using SqlValues = std::initializer_list<SqlValue>;

// Hands out the columns of one row from left to right. Null reads as the type's default.
class SqlRow {
public:
	explicit SqlRow(sqlite3_stmt* statement) : statement(statement) {}

	template <class T>
	T Next()
	{
		if constexpr (std::is_same_v<T, std::string>)
			return NextText();
		else if constexpr (std::is_same_v<T, DateTime>)
			return {NextInteger()};
		else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
			return static_cast<T>(NextInteger());
		else
			return SkipNull() ? T() : T(Next<typename T::value_type>());
	}

private:
	int64_t NextInteger();
	std::string NextText();
	bool SkipNull();

	sqlite3_stmt* statement;
	int column = 0;
};

// One SQLite file, for one thread. Every failure is a DatabaseError.
//
//     database.Run("UPDATE pets SET name = ? WHERE account = ?", {name, account});
//     const auto age = database.One<int>("SELECT age FROM pets WHERE name = ?", {name}).value_or(0);
//     for (const auto& [name, age] : database.All<std::string, int>("SELECT name, age FROM pets"))
class Database {
public:
	// One column is read as itself, several as a tuple.
	template <class... T>
	using Columns = std::conditional_t<sizeof...(T) == 1, std::tuple_element_t<0, std::tuple<T...>>, std::tuple<T...>>;

	// A commit never waits for the disk either way; see DiskWriter. When Careless, a power cut may also damage the file.
	enum class Syncing { Careful, Careless };

	explicit Database(std::string path, Syncing syncing = Syncing::Careful);
	Database(const Database&) = delete;
	~Database() { Close(); }

	// Any number of "CREATE ... IF NOT EXISTS". A table that is there gets its new columns, which come last. A column that names
	// an account says "REFERENCES accounts ON DELETE CASCADE", so that its rows go when the account does.
	void Declare(Sql tables);

	void SetVersion(int version) { Execute("PRAGMA user_version = " + std::to_string(version)); }

	// Says how many rows it changed.
	int Run(Sql sql, SqlValues values = {});

	template <class... T>
	std::vector<Columns<T...>> All(Sql sql, SqlValues values = {})
	{
		std::vector<Columns<T...>> rows;
		ForEachRow(sql, values, [&](SqlRow row) { rows.push_back(Columns<T...>{row.Next<T>()...}); });
		return rows;
	}

	// For a query of at most one row.
	template <class... T>
	std::optional<Columns<T...>> One(Sql sql, SqlValues values = {})
	{
		std::optional<Columns<T...>> found;
		ForEachRow(sql, values, [&](SqlRow row) { found.emplace(Columns<T...>{row.Next<T>()...}); });
		return found;
	}

	bool Any(Sql sql, SqlValues values = {}) { return One<int64_t>(sql, values).has_value(); }

	// Reads the whole file, some 200 MB in a second. The quick check of SQLite would miss most of what is left when the disk has
	// lost a write.
	bool IsSound();

	// Replaces that file in one step, unless the copy is damaged. Others may go on writing to this database.
	void CopyTo(const std::string& file, Syncing syncing);

	// Whatever is asked afterwards fails.
	void Close();

	// How many rows have been changed, also by a transaction that is still open.
	int64_t ChangeCount() const;

	// How many transactions have changed something, and how many pages they have left in the write-ahead log.
	int64_t CommitCount() const { return commitCount; }
	int PagesInLog() const { return pagesInLog; }

	const std::string path;

private:
	friend class Transaction;

	void Execute(const std::string& statements);
	void ForEachRow(Sql sql, SqlValues values, const std::function<void(SqlRow)>& read);
	sqlite3_stmt* Prepared(Sql sql);
	void Check(int result) const;

	sqlite3* connection = nullptr;
	std::unordered_map<const char*, sqlite3_stmt*> statements;
	int64_t commitCount = 0;
	int pagesInLog = 0;
};

// Undoes what was changed during its life, unless it was committed. One may lie inside another. Never wait while one is open:
// other requests would become part of it.
class Transaction {
public:
	explicit Transaction(Database& database);
	Transaction(const Transaction&) = delete;
	~Transaction();

	void Commit();

private:
	Database& database;
	const bool isOutermost;
	bool isOpen = true;
};

} // namespace Local
