/*
 * Fixture that fixes the app id, SKU and session, so tests can compare whole headers.
 */
#pragma once

#include "orvel/config.h"
#include "support/services/test_device.h"

// A signed-in device, whose every further request gets the reply.
class GameServicesTest : public testing::Test {
protected:
	GameServicesTest()
	{
		Outcome(device.SignIn());
		Orvel::Config::Initialize({.AppId = 21, .SkuId = 2103, .GetVessaSession = [] { return "tok"; }});
		// Drops the sign-in calls, so index 0 is the test's own first request. Interception starts
		// afterwards, leaving sign-in its normal replies.
		services->calls.clear();
		services->intercept = [this](auto&) { return reply; };
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice device;
	const Vessa::Client::PlayerBase& player = device.Load();
	WebResponse reply = {.status = 200, .body = "{}"};
};
