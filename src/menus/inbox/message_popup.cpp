/*
 * Fills a popup with texts and lets both buttons close it, while SetBanner loads the picture as a
 * task that a newer call or OnDisable can cancel through bannerLoad.
 */
#include "menus/inbox/message_popup.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "menus/inbox/image_downloader.h"

#include <utility>

void MessagePopup::OnCreate()
{
	Listen(closeBtn->onClick, &MessagePopup::ClosePanel);
	Listen(bgBtn->onClick, &MessagePopup::ClosePanel);
}

void MessagePopup::SetMessage(std::string newMessage, std::string newDetails)
{
	message->SetText(std::move(newMessage));
	details->SetText(std::move(newDetails));
}

void MessagePopup::ClosePanel()
{
	Audio::PlayClick();
	Object().SetActive(false);
	closedPanel();
}

Task<> ImageMessagePopup::SetBanner(std::string imageSource)
{
	// The source is replaced before the old one is cancelled, so the token taken below belongs to
	// this call alone.
	std::exchange(bannerLoad, {}).Cancel();
	bannerFrame->SetActive(!imageSource.empty());
	banner->Object().SetActive(false);
	loading->SetActive(true);
	scrollView->ScrollToTop();
	if (imageSource.empty())
		co_return;

	const CancellationToken cancelled = bannerLoad.Token();
	try {
		const Sprite sprite = co_await ImageDownloader::LoadSpriteFromCache(imageSource, cancelled);
		cancelled.ThrowIfCancellationRequested();
		banner->sprite = sprite;
		banner->Object().SetActive(true);
		loading->SetActive(false);
	} catch (const std::exception& error) {
		// A cancelled load leaves the widgets alone, as a newer SetBanner may already be using
		// them.
		if (cancelled.IsCancellationRequested())
			co_return;
		QMDebug::LogErrorFormat("Unable to load image ({0}): \nError Code: \n{1}", imageSource, error.what());
		bannerFrame->SetActive(false);
	}
}

REGISTER_KINDS(MessagePopup, ImageMessagePopup);
