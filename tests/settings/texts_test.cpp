/*
 * Tests what players read when something fails and what is accepted of the text they type. The
 * first half turns exceptions into a text key, some details and the question whether the
 * connection is to blame. The second half covers the cleaning of names and the check of web
 * addresses.
 */
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/records/text_source.h"
#include "engine/net/sockets.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "settings/string_validator.h"
#include "support/full_disk.h"
#include "support/support.h"
#include "vessa/chosen_server.h"
#include "vessa/errors/errors.h"

using namespace ExceptionExtension;
using namespace StringValidator;
using std::make_exception_ptr;

namespace {

TEST(ErrorTexts, EachFailureHasItsOwnText)
{
	using namespace Vessa;
	// The expected message is the English text of key with details after it. The last two columns
	// are independent: a timeout reads as UnknownError and still counts as a connection failure.
	const struct {
		std::exception_ptr failure;
		std::string key;
		std::string details;
		bool isConnection = true;
	} cases[] = {
		{make_exception_ptr(InvalidRequestException("url", {.type = "ERR_NO"})), "InvalidRequestException", "\n\nERR_NO"},
		{make_exception_ptr(SocketError("refused")), "ServerConnectionFailed"},
		{make_exception_ptr(ApiUnavailableException("url")), "ApiUnavailableException"},
		{make_exception_ptr(ApiDisabledException("url")), "ApiDisabledException"},
		{make_exception_ptr(NetworkException("url", "lost")), "NetworkException"},
		{make_exception_ptr(InvalidResponseException("url", "garbled")), "InvalidResponseException"},
		{make_exception_ptr(InvalidSessionException("url")), "InvalidSessionException"},
		{make_exception_ptr(NotFoundException("url", 404)), "InternetException"},
		{make_exception_ptr(TimeoutException()), "UnknownError", "\n\nTimeoutException: The operation has timed out.\n"},
		{make_exception_ptr(JsonError("one\ntwo\nthree")), "UnknownError", "\n\nJsonError: one\n- two\n", false},
		{nullptr, "UnknownError", "\n\n", false},
	};

	const TableTextSource& english = TableTextSource::English();
	// Messages are looked up in the installed texts, so the table they are compared with has to be
	// the installed one.
	english.Install();
	for (const auto& [failure, key, details, isConnection] : cases) {
		EXPECT_TRUE(english.ContainsKey(key)) << key;
		EXPECT_EQ(GetLocalizedErrorMessage(failure), english.GetText(key) + details);
		EXPECT_EQ(IsInternetConnectionException(failure), isConnection) << key;
	}

	SkuSettings::SetInstance(SkuSettings::ParseAndValidate(R"({"settings": {"maxErrorLines": 3}})"));
	// Two lines of an error are shown by default; with maxErrorLines at 3 the third appears as
	// well.
	EXPECT_TRUE(GetLocalizedErrorMessage(make_exception_ptr(JsonError("one\ntwo\nthree"))).ends_with("- three\n"));
}

TEST(ErrorTexts, TellOfAFullDiskWhereThePlayersOwnServicesFail)
{
	// Kept in an optional so that reset can end the full disk halfway through the test.
	std::optional<FullDisk> full(std::in_place);
	EXPECT_EQ(TextKeyOf("ApiUnavailableException"), "ApiUnavailableException");
	Vessa::SetPrivateServices(true);
	EXPECT_EQ(TextKeyOf("ApiUnavailableException"), "DeviceFull");
	EXPECT_EQ(TextKeyOf("NotEnoughFunds"), "NotEnoughFunds");
	full.reset();
	EXPECT_EQ(TextKeyOf("ApiUnavailableException"), "ApiUnavailableException");
}

TEST(StringValidator, CleansWhatWasTyped)
{
	// Runs of blanks shrink to one space, the accent goes, and the result is cut at 12 characters,
	// counting the leading space.
	EXPECT_EQ(Validate("  Zoë\tthe  Great!! ", 12), " Zoe the Gre");
	// The third argument lists further characters to keep. Blanks must be merged after the dash
	// and the foreign sign are gone, or several spaces would remain before the c.
	EXPECT_EQ(Validate("a_b - 雲 c", 20, "_"), "a_b c");
	EXPECT_EQ(Validate(" \t\n", 20), "");

	EXPECT_TRUE(IsAlpha("ABcd"));
	EXPECT_FALSE(IsAlpha("AB1D"));
	EXPECT_TRUE(IsAlphaNumeric("AB1D"));
	// The last text catches a pattern whose end would also match before a final line break.
	for (const char* text : {"", "AB D", "é", "ABCD\n"})
		EXPECT_FALSE(IsAlphaNumeric(text) || IsAlpha(text)) << text;
}

TEST(StringValidator, OnlyTheWebIsAnAddress)
{
	for (const char* url : {"https://zuv.invalid/update?from=1.0", "http://127.0.0.1:8080"})
		EXPECT_TRUE(IsWebAddress(url)) << url;
	// The whole text has to be an address with a host: a space in front, a line break behind or
	// another scheme before https is enough to refuse it.
	for (const char* url : {"", "file:///etc/passwd", "mailto:a@b.cd", "--help", " https://a.b", "https://", "https:///a",
			 "https://a.b/c d", "https://a.b\n", "x-run:https://a.b"})
		EXPECT_FALSE(IsWebAddress(url)) << url;
}

} // namespace
