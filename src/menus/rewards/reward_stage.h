#pragma once

#include "common/localisation/localised_text.h"
#include "common/records/audio_data.h"
#include "data/card_enums.h"
#include "data/ids.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"

namespace User {
class RewardGroup;
}

// In the order in which they are revealed.
NAMED_ENUM(UnlockKind, uint8_t, Hero, Adventure, CardBack, HeroCard, Card, MaxCard);

// A reward that is worth a stage of its own.
struct Unlock {
	UnlockKind kind = UnlockKind::Card;

	// Of the line below it. Without one, the stage keeps its own.
	std::string captionKey;

	// It is either a picture, or something in the shape of a card that has to be built.
	SpriteReference picture;
	std::function<Task<>(SceneObject& container)> build;

	Rarity rarity = Rarity::None;
	HeroId hero = HeroId::None;
};

// Of the second group only the cards count. A card has one stage however many copies came, and an id without a record has none.
std::vector<Unlock> UnlocksOf(const User::RewardGroup& rewards, const User::RewardGroup& overpurchaseRewards);

// Presents one unlock, once. Its animator hears the triggers "Show" and "Hide", and tells the listener when it is complete.
class RewardStage : public Component {
public:
	// Ends when it is in view. Fails when what it is to show cannot be built.
	Task<> Show(Unlock unlock);

	// Destroys the object once it has faded.
	Task<> Hide();

	Event<> onCompleted;

	Ref<Animator> animator;
	Ref<SceneObject> container;
	Ref<Image> picture;
	Ref<QM_TextUI> caption;

	// Of the heroes that have something to say.
	OrderedMap<HeroId, const AudioData*> voiceLines;

	FIELDS(animator, container, picture, caption, voiceLines)

private:
	bool hidden = false;
};
