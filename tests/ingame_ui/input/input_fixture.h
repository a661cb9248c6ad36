/*
 * Puts cards and units into a running match by way of the simulation, so that tests can then
 * handle them on the screen. The helpers that add something settle the screen before they return
 * the new object's id, which names it in the simulation and on the screen alike. Positions on the
 * screen are therefore best read after such a call.
 */
#pragma once

#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "ingame_ui/units/target.h"
#include "simulation/match.h"
#include "support/screen/match_screen_test.h"

// Harrow's first turn, with an empty hand and a full purse. Tests deal what they need through the rules.
class InputTest : public MatchScreenTest {
protected:
	void SetUp() override { StartAgainst("Pyralis"); }

	void StartAgainst(const char* opponent)
	{
		StartMatch(MatchSetup::Between(1, "Harrow", opponent));
		Me().PlayerDiscardHand();
		Me().SetPlayerGold(10);
		Settle();
	}

	ClientUI& Half() const { return *Ui().clientUI; }

	// Shows what was changed behind the rules' back.
	void Settle()
	{
		// The offers are sent first, so that waiting for idle covers their arrival. The half
		// second after that leaves time for movement on the screen.
		Me().CompileAndSendAvailableActions();
		WaitUntilIdle();
		Wait(500ms);
	}

	ObjectId Deal(CardId card)
	{
		Me().AddCardToHand(card);
		Settle();
		// Relies on a new card joining at the end of the hand.
		return Me().hand->cards.back()->id;
	}

	ObjectId EnemyPlimp()
	{
		auto& plimp = Make<Simulation::Plimp, PlimpCardData>(Opponent(), CardId::Drizzlet);
		Opponent().playField->AddPlimp(plimp, 0, -1);
		Settle();
		return plimp.id;
	}

	// One that is loaded and ready.
	ObjectId OwnMonkey(CardId card = CardId::PotScrubber, int slot = 2)
	{
		auto& monkey = Make<Simulation::Monkey, MonkeyCardData>(Me(), card);
		Me().playField->AddMonkeyAt(slot, monkey);
		Settle();
		return monkey.id;
	}

	int Health(ObjectId unit) const { return Sim().FindObject(unit)->GetInt(VariableId::CurrentHealth); }

	static std::vector<ObjectId> Lit()
	{
		std::vector<ObjectId> ids;
		for (const Target* view : InGameUI::Instance()->GetTargets()) {
			if (view->IsHighlighted())
				ids.push_back(view->GetId());
		}
		return ids;
	}

private:
	template <class Unit, class Data>
	Unit& Make(Simulation::Player& owner, CardId card)
	{
		// A card of another kind than Data makes this cast throw, so a wrong pairing of unit and
		// card fails here at once.
		const auto& data = dynamic_cast<const Data&>(*AllData::Get().allCardsData.GetCardWithId(card));
		Unit& unit = Sim().Create<Unit>(owner, Cosmetics());
		unit.SetData(data, {});
		return unit;
	}
};
