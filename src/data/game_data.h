#pragma once

#include "data/all_data.h"

// A loaded set of the game's records with its catalogues.
//
//     GameData::Shipped().Install();
//     const GameData data(R"({"Puffling": {"kind": "PlimpCard", "variables": {"MaxHealth": 2}}})");
//
// Loading throws one JsonError that lists every mistake.
class GameData {
public:
	// Everything in the content, loaded at the first call.
	static const GameData& Shipped();

	// Only the infos and effects that the code looks up by name, and the deck rules.
	static const GameData& Essentials();

	static std::unique_ptr<const GameData> LoadFolder(const std::string& folder);

	// The records of the text on top of those below, which they replace where the names are the same.
	// It installs itself.
	explicit GameData(std::string_view text, const GameData& below = Essentials());

	// Makes this what AllData::Instance gives, until it ends or another is installed.
	void Install() const { store.Install(); }

	const AllData& All() const { return *store.Last<AllData>(); }

	DataStore store;

private:
	GameData();
	void AddCatalogues();
};
