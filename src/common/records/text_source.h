#pragma once

#include "common/records/text_table.h"

// Where records get their display texts from, without knowing of languages or screens.
class ILocProvider {
public:
	virtual ~ILocProvider();

	virtual bool ContainsKey(std::string_view key) const = 0;

	// The key itself when there is no such text.
	virtual std::string GetText(std::string_view key) const = 0;

	// The text with the number in place of "{0}"; a text that is no valid format stays as it is.
	virtual std::string FormatWithNumber(std::string_view key, int number) const;

	// Makes this the active source, until it ends or another is installed.
	void Install() const;

	// A source without texts while none is installed.
	static const ILocProvider& Active();
};

// The texts of one table, for programs and tests that have no localisation manager.
class TableTextSource : public ILocProvider {
public:
	explicit TableTextSource(TextTable table = {}) : table(std::move(table)) {}

	// The English texts of the content, read once.
	static const TableTextSource& English();

	bool ContainsKey(std::string_view key) const override;
	std::string GetText(std::string_view key) const override;

	const TextTable table;
};
