/*
 * Bundles a temporary folder, a player service on a scene object of its own and the player that
 * was last loaded, so that a test can sign in, change the level and read it back. Load must come
 * first, because SignIn, Reach and Level go through the player that it stores. Level reads the
 * player in memory, while StoredLevel loads the file again through the service.
 */
#pragma once

#include "engine/scene/scene_object.h"
#include "support/services/fake_services.h"
#include "support/services/test_save.h"
#include "vessa/client/player_service.h"

// A device with a folder and a player service of its own, as the game sets it up.
struct TestDevice {
	using Player = Vessa::Client::Player<TestSave>;
	using Service = Vessa::Client::PlayerService<Player, TestSave>;

	static Vessa::TokenPtr TokenOf(const std::string& email)
	{
		const auto token = std::make_shared<Vessa::EmailToken>();
		token->email = email;
		token->password = "secret-password";
		return token;
	}

	explicit TestDevice(int32_t checksPerBackup = 1)
		: service(SceneObject::Create("Game").AddComponent<Service>([&](Service& created) {
			  created.configuration = {.appID = 21,
				  .skuID = 2103,
				  .skuSignature = FakeServices::kSkuSignature,
				  .playerSaveFileName = "Profile.save",
				  .playSessionChecksPerBackup = checksPerBackup,
				  .autoBackupPeriodSeconds = 180,
				  .playerDataRootPath = folder.path,
				  .storageStrategy = Vessa::Client::FileSystemStorage::Strategy::ReplaceOnDispose};
		  }))
	{}

	~TestDevice() { service.Object().Destroy(); }

	Player& Load() { return *(player = Outcome(service.Load())); }

	Task<> SignIn(const std::string& email = "a@b.c") const
	{
		return player->AccountController().LoginToAuthProvider(
			TokenOf(email), Vessa::Client::VessaAccountController::SignUp::TryFirst);
	}

	void Reach(int level) const
	{
		player->Data() = {level};
		player->Save();
	}

	// 0 without a save.
	int Level() const { return player->Data().value_or(TestSave()).level; }
	int StoredLevel() const { return service.LoadPlayerDataFile()->content.value_or(TestSave()).level; }

	// Declared before the service, so its path exists when the constructor fills in the
	// configuration. It is removed only after the destructor's body has destroyed the service's
	// object.
	const TemporaryFolder folder;
	Service& service;
	std::shared_ptr<Player> player;
};
