/*
 * Keeps one manager component and routes the static calls to the SDK it owns. Instantiate stores
 * the config and creates the component; its OnCreate makes the SDK through the factory, or removes
 * the object when it gets none. The other calls look the SDK up through the current instance, so
 * without one they do nothing.
 */
#include "analytics/attribution/attribution_manager.h"

#include "common/basics/debug.h"
#include "engine/core/global_state.h"
#include "engine/scene/scene_object.h"

namespace {

constexpr TimeSpan kAuthorizationTimeout = 60s;

Ref<AttributionManager> instance;
std::optional<AttributionConfig> givenConfig;
AttributionManager::SdkFactory sdkFactory;

const GlobalState reset([] {
	instance = nullptr;
	givenConfig.reset();
	sdkFactory = {};
});

} // namespace

void AttributionManager::SetSdkFactory(SdkFactory factory)
{
	sdkFactory = std::move(factory);
}

void AttributionManager::Instantiate(const AttributionConfig& config)
{
	if (instance)
		throw std::logic_error("AttributionManager is already instantiated");
	// OnCreate takes no arguments, so the config reaches it through this variable. It needs
	// emplace because the config's const members rule out assignment.
	givenConfig.emplace(config);
	SceneObject::Create("AttributionManager").AddComponent<AttributionManager>();
}

AttributionManager* AttributionManager::Instance()
{
	return instance;
}

IAttributionSdk* AttributionManager::Sdk()
{
	return instance ? instance->sdk.get() : nullptr;
}

void AttributionManager::OnCreate()
{
	if (instance)
		QMDebug::LogErrorTag("AttributionManager", "Initializing twice!?");
	else if (sdkFactory && givenConfig)
		sdk = sdkFactory(*givenConfig);
	// One test covers a second manager, a missing factory and a factory that returned null. Only
	// past it does the instance change, so a manager that becomes the instance has an SDK.
	if (!sdk)
		return Object().Destroy();

	instance = this;
	Object().KeepAcrossScenes();
	sdk->Init(givenConfig->DevKey, *this);
	sdk->SetIsDebug(givenConfig->IsDebug);
	sdk->EnableTCFDataCollection(givenConfig->EnableTCFDataCollection);
}

void AttributionManager::OnDestroy()
{
	// The flag is raised only on the instance, so a manager that was turned away in OnCreate never
	// touches its null SDK here.
	if (std::exchange(isSdkStarted, false))
		sdk->StopSdk();
}

Task<> AttributionManager::RequestAuthorizationTracking()
{
	return Sdk() ? Sdk()->RequestAuthorizationTracking(kAuthorizationTimeout) : Task<>();
}

void AttributionManager::StartSdk()
{
	if (!Sdk())
		return;
	Sdk()->StartSdk();
	instance->isSdkStarted = true;
}

void AttributionManager::StopSdk()
{
	if (!IsSdkStarted())
		return;
	Sdk()->StopSdk();
	instance->isSdkStarted = false;
}

bool AttributionManager::IsSdkStarted()
{
	return instance && instance->isSdkStarted;
}

void AttributionManager::SetPlayerId(const std::string& vessaId)
{
	if (Sdk())
		Sdk()->SetCustomerId(vessaId);
}

void AttributionManager::SendEvent(const std::string& eventName, const AnalyticsColumns& eventValues)
{
	if (Sdk())
		Sdk()->SendEvent(eventName, eventValues);
}

void AttributionManager::ReportIapEvent(const std::string& userId, const AnalyticsPurchase& purchase, int quantity)
{
	// Going through AnalyticsData gives price and quantity the same text forms as other event
	// values.
	const AnalyticsData data(IAttributionSdk::kPurchaseEvent,
		{
			{IAttributionSdk::kCustomerUserId, userId},
			{IAttributionSdk::kContentId, purchase.productId},
			{IAttributionSdk::kContent, purchase.productName},
			{IAttributionSdk::kCurrency, purchase.currency},
			{IAttributionSdk::kRevenue, purchase.price},
			{IAttributionSdk::kQuantity, quantity},
		});
	SendEvent(data.EventName, data.EventData);
}

void AttributionManager::LogAdRevenue(const AdRevenue& adRevenue)
{
	if (Sdk())
		Sdk()->LogAdRevenue(adRevenue);
}
