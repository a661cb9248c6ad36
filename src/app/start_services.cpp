/*
 * Brings up game records, sound and texts in the order in which they need each other.
 * StartServices does this for a program without a running frame loop, by running frames itself
 * until the texts are loaded.
 */
#include "app/start_services.h"

#include "audio/audio.h"
#include "common/assets/atlas_late_binding.h"
#include "common/localisation/localization_manager.h"
#include "data/game_data.h"
#include "engine/app/application.h"

Task<> LoadRecordsSoundAndTexts()
{
	AtlasLateBinding::Instance();
	GameData::Shipped().Install();
	Audio::Init(GameData::Shipped().All().allAudio);
	// Needs Init before it: without the sound player it does nothing.
	Audio::PreloadSounds();

	LocalizationManager& texts = LocalizationManager::Instance();
	texts.Initialise();
	return texts.LoadAsync();
}

void StartServices(Application& application)
{
	ResourceLoader::InitializeAsync();
	const Task<> loading = LoadRecordsSoundAndTexts();
	while (!loading.IsDone())
		application.RunFrame();
	loading.Result();
}
