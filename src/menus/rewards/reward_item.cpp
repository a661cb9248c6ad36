/*
 * Fills reward icons and ties them to hover callbacks, voice lines and a tooltip. ShowRewards
 * waits until the group is parsed, then clears the list and has BuildRewardItems add a row for
 * each entry of PreviewOf. Init gives the row a closure, which the pointer events call with true
 * on entering and false on leaving, and which passes the texts on to the callback.
 */
#include "menus/rewards/reward_item.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/widgets/tooltip.h"
#include "user/wallets/reward_group.h"

REGISTER_KINDS(RewardItem);

namespace {

// Marks a line that is being tried, so that the next one waits for its end.
constexpr Audio::AudioId kTriedLine = UINT32_MAX;

void TryVoice(const VoiceLines& lines)
{
	// All icons share this one id, so only one line is heard at a time. A hover during that line
	// starts nothing, and is not made up for later.
	const AudioSource* last = Audio::GetAudioSource(kTriedLine);
	if (!last || !last->IsPlaying())
		Audio::PlayFromAudioDataList(lines, {}, kTriedLine);
}

} // namespace

void RewardItem::Init(int32_t amount, const SpriteReference& spriteRef, std::function<void(bool)> OnHovered)
{
	count->SetText(amount == 0 ? "" : LocalizationManager::Instance().FormatInt(amount));
	// The load goes on after Init has returned, so the picture may come later than the number. A
	// failure is only logged.
	if (spriteRef.RuntimeKeyIsValid())
		TaskExtensions::RunAsync(
			ResourceLoader::LoadSpriteFromSpriteReferenceAsync(spriteRef, icon), TaskExceptionHandling::LogWarning);
	Object().SetActive(true);
	if (OnHovered)
		onHovered.Add(std::move(OnHovered));
}

void RewardItem::Init(const RewardEntry& entry, RewardHoverCallback OnHovered)
{
	if (caption)
		caption->SetText(entry.Title());
	// The closure owns a copy of the entry, because the caller's list may be a temporary, as in
	// BuildRewardItems. The title is looked up again on each hover, while the caption is set once.
	Init(entry.amount, entry.picture, [this, entry, OnHovered = std::move(OnHovered)](bool hovered) {
		if (hovered)
			TryVoice(entry.voiceLines);
		if (OnHovered)
			OnHovered(hovered, &Object(), entry.Title(), entry.Description(), entry.picture);
	});
}

void RewardUtils::BuildRewardItems(
	const User::RewardGroup* rewardGroup, ItemList& rewardContainer, const RewardHoverCallback& OnHovered)
{
	if (!rewardGroup)
		return;
	for (const RewardEntry& entry : PreviewOf(*rewardGroup))
		rewardContainer.Add<RewardItem>().Init(entry, OnHovered);
}

void RewardUtils::ShowRewards(User::RewardGroup::Ptr rewardGroup, Ref<ItemList> rewardContainer, RewardHoverCallback OnHovered)
{
	// This coroutine captures nothing and takes all it needs as parameters. They are kept in its
	// frame, whereas captures would be gone with the lambda once ShowRewards returns.
	const auto show = [](User::RewardGroup::Ptr group, Ref<ItemList> list, RewardHoverCallback hovered) -> Task<> {
		co_await group->ParseAndValidate();
		if (!list)
			co_return;
		// Clearing waits until the group is parsed, so the old icons stay up until the new ones
		// can replace them.
		list->Clear();
		BuildRewardItems(group.get(), *list, hovered);
	};
	TaskExtensions::RunAsync(show(std::move(rewardGroup), rewardContainer, std::move(OnHovered)));
}

RewardHoverCallback RewardUtils::ShowIn(Ref<Tooltip> tooltip)
{
	return [tooltip](bool hovered, SceneObject* parent, std::string title, std::string description, const SpriteReference& icon) {
		if (tooltip)
			tooltip->OnHovered(hovered, parent, std::move(title), std::move(description), icon);
	};
}
