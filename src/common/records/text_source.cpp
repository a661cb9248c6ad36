/*
 * Keeps a non-owning pointer to the installed source of display texts, and answers look-ups from a
 * table.
 */
#include "common/records/text_source.h"

#include "common/text/format.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"

namespace {

const ILocProvider* active = nullptr;
const GlobalState reset([] { active = nullptr; });

} // namespace

ILocProvider::~ILocProvider()
{
	// A source that was replaced must not clear its successor when it ends.
	if (active == this)
		active = nullptr;
}

std::string ILocProvider::FormatWithNumber(std::string_view key, int number) const
{
	const std::string text = GetText(key);
	try {
		return StringFormat(text, number);
	} catch (const FormatException&) {
		return text;
	}
}

void ILocProvider::Install() const
{
	active = this;
}

const ILocProvider& ILocProvider::Active()
{
	// Static, because callers get a reference to it.
	static const TableTextSource none;
	return active ? *active : none;
}

const TableTextSource& TableTextSource::English()
{
	// If the folder is missing, ReadFolder throws and the next call tries again.
	static const TableTextSource english(LocalizationUtils::ReadFolder(ContentPath("texts/en")));
	return english;
}

bool TableTextSource::ContainsKey(std::string_view key) const
{
	return table.contains(key);
}

std::string TableTextSource::GetText(std::string_view key) const
{
	const auto found = table.find(key);
	return found == table.end() ? std::string(key) : found->second;
}
