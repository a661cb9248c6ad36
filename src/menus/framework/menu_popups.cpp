/*
 * Shows popups in turn on the newest screen that can host them. Show and ShowCardInfo both go
 * through Open, which queues a ticket, looks once a frame whether it is first and a host exists,
 * and then makes the popup in that host's container. The popup's onGone handler keeps the ticket,
 * so the next request gets its turn when the popup goes. Ask and the functions built on it wait
 * for that moment too. The hosts, the queue and the active popup are shared by all screens.
 */
#include "menus/framework/menu_popups.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "engine/core/global_state.h"
#include "user/game.h"

#include <deque>

namespace {

// Oldest first.
std::vector<Ref<MenuPopups>> hosts;
Ref<Popup> activePopup;

// A place in the queue, which is given up by letting go of it. The popup on screen holds the first.
struct Ticket {};
// Weak, so that the queue itself does not keep a place taken.
std::deque<std::weak_ptr<Ticket>> queue;

const GlobalState reset([] {
	hosts.clear();
	queue.clear();
});

std::optional<size_t> PlaceOf(const std::shared_ptr<Ticket>& ticket)
{
	// Given-up places go first, so the index counts only live ones: with one expired ticket ahead
	// of A and B, B is at 1, not 2.
	std::erase_if(queue, [](const auto& waiting) { return waiting.expired(); });
	const auto found = std::ranges::find(queue, ticket, &std::weak_ptr<Ticket>::lock);
	return found == queue.end() ? std::nullopt : std::optional<size_t>(found - queue.begin());
}

std::function<void()> OrNothing(std::function<void()> action)
{
	return action ? std::move(action) : [] {};
}

// One that another covers goes when it is back, since the two share their background.
Task<> CloseWhenUntrue(Ref<Popup> popup, std::function<bool()> isTrue)
{
	while (popup && (isTrue() || popup.Get() != activePopup.Get()))
		co_await NextFrame();
	if (popup)
		popup->Close();
}

bool OfferEscapeToPanel()
{
	const MenuPopups* host = MenuPopups::Instance();
	if (!host)
		return false;
	for (const SceneObject* child : std::views::reverse(host->popupContainer->Children())) {
		if (auto* panel = child->GetComponent<PopupPanel>(); panel && panel->IsShowing) {
			panel->OnEscape();
			return true;
		}
	}
	return false;
}

} // namespace

struct MenuPopups::Request {
	// A pointer to member, because the host that supplies the template is known only when the
	// request's turn comes.
	TemplateReference MenuPopups::* popupTemplate;
	bool showsBackground = true;
	bool replacesCard = false;
	bool cannotWait = false;
};

void MenuPopups::OnCreate()
{
	hosts.push_back(this);
	background->Object().SetActive(false);
	Listen(background->onClick, [] { TryClosePopup(); });
}

MenuPopups* MenuPopups::Instance()
{
	// Hosts destroyed with their screens are dropped here, which makes the next older one the
	// newest again.
	std::erase(hosts, nullptr);
	return hosts.empty() ? nullptr : hosts.back().Get();
}

Popup* MenuPopups::ActivePopup()
{
	return activePopup;
}

bool MenuPopups::TryClosePopup()
{
	if (!activePopup)
		return OfferEscapeToPanel();
	if (activePopup->CanClose)
		activePopup->Close();
	// True even if the popup refuses to close, so that Menu::OnUpdate does not go on to close the
	// screen beneath it.
	return true;
}

void MenuPopups::OnGameRestarted()
{
	queue.clear();
	// A loop, because onGone makes a covered popup the active one again, and that must go as well.
	while (activePopup)
		activePopup->Object().Destroy();
}

// Waits for the request's turn and for a host. Null when the request was dropped.
Task<Ref<Popup>> MenuPopups::Open(Request request)
{
	const auto player = Game::Player();
	auto ticket = std::make_shared<Ticket>();
	// With A on screen and B waiting, an urgent C gets place 0 and moves A to 1 and B to 2. When C
	// goes, A is first again and B still waits.
	request.cannotWait ? queue.push_front(ticket) : queue.push_back(ticket);
	for (;; co_await NextFrame()) {
		if (request.replacesCard && dynamic_cast<CardPopup*>(ActivePopup()))
			TryClosePopup();
		const auto place = PlaceOf(ticket);
		// The place is lost when a restart clears the queue. A request made without a player is
		// not dropped when one appears.
		if (!place || (player && player != Game::Player()))
			co_return nullptr;
		if (*place == 0 && Instance())
			break;
	}

	const Ref<MenuPopups> host = Instance();
	const TemplateReference reference = (*host).*request.popupTemplate;
	const Ref<SceneObject> object = co_await ResourceLoader::InstantiateAsync(reference, host->popupContainer);
	if (!object)
		co_return nullptr;

	Popup* popup = object->GetComponent<Popup>();
	// The queue may have been cleared while the popup was being made, so the place is looked up
	// again.
	if (!popup || !PlaceOf(ticket)) {
		object->Destroy();
		co_return popup ? nullptr : throw SceneError(ResourceLoader::AddressOf(reference) + " has no Popup");
	}

	// There is a popup to cover only when this request went ahead of it; it is hidden, not closed,
	// and its ticket stays in the queue.
	const Ref<Popup> covered = std::exchange(activePopup, Ref<Popup>(popup));
	const bool hadBackground = host->background->Object().IsActive();
	if (covered)
		covered->Object().SetActive(false);
	host->background->Object().SetActive(request.showsBackground);
	// Holding the ticket here keeps the place for as long as the popup lives. The lambda is
	// mutable so that it can let go of it.
	popup->onGone.Add([ticket, covered, hadBackground, background = host->background]() mutable {
		ticket.reset();
		if (background)
			background->Object().SetActive(covered && hadBackground);
		if (covered) {
			covered->Object().SetActive(true);
			activePopup = covered;
		}
	});
	co_return popup;
}

Task<Ref<Popup>> MenuPopups::Show(PopupContent content, PopupOptions options, TemplateReference MenuPopups::* popupTemplate)
{
	GenericPopup::Check(content);
	const Ref<Popup> popup = co_await Open(
		{.popupTemplate = popupTemplate, .showsBackground = options.canShowBackground, .cannotWait = options.cannotWait});
	if (popup)
		dynamic_cast<GenericPopup&>(*popup).LoadAndShow(std::move(content), options.canBackgroundAndEscKeyClosePopup);
	if (popup && options.isTrue)
		CloseWhenUntrue(popup, options.isTrue);
	co_return popup;
}

Task<> MenuPopups::Ask(PopupContent content, PopupOptions options)
{
	const Ref<Popup> popup = co_await Show(std::move(content), options);
	// The reference turns null when the popup is gone, and is null from the start for a dropped
	// request, which ends the wait at once.
	while (popup)
		co_await NextFrame();
}

Task<> MenuPopups::ShowGenericPopup(PopupContent content, PopupOptions options)
{
	return Show(std::move(content), options);
}

Task<> MenuPopups::ShowOkPopup(std::string title, std::string body, std::function<void()> onOkClicked, PopupOptions options)
{
	return Ask({.title = std::move(title), .body = std::move(body), .right = {TextOf("OK"), OrNothing(onOkClicked)}}, options);
}

Task<> MenuPopups::ShowOkCancelPopup(std::string title, std::string body, std::function<void()> onOkClicked,
	std::function<void()> onCancelClicked, PopupOptions options)
{
	return Ask({.title = std::move(title),
				   .body = std::move(body),
				   .right = {TextOf("OK"), OrNothing(onOkClicked)},
				   .left = {TextOf("Cancel"), OrNothing(onCancelClicked)}},
		options);
}

Task<bool> MenuPopups::CanTryAgainPopup(std::string title, std::string body, PopupOptions options)
{
	// Shared with the button's handler, which may outlive this call. It stays false when the popup
	// goes in any way other than through TryAgain.
	const auto again = std::make_shared<bool>(false);
	co_await Ask({.title = std::move(title),
					 .body = std::move(body),
					 .right = {TextOf("TryAgain"), [again] { *again = true; }},
					 .left = {TextOf("Close"), [] {}}},
		options);
	co_return *again;
}

Task<> MenuPopups::ShowCardInfo(const CardData& cardData)
{
	const Ref<Popup> popup = co_await Open({.popupTemplate = &MenuPopups::cardInfoTemplate, .replacesCard = true});
	if (!popup)
		co_return;

	// Also a card that failed to load must let the player go on.
	const Task<> loading = dynamic_cast<CardPopup&>(*popup).LoadCard(cardData);
	// WhenAny waits without throwing, so CanClose is set before Result passes on a failure. The
	// popup may have gone during the load, hence the test.
	co_await WhenAny({loading});
	if (popup)
		popup->CanClose = true;
	loading.Result();
}

REGISTER_KINDS(MenuPopups);
