#pragma once

#include "common/records/cosmetic_id.h"
#include "engine/scene/scene_object.h"

#include <span>

class Image;
class Text;

// The plate with a player's name. It is hidden until it has one.
class NameUI : public Component {
public:
	virtual void Init();
	virtual void SetStartingValues(const std::string& playerName, std::span<const CosmeticId> activeCosmetics);
	virtual void SetSeasonData(int /*seasonNumber*/, int /*tier*/, int /*innerTier*/) {}

	Ref<Text> heroName;
	Ref<SceneObject> heroNameContainer;

	FieldView Fields() const override;
};

class BossNameUI : public NameUI {};

// A plate with the player's avatar and, in a ranked season, their tier.
class PlayerNameUI : public NameUI {
public:
	void Init() override;
	void SetStartingValues(const std::string& playerName, std::span<const CosmeticId> activeCosmetics) override;

	// The badge stays hidden for a season or a tier without a picture: the opponent's tier may be any number.
	void SetSeasonData(int seasonNumber, int tier, int innerTier) override;

	Ref<Image> avatarImage;
	Ref<SceneObject> rankedTierObject;
	Ref<Image> rankedTierImage;
	Ref<Text> rankedTierText;

	FieldView Fields() const override;
};
