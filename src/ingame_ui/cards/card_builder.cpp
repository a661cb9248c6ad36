/*
 * Makes a card's view from an order: starts the loads of its parts together, waits for them, then
 * creates the template under the parent and dresses it. Only then is the card initialised and
 * given the order's variables. That sequence matters, since initialising resets the variables and
 * writes the first texts.
 */
#include "ingame_ui/cards/card_builder.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/image.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/collider_button.h"

#include <fmt/format.h>

namespace CardBuilder {
namespace {

// All that a card is made of, loading side by side.
struct Parts {
	explicit Parts(const Order& order);

	LoadHandle<TemplatePtr> card;
	LoadHandle<TemplatePtr> rarityFrame;
	LoadHandle<TemplatePtr> overlay;
	LoadHandle<Sprite> classIcon;
	LoadHandle<MaterialPtr> picture;
	LoadHandle<TexturePtr> back;
};

Parts::Parts(const Order& order)
{
	const CardArtData& art = *order.data->cardArtData;
	card = ResourceLoader::LoadAsync(art.GetCosmeticTemplate(order.cosmetics));
	back = ResourceLoader::LoadAsync(CardArtData::GetCosmeticCardBackTexture(order.cosmetics));
	// A card of type None gets just a template and a back. The other handles stay as they were
	// made, and Dress passes over parts without a result.
	if (order.data->Type() == CardType::None)
		return;

	rarityFrame = ResourceLoader::LoadAsync(AllData::Get().rarityData.GetRarityTemplate(order.data->cardRarity));
	overlay = ResourceLoader::LoadAsync(art.GetCosmeticOverlay(order.cosmetics));
	classIcon = ResourceLoader::LoadAsync(AllData::Get().classIconData.GetClassIcon(*order.data));
	picture = ResourceLoader::LoadAsync(art.GetCosmeticMaterial(order.cosmetics));
}

void Dress(Cards::Card& card, const Parts& parts)
{
	for (const TemplatePtr& layer : {parts.rarityFrame.Result(), parts.overlay.Result()}) {
		if (layer && card.transformContainer)
			Instantiate(*layer, card.transformContainer);
	}
	if (card.cardClassIcon) {
		card.cardClassIcon->sprite = parts.classIcon.Result();
		// Without a sprite the image is disabled rather than left to draw empty.
		card.cardClassIcon->SetEnabled(static_cast<bool>(card.cardClassIcon->sprite));
	}
	if (card.illistration && parts.picture.Result())
		parts.picture.Result()->ApplyTo(*card.illistration);
	if (parts.back.Result())
		card.cardBack->sprite = Sprite(parts.back.Result());

	// A canvas has no camera from which the back could be turned away, so it would cover the face.
	if (card.illistration && card.Object().FindAbove<Canvas>())
		card.cardBack->Object().SetActive(false);
}

void PrintKeywords(Cards::Card& card, const VariableMap& variables)
{
	for (const VariableId keyword : CardTextConverter::DescriptionKeywords) {
		if (const int* value = variables.Find(keyword))
			card.AddVariable(keyword, *value);
	}
}

} // namespace

Task<Ref<Cards::Card>> Build(Order order, Ref<SceneObject> parent)
{
	// The constructor starts the loads before the first wait, so the waits below take about as
	// long as the slowest part, not the sum of them.
	const Parts parts(order);
	const TemplatePtr cardTemplate = co_await parts.card;
	co_await parts.rarityFrame;
	co_await parts.overlay;
	co_await parts.classIcon;
	co_await parts.picture;
	co_await parts.back;
	// Checked after the last wait and before anything is created, so a parent that has gone leaves
	// nothing to clean up.
	if (!parent)
		co_return nullptr;
	if (!cardTemplate || !cardTemplate->GetComponent<Cards::Card>())
		throw AssetError(fmt::format("The card {} has no template with a Card", order.data->name));

	Cards::Card& card = *Instantiate(*cardTemplate, parent).GetComponent<Cards::Card>();
	Dress(card, parts);
	// CardGroup::Adopt uses this button, so a card ordered without the pointer cannot be adopted
	// by a group.
	if (!order.takesPointer)
		card.cardBtn->Object().Destroy();

	// Set before Init, whose first description already depends on it.
	card.inMatch = order.inMatch;
	card.Init(order.id, *order.data, std::move(order.cosmetics));
	// This has to follow Init, which would discard the added keywords. They become visible through
	// UpdateVariables below, as adding alone redraws nothing.
	if (order.printsKeywords)
		PrintKeywords(card, order.variables);

	// A Plimp comes back but once, and then no longer says that it will.
	if (ReadVariable(order.variables, VariableId::Revive, 1) == 0)
		card.AddVariable(VariableId::Revive, 0);
	if (!order.variables.empty())
		card.UpdateVariables(order.variables);
	card.SetBool("CardCrafted", true);
	co_return card;
}

Task<> PreparePicture(const Cards::Card& card, float pixelsPerUnit)
{
	// The scale is the width on screen over the picture's own width: at 100 pixels per unit, a
	// world scale of 0.5 and an image 2 wide, a picture of 200 is prepared at 0.5.
	const Image* image = card.illistration;
	const Sprite sprite = image ? image->sprite : Sprite();
	if (const Picture* picture = sprite.GetPicture())
		co_await picture->Prepare(pixelsPerUnit * image->Object().WorldScale().x * image->Object().Size().x / picture->Size().x);
}

} // namespace CardBuilder
