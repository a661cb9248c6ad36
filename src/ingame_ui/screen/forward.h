#pragma once

// The names of the match screen's classes. The unit views are nested in InGameUI, so in_game_ui.h declares those.

class Camera;
class CardPreviewUI;
class ClientBridge;
class ClientUI;
class ConsumableBeltUI;
class DeckUI;
class DragAnimObject;
class EmoteOptionsUI;
class HandUI;
class HeroUI;
class HoverPanel;
class InGameUI;
class NameUI;
class Placeholder;
class PlayFieldUI;
class PlayerUI;
class PreMatch;
class Target;
class VictoryConditionPanel;

enum class ServerLoss;

namespace Cards {
class Card;
}
