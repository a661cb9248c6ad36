/*
 * Turns a caught failure into the text that a player reads, and sorts failures for callers that
 * must react to them. A std::exception_ptr cannot be inspected directly, so each function rethrows
 * it and lets the catch clauses find its type. Two kinds of failure take their key from TextKeyOf,
 * which may blame a full device instead. What matches no clause gets a general text with shortened
 * details.
 */
#include "settings/error_texts.h"

#include "common/basics/task_extensions.h"
#include "common/records/text_source.h"
#include "common/runtime/exception_extensions.h"
#include "engine/net/sockets.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "settings/document/sku_settings.h"
#include "vessa/chosen_server.h"
#include "vessa/errors/errors.h"

namespace ExceptionExtension {
namespace {

// A popup has little room. A namespace comes before the one that contains it.
const OrderedMap<std::string, std::string> kExceptionDetailsReplacements = {{"QMAnalytics::", "QMA::"}, {"Common::", "QMC::"},
	{"Vessa::Client::", "QMVC::"}, {"Vessa::", "QMV::"}, {"Orvel::", "QMO::"}, {"nlohmann::detail::", "NJD::"},
	{"nlohmann::", "NJ::"}};

std::string Text(std::string_view key)
{
	return ILocProvider::Active().GetText(key);
}

// Finds out by trying: it writes 256 << 10, or 262144, bytes and deletes them again. A
// std::system_error from either step counts as no; other exceptions pass through.
bool CanWriteToDevice()
try {
	// About as much as the services need for a request.
	const std::string path = Files::Join(UserFolders::Persistent(), "room");
	Files::Write(path, Bytes(256 << 10));
	Files::Delete(path);
	return true;
} catch (const std::system_error&) {
	return false;
}

// Also called with null. The line limit comes from the settings document, or from its defaults
// when loading that document is what failed.
std::string UnknownError(std::exception_ptr failure)
{
	return Text("UnknownError") + "\n\n" +
		GetExceptionDetails(failure, SkuSettings::MaxErrorLines(), kExceptionDetailsReplacements, ExceptionCleanOptions::All);
}

} // namespace

std::string GetLocalizedErrorMessage(std::exception_ptr failure)
{
	if (!failure)
		return UnknownError(nullptr);
	// The first matching clause wins, so a clause for a base class must stand below those for its
	// derived classes.
	try {
		std::rethrow_exception(failure);
	} catch (const Vessa::InvalidRequestException& refusal) {
		// The type is appended as it came, without translation.
		return Text("InvalidRequestException") + "\n\n" + refusal.type;
	} catch (const SocketError&) {
		return Text("ServerConnectionFailed");
	} catch (const Vessa::ApiUnavailableException&) {
		return Text(TextKeyOf("ApiUnavailableException"));
	} catch (const Vessa::ApiDisabledException&) {
		return Text("ApiDisabledException");
	} catch (const Vessa::NetworkException&) {
		return Text(TextKeyOf("NetworkException"));
	} catch (const Vessa::InvalidResponseException&) {
		return Text("InvalidResponseException");
	} catch (const Vessa::InvalidSessionException&) {
		return Text("InvalidSessionException");
	} catch (const Vessa::InternetException&) {
		return Text("InternetException");
	} catch (...) {
		return UnknownError(failure);
	}
}

std::string TextKeyOf(std::string_view failure)
{
	const bool isFault = failure == "ApiUnavailableException" || failure == "NetworkException";
	// The order of the conditions matters: the trial write touches the disk, so it runs last, and
	// only for these two names with private services. "NetworkException" then becomes "DeviceFull"
	// if the write fails; "InvalidSessionException" comes back unchanged.
	return std::string(isFault && Vessa::HasPrivateServices() && !CanWriteToDevice() ? "DeviceFull" : failure);
}

bool IsInternetConnectionException(std::exception_ptr failure)
{
	if (!failure)
		return false;
	try {
		std::rethrow_exception(failure);
	} catch (const TimeoutException&) {
		return true;
	} catch (const SocketError&) {
		return true;
	} catch (const Vessa::InternetException&) {
		return true;
	} catch (...) {
		return false;
	}
}

// The try block spans the whole function, so the rethrown failure lands in the handlers below.
// Null throws nothing and gives false.
bool IsInvalidSession(std::exception_ptr failure)
try {
	if (failure)
		std::rethrow_exception(failure);
	return false;
} catch (const Vessa::InvalidSessionException&) {
	return true;
} catch (...) {
	return false;
}

} // namespace ExceptionExtension
