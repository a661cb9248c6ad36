#pragma once

#include "common/localisation/localised_text.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "ingame_ui/panels/boss_panels.h"

class ClientBridge;
struct MapData;
struct WaitingForMapConfirmationEvent;

// Shows the map on offer.
class LobbyInfoPanel : public Component {
public:
	virtual void UpdateMap(const MapData& activeMap);

	Ref<Image> mapImage;
	Ref<QM_TextUI> mapName;

	FIELDS(mapImage, mapName)
};

// With what the map does to a match.
class StandardLobbyInfoPanel : public LobbyInfoPanel {
public:
	void UpdateMap(const MapData& activeMap) override;

	Ref<QM_TextUI> mapDescription;

	FIELDS_WITH_BASE(LobbyInfoPanel, mapDescription)
};

// With the effects of a boss battle or a daily challenge, below the map's own rule if it has one.
class BossLobbyInfoPanel : public StandardLobbyInfoPanel {
public:
	void UpdateMap(const MapData& activeMap) override;

	Ref<BossEffectList> effects;

	FIELDS_WITH_BASE(StandardLobbyInfoPanel, effects)
};

// The lobby's board on which the players accept a map or ask for another. It is shown while there is an offer.
class MapVeto : public Component {
public:
	// The second list is what only the local player has.
	void ShowEffects(const std::vector<MatchEffectId>& matchEffects, const std::vector<MatchEffectId>& ownEffects = {});

	// Takes the place of any earlier offer. Fails for a map that has no record.
	Task<> UpdateMapConfirm(std::shared_ptr<ClientBridge> from, WaitingForMapConfirmationEvent offer);
	void Withdraw();

	bool CanConfirm() const { return confirmMap->interactable; }
	void ConfirmMap();

	// Valid from an offer's first moment, since the match may begin before it is shown.
	int ActiveMapId() const { return activeMapId; }

	Ref<Animator> animator;
	Ref<StandardLobbyInfoPanel> standardLobby;
	Ref<BossLobbyInfoPanel> bossLobby;
	Ref<Button> vetoMap;
	Ref<QM_TextUI> vetoCount;
	Ref<Button> confirmMap;
	Ref<SceneObject> confirmedNote;
	Ref<SceneObject> vetoTimerObject;
	Ref<QM_TextUI> vetoTimer;

	FIELDS(animator, standardLobby, bossLobby, vetoMap, vetoCount, confirmMap, confirmedNote, vetoTimerObject, vetoTimer)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void Show(const MapData& map, int vetoesLeft, const WaitingForMapConfirmationEvent& offer);
	void VetoMap();
	void LockButtons() { vetoMap->interactable = confirmMap->interactable = false; }

	std::shared_ptr<ClientBridge> bridge;
	const MapData* shownMap = nullptr;
	int activeMapId = 0;
	bool hasEffects = false;

	// Tells an offer that waited whether it is still the newest.
	int offerCount = 0;
};
