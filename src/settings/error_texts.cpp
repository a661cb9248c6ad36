#include "settings/error_texts.h"

#include "common/basics/task_extensions.h"
#include "common/records/text_source.h"
#include "common/runtime/exception_extensions.h"
#include "engine/net/sockets.h"
#include "settings/document/sku_settings.h"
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
	try {
		std::rethrow_exception(failure);
	} catch (const Vessa::InvalidRequestException& refusal) {
		return Text("InvalidRequestException") + "\n\n" + refusal.type;
	} catch (const SocketError&) {
		return Text("ServerConnectionFailed");
	} catch (const Vessa::ApiUnavailableException&) {
		return Text("ApiUnavailableException");
	} catch (const Vessa::ApiDisabledException&) {
		return Text("ApiDisabledException");
	} catch (const Vessa::NetworkException&) {
		return Text("NetworkException");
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

} // namespace ExceptionExtension
