/*
 * Keeps the view of one card in step with its data and variables. Init writes the title, the type
 * line and the hero icon once; later changes go into the variables, and UpdateDisplay redraws the
 * description, the modifiers and the cost's currency from them. Subclasses differ in the type
 * line, or in showing no display at all. Markers load asynchronously and stay in a list, so that
 * they can be hidden together or taken away with the card.
 */
#include "ingame_ui/cards/card.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/cards/card_flavour.h"

REGISTER_KINDS(Cards::Card, Cards::MonkeyCard, Cards::PlimpCard, Cards::PowerCard, Cards::EmptyCard);

namespace Cards {
namespace {

// Empty for None.
template <class Enum>
std::string NameOf(Enum value)
{
	return value == Enum::None ? "" : TextOf(ToString(value));
}

// These two are part of a card's own text, always in front.
size_t LengthOfWrittenKeywords(std::string_view rules)
{
	// A match needs the name to be the whole text, or to be followed at once by the keyword
	// ending. A rule that merely begins with the same word gives 0 and is not highlighted.
	for (const char* key : {"Unique.Name", "ArmorPiercing.Name"}) {
		const std::string name = TextOf(key);
		if (rules == name)
			return name.size();
		if (const std::string sentence = name + TextOf("Keyword.End"); rules.starts_with(sentence))
			return sentence.size();
	}
	return 0;
}

} // namespace

FIELDS_OF(Card, HighlightableObject, graphics, cardBack, cardBtn, Optional(transformContainer), Optional(illistration),
	Optional(layout), Optional(costIcon), Optional(usedCostIcon), Optional(extraResourcesText), Optional(titleText),
	Optional(descriptionText), Optional(classTypeText), Optional(refusalText), Optional(cardClassIcon), Optional(cardHeroIcon))

void Card::Init(ObjectId objectId, const CardData& data, std::vector<CosmeticId> ownersCosmetics)
{
	HighlightableObject::Init();
	id = objectId;
	cosmetics = std::move(ownersCosmetics);
	// Gathered before UpdateData, whose redraw already shows the variables on these modifiers.
	variableModifiers.Gather(Object());

	// Nothing is wrong with a card until a hand says so.
	SetBool("CanAfford", true);
	SetBool("HasTargets", true);

	UpdateData(data);
	if (titleText)
		titleText->SetText(TextOf(data.cardArtData->TitleKey()));
	if (classTypeText)
		SetClassName();
	if (cardHeroIcon)
		SetHeroIcon();
}

void Card::UpdateData(const CardData& data)
{
	// Only the address is kept, so the data must outlive the card or be replaced here first. Both
	// the data and the variables must be set before the redraw, which reads them.
	cardData = &data;
	variables.Reset(data.AllVariables());
	UpdateDisplay();
}

void Card::UpdateVariables(const VariableMap& changedVariables)
{
	for (const auto& [variable, value] : changedVariables)
		variables.SetStarting(variable, value);
	UpdateDisplay();
}

void Card::UpdateVariable(VariableId variable, int value)
{
	// Compared before the new value is stored, or the two would always be equal and the change
	// would never show.
	if (value != GetInt(variable))
		Trigger("Changed");
	variables.Set(variable, value);
	UpdateDisplay();
}

void Card::AddVariable(VariableId variable, int value)
{
	// Nothing is redrawn here. The addition appears with the next update, so a caller that adds
	// several pays for one redraw.
	variables.Add(variable, value);
}

void Card::UpdateDisplay()
{
	if (descriptionText)
		descriptionText->SetText(Description());
	variableModifiers.Show(variables);
	UpdateCostDisplay();
}

// The keywords stand out, and are those that the card was printed with; every other number is the present one.
std::string Card::Description() const
{
	// A copy, so that putting the keywords back to their base values affects this text and not the
	// card's state. Keywords that the card lacks are not added.
	VariableMap values = variables.Current();
	for (const VariableId keyword : CardTextConverter::DescriptionKeywords) {
		if (int* value = values.Find(keyword))
			*value = variables.Base(keyword);
	}

	const std::string key = cardData->cardArtData->DescriptionKey();
	const std::string whole = CardTextConverter::ConvertDescription(key, values, {.inMatch = inMatch});
	// A card without rules text carries its flavour instead, smaller and in italics.
	if (whole.empty())
		return "<i><size=88%><color=#cfc6ee>" + CardFlavour::Of(*cardData) + "</color></size></i>";
	const std::string rules = CardTextConverter::ConvertDescription(key, values, {.showKeywords = false, .inMatch = inMatch});
	// The split below works by length alone, which holds only if the text without keywords is
	// exactly the tail of the whole. Otherwise the text is returned without highlighting.
	if (!whole.ends_with(rules))
		return whole;
	// With a whole of 40 bytes and rules of 30, the first 10 are keywords. If the rules themselves
	// begin with a written keyword sentence of 8, the highlight grows to 18.
	const size_t length = whole.size() - rules.size() + LengthOfWrittenKeywords(rules);
	return length == 0 ? whole : "<b><color=#ffd98a>" + whole.substr(0, length) + "</color></b>" + whole.substr(length);
}

void Card::UpdateCostDisplay()
{
	const bool costsPlimptonium = GetBool(VariableId::CostsPlimptonium);
	// showsPlimptonium starts empty, which equals neither true nor false, so the first call loads
	// the sprites whichever currency it is. Later calls load again only when the currency changes.
	if (!costIcon || showsPlimptonium == costsPlimptonium)
		return;

	showsPlimptonium = costsPlimptonium;
	const AllArtData& art = AllData::Get().allArtData;
	ResourceLoader::LoadSpriteFromSpriteReference(
		costsPlimptonium ? art.activePlimptoniumSprite : art.activeGoldSprite, costIcon);
	ResourceLoader::LoadSpriteFromSpriteReference(
		costsPlimptonium ? art.usedPlimptoniumSprite : art.usedGoldSprite, usedCostIcon);
	extraResourcesText->color = costsPlimptonium ? art.activePlimptoniumColour : art.activeGoldColour;
}

void Card::SetHeroIcon()
{
	const std::vector<HeroId>& heroes = cardData->specificToHero;
	// When a card is specific to several heroes, the first one gives the icon. Without a hero or a
	// valid icon key the icon's object is switched off.
	const HeroData* hero = heroes.empty() ? nullptr : AllData::Get().allHeroesData.GetHero(heroes.front());
	const bool hasIcon = hero && hero->heroArtData->heroClassIcon.RuntimeKeyIsValid();
	cardHeroIcon->Object().SetActive(hasIcon);
	if (hasIcon)
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroClassIcon, cardHeroIcon);
}

void Card::HideCard(bool hidden)
{
	if (Exists())
		Object().SetActive(!hidden);
}

void Card::SetRefusal(const std::string& locsKey)
{
	if (!refusalText)
		return;
	// The parent is switched, not the text alone, so whatever else lies under it comes and goes
	// with the message.
	refusalText->Object().Parent()->SetActive(!locsKey.empty());
	if (!locsKey.empty())
		refusalText->SetText(TextOf(locsKey));
}

bool Card::PointAtRefusal()
{
	// Not yet under a finger, which comes with its press and soon goes.
	const bool isSeen = refusalText && refusalText->Object().IsActiveInHierarchy();
	if (isSeen)
		Trigger("Refused");
	return isSeen;
}

std::vector<int64_t> Card::GetActiveInfos(bool collectionScreen) const
{
	std::vector<int64_t> infos = cardData->GetActiveInfos(variables.Current(), collectionScreen);
	for (const auto& [infoId, infoDataId] : activeInfos) {
		// The search runs over the growing list, so it also drops a second attached object that
		// carries the same info.
		if (std::ranges::count(infos, infoDataId) == 0)
			infos.push_back(infoDataId);
	}
	return infos;
}

void Card::ShowInfos(const std::vector<int64_t>& infoIds, bool anchoredLeft)
{
	if (layout)
		layout->ShowInfo(infoIds, variables.Current(), anchoredLeft);
}

void Card::HideInfos()
{
	if (layout)
		layout->HideInfo();
}

Task<> Card::ShowMarker(int markerId)
{
	const MarkerData* data = ShownRecords::FindMarker(markerId);
	if (!data)
		co_return;

	const std::string& place = data->markerContainerName;
	SceneObject* container = place.empty() ? nullptr : Object().FindDescendant(place);
	// The card may be destroyed during this wait. The marker is listed first and the card checked
	// afterwards, because the clearing in OnDestroy has then already run and could not have
	// included this one.
	const Ref<SceneObject> marker = co_await ResourceLoader::InstantiateAsync(data->markerTemplate, container);
	markers.push_back(marker);
	if (!Exists())
		HideMarkers();
}

void Card::HideMarkers()
{
	// The list is emptied before anything is destroyed, so a repeated call finds nothing left to
	// do.
	for (const Ref<SceneObject>& marker : std::exchange(markers, {})) {
		if (marker)
			marker->Destroy();
	}
}

void Card::ToggleMarkers(bool shown)
{
	for (const Ref<SceneObject>& marker : markers) {
		if (marker)
			marker->SetActive(shown);
	}
}

Task<> Card::PlayAnimation(int64_t animationKey)
{
	return PlayCue(ShownRecords::FindAnimation(animationKey));
}

Task<> Card::PlayEffect(int64_t effectKey)
{
	return PlayEffect(ShownRecords::FindEffect(effectKey), variables.Current());
}

// The variables are taken by value because the coroutine may outlive the caller's map. A null
// effect, such as a key that was not found, ends the task at once.
Task<> Card::PlayEffect(const EffectData* effect, VariableMap effectVariables)
{
	if (!effect || !Exists())
		co_return;

	// The parent's name may itself contain variables, which are filled in before the lookup; an
	// unknown or empty name gives the card's own object.
	SceneObject& root = GetRoot(CardTextConverter::ConvertUnLocalizedString(effect->effectParent, effectVariables));
	if (co_await PlaceEffect(*effect, root, false))
		co_await WaitForEffect(*effect);
}

SceneObject& Card::GetRoot(std::string_view rootName) const
{
	SceneObject* found = rootName.empty() ? nullptr : Object().FindDescendant(rootName);
	return found ? *found : Object();
}

HandCardSpacer& Card::AddHandSpacer()
{
	// The old spacer goes first, so that two of them never move the same graphics.
	if (handSpacer)
		handSpacer->Destroy();
	handSpacer = Object().AddComponent<HandCardSpacer>();
	return *handSpacer;
}

void Card::SetClassName()
{
	classTypeText->SetText("");
}

void MonkeyCard::SetClassName()
{
	// The cast to a reference throws when the data is of another kind, so this view must be paired
	// with monkey data. The other two subclasses rely on the same pairing.
	const auto& monkey = dynamic_cast<const MonkeyCardData&>(*cardData);
	if (monkey.monkeyType == MonkeyType::None || monkey.monkeyType == MonkeyType::Util)
		return Card::SetClassName();

	const std::string trade = NameOf(monkey.monkeyClass);
	// The separator is written only if there is a class: a type "A" with class "B" reads "A - B",
	// and without a class just "A".
	classTypeText->SetText(NameOf(monkey.monkeyType) + (trade.empty() ? "" : " - " + trade));
}

void PlimpCard::SetClassName()
{
	classTypeText->SetText(NameOf(dynamic_cast<const PlimpCardData&>(*cardData).plimpType));
}

void PowerCard::SetClassName()
{
	classTypeText->SetText(NameOf(dynamic_cast<const PowerCardData&>(*cardData).powerType));
}

} // namespace Cards
