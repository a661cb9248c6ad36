/*
 * Runs actions that show or sound something and checks the events they send, while the board is
 * expected to stay as it was. Most cases are rows for ExpectCases: a board in words, an action as
 * JSON, the expected changes (empty here) and the expected events in order. An expected event may
 * stop after its leading words, as "Delay 250" does beside longer ones. The choice of a voice line
 * varies between calls, so it is tested by repeated draws instead.
 */
#include "simulation/behaviours/game_actions/action_board.h"

#include "simulation/behaviours/game_actions/sounds.h"

namespace {

// Fractions become whole numbers: 0.25 seconds is 250, a delay of 0.0001 still gives 1 and not 0,
// and a magnitude of 0.5 is 5000. A projectile sent at gathered targets is refused when there are
// none, but with fireToMiddle it needs no target and sends -1.
TEST(PresentationActions, Show)
{
	// clang-format off
	ExpectCases({
		{"row: Puffling Puffling",
			R"({"kind": "Delay", "targetGatherer": "@Plimps", "delaySeconds": 0.25})",
			"", "Delay 250, Delay 250"},
		{"", R"({"kind": "Delay", "delaySeconds": 0.0001})", "", "Delay 1"},
		{"", R"({"kind": "CameraShake", "magnitude": 0.5, "duration": 2})", "", "CameraShake 5000 20000"},
		{"", R"({"kind": "PlayAnimation", "animationKey": "Wave"})", "", "TargetPlayAnimation Harrow 21"},
		{"row: Puffling Puffling",
			R"({"kind": "PlayEffect", "targetGatherer": "@Plimps", "effectData": "Spark", "playEffectToMiddle": true})",
			"", "TargetPlayEffect -1 11"},
		{"their row: Puffling Hailstone",
			R"({"kind": "CreateProjectile", "targetGatherer": "@TheirPlimps", "projectile": "Pebble"})",
			"", "CreateProjectile 0 Harrow Puffling 31, CreateProjectile 0 Harrow Hailstone 31"},
		{"", R"({"kind": "CreateProjectile", "targetGatherer": "@TheirPlimps", "projectile": "Pebble"})", "", "refused"},
		{"their hand: PinPrick(from)",
			R"({"kind": "CreateProjectile", "projectile": "Pebble", "fireToMiddle": true, "from": "OwnerOpponentHero"})",
			"", "CreateProjectile 1 Pyralis -1 31"},
		{"",
			R"({"kind": "CreateProjectile", "projectile": "Pebble", "fireToMiddle": true})",
			"", "CreateProjectile 0 Harrow -1 31"},
		{"their row: Puffling(target)",
			R"({"kind": "UsedAbility", "effect": "Spark", "abilityIndex": 2})",
			"", "TargetUsedAbility 0 Harrow -1 11 Puffling 2"},
		{"", R"("ShowTrackFullWarning")", "", "PlayerPlimpTrackFull 0"},
	});
	// clang-format on
}

// playerType is taken from the target's side, so "Opponent" with the opposing hero as target gives
// player 0 again. A heroId other than the owner's refuses the action, while a bare PlayAudio
// passes without an event.
TEST(PresentationActions, Sound)
{
	// clang-format off
	ExpectCases({
		{"row: Puffling Puffling",
			R"({"kind": "PlayAudio", "targetGatherer": "@Plimps", "audioDataList": ["Thud", "Yodel"], "heroId": "Harrow"})",
			"", "PlayAudio 61 -1, PlayAudio 61 -1"},
		{"", R"({"kind": "PlayAudio", "audioDataList": ["Thud"], "playerType": "Player"})", "", "PlayAudio 61 0"},
		{"",
			R"({"kind": "PlayAudio", "targetGatherer": "TargetOpponentHero", "audioDataList": ["Thud"],
				"playerType": "Opponent"})",
			"", "PlayAudio 61 0"},
		{"", R"({"kind": "PlayAudio", "audioDataList": ["Thud"], "heroId": "Pyralis"})", "", "refused"},
		{"", R"("PlayAudio")", "", ""},
		{"", R"({"kind": "PlayEmoteOnPlayerTwo", "cosmeticId": "AvatarCook"})", "", "PlayEmote 1 17 -1 66 false"},
		{"", R"({"kind": "PlayEmoteOnPlayerTwo", "cosmeticId": "AvatarTinker"})", "", "PlayEmote 1 12 64 -1 false"},
	});
	// clang-format on
}

TEST(PresentationActions, OnlyAHeroWithTheVoicePackSpeaksItsLines)
{
	ActionBoard board;
	const auto& lines = board.Parse<VoiceLines>(R"(["Thud", "Clank", "Yodel"])");
	const auto heardFrom = [&](const Hero& hero) {
		std::set<std::string> heard;
		// One draw shows one line, so fifty are gathered into a set. Hero 1 must give both of its
		// lines within them.
		for (int i = 0; i < 50; ++i)
			heard.insert(ChooseSound(lines, hero)->name);
		return heard;
	};
	// Hero 1 gets the cosmetic of the last line, "Yodel". "Clank" stays unheard from both heroes,
	// as neither has been given its cosmetic.
	board.HeroOf(1).activeCosmetics = {lines.back()->cosmeticId};
	EXPECT_EQ(heardFrom(board.HeroOf(0)), std::set<std::string>{"Thud"});
	EXPECT_EQ(heardFrom(board.HeroOf(1)), (std::set<std::string>{"Thud", "Yodel"}));
}

} // namespace
