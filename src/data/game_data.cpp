/*
 * Loads records into a store and then builds the catalogues from them, an order that each way of
 * making a GameData keeps.
 */
#include "data/game_data.h"

#include "engine/core/paths.h"

const GameData& GameData::Shipped()
{
	// Loaded once, on the first call, and kept until the program ends.
	static const auto shipped = LoadFolder(ContentPath("records"));
	return *shipped;
}

const GameData& GameData::Essentials()
{
	static const auto essentials = LoadFolder(ContentPath("records/essentials"));
	return *essentials;
}

std::unique_ptr<const GameData> GameData::LoadFolder(const std::string& folder)
{
	// std::make_unique cannot reach the private constructor.
	std::unique_ptr<GameData> data(new GameData());
	data->store.LoadFolder(folder);
	data->AddCatalogues();
	return data;
}

GameData::GameData() : store(&AllVariableData::Store()) {}

GameData::GameData(std::string_view text, const GameData& below) : store(&below.store)
{
	store.LoadText(text);
	AddCatalogues();
	Install();
}

// Records are read-only once loaded, so the filled root is a copy that takes the written one's place.
void GameData::AddCatalogues()
{
	const AllData* written = store.Last<AllData>();
	auto root = written ? std::make_unique<AllData>(*written) : std::make_unique<AllData>();
	root->Init(store);
	// Added last, so that Last<AllData>() in All() finds the filled root rather than the written
	// one.
	store.Add(std::move(root));
}
