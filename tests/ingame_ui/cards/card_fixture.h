/*
 * Sets up shipped card data, loaded texts and an empty arena, and gives tests short ways to build
 * a card and to find it on the screen. Cards are built under the object named "table", so clearing
 * or destroying that takes them along.
 */
#pragma once

#include "common/assets/test_assets.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "data/game_data.h"
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/cards/card_builder.h"
#include "support/display/fixture.h"
#include "support/near.h"

// The shipped cards in an empty arena, with no match behind them.
class CardViewTest : public DisplayTest {
protected:
	CardViewTest()
	{
		GameData::Shipped().Install();
		LocalizationManager::Instance().Initialise();
		Finish(LocalizationManager::Instance().LoadAsync());
		LoadObjects(R"({"template": "match/board/arena"}, {"name": "table"})");
	}

	static const CardData& Data(std::string_view name)
	{
		// An unknown name throws here, so a mistyped card fails by name instead of through a null
		// pointer.
		const CardData* data = AllData::Get().allCardsData.allCards.Find(name);
		return data ? *data : throw MissingRecord(std::string(name));
	}

	static Cards::Card& Build(std::string_view name, VariableMap variables = {}, int id = 1)
	{
		// The result is taken at once, so this suits loads that finish immediately. A test that
		// delays them calls the builder itself and keeps the task.
		return *CardBuilder::Build(
			{.data = &Data(name), .id = ObjectId(id), .variables = std::move(variables), .inMatch = true}, Find("table"))
					.Result();
	}

	// In pixels.
	static Vector2 OnScreen(const SceneObject& object) { return Camera::Main()->WorldToScreenPoint(object.WorldPosition()).XY(); }
	static Text& NumberOf(const Cards::Card& card, std::string_view badge) { return *card.GetRoot(badge).FindBelow<Text>(); }

	// From now on every load takes frames.
	void DelayLoads() const { assets.Install(AssetStore::Delayed); }

	// As a member it is constructed before the constructor's body runs, so it exists before
	// anything is loaded there.
	TestAssets assets;
};
