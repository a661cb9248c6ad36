/*
 * Wires the sample scene to the audio system once, when the component starts. Toggles and
 * drop-downs below its object are found by search, while the cards and the two tune buttons come
 * in through the fields. The listeners then do the rest, and the music choice goes through one
 * method that remembers which tune is on.
 */
#include "audio/audio.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"

#include <utility>

namespace {

// Gives the sample scene its music, and a sound to everything in it that can be clicked.
class SampleSounds : public Component {
public:
	std::vector<Ref<Button>> cards;
	Ref<Button> menuTune;
	Ref<Button> matchTune;
	const AudioCardData* cardSounds = nullptr;
	const AudioMapData* matchMusic = nullptr;

	FIELDS(cards, menuTune, matchTune, Required(cardSounds), Required(matchMusic))

protected:
	void OnStart() override
	{
		for (Toggle* toggle : Object().FindAllBelow<Toggle>())
			Listen(toggle->onValueChanged, Audio::PlaySelect);
		for (DropDown* dropDown : Object().FindAllBelow<DropDown>())
			Listen(dropDown->onValueChanged, Audio::PlaySelect);
		for (Button* card : cards) {
			// Leaving a card passes null, so only entering it names a sound.
			Listen(card->onHoverChanged,
				[this](bool over) { Audio::PlayFromAudioData(over ? cardSounds->selectCardData : nullptr); });
			Listen(card->onClick, [this] { Audio::PlayFromAudioData(cardSounds->playCardData); });
		}
		Listen(menuTune->onClick, [this] { ChooseMusic(false); });
		Listen(matchTune->onClick, [this] { ChooseMusic(true); });
		Audio::PlayMusic(kMenuMusic);
	}

	void OnDestroy() override { Audio::SaveAudioPrefs(); }

private:
	static constexpr std::string_view kMenuMusic = "MusicMainMenu";

	void ChooseMusic(bool ofMatch)
	{
		Audio::PlayClick();
		// The exchange stores the new choice and compares the old one, so clicking the tune
		// already playing gives the click but does not restart the music.
		if (std::exchange(inMatch, ofMatch) == ofMatch)
			return;
		Audio::FadeMusic();
		if (ofMatch)
			Audio::PlayMusicFromPlaylist(matchMusic->musicPlaylist);
		else
			Audio::PlayMusic(kMenuMusic);
	}

	// Starts false to agree with the menu music that OnStart plays.
	bool inMatch = false;
};

} // namespace

REGISTER_KINDS(SampleSounds);
