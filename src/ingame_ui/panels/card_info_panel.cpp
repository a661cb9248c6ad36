#include "ingame_ui/cards/card_builder.h"
#include "menus/framework/menu_popups.h"

namespace {

// The popup that shows one card at full size, with the boxes that explain its keywords.
class CardInfoPanel : public CardPopup {
public:
	Task<> LoadCard(const CardData& cardData) override
	{
		const Ref<Cards::Card> card = co_await CardBuilder::Build({.data = &cardData, .takesPointer = false}, cardContainer);
		if (!card)
			co_return;

		card->SetGlow();
		card->ShowInfos(card->GetActiveInfos(true), false);
	}

	Ref<SceneObject> cardContainer;
	Ref<Button> closeButton;

	FIELDS(cardContainer, closeButton)

protected:
	void OnCreate() override
	{
		Listen(closeButton->onClick, [] { MenuPopups::TryClosePopup(); });
	}
};

REGISTER_KINDS(CardInfoPanel);

} // namespace
