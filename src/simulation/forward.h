#pragma once

// The classes of a match, for headers that only point at them.

// A hero has abilities 1 to 3.
constexpr int kHeroAbilities = 3;

class ChildObject;
class Consumable;
class Deck;
class Graveyard;
class Hand;
class Hero;
class InfoObject;
class MatchSimulator;
class PlayerObject;
class PlayField;
class PlayFieldObject;
class SimulationObject;
class Trigger;
class TriggeredObject;
class VariableObject;

namespace Simulation {

class Card;
class Monkey;
class Player;
class Plimp;
class Trap;
class VictoryCondition;

} // namespace Simulation
