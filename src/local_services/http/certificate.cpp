/*
 * Loads a certificate and its key into an OpenSSL context and swaps in a new one when the files
 * change. Follow compares write times at most once a second and replaces the context under the
 * mutex, while Context hands out shared pointers to it. A connection that holds an older context
 * keeps it alive until it lets go.
 */
#include "local_services/http/certificate.h"

#include "engine/core/log.h"
#include "engine/system/files.h"

#include <fmt/core.h>
#include <openssl/ssl.h>

#include <utility>

namespace Local {
namespace {

constexpr auto kBetweenLooks = std::chrono::seconds(1);

std::shared_ptr<SSL_CTX> Load(const std::string& file, const std::string& keyFile)
{
	// OpenSSL would not say why it cannot read one.
	for (const std::string& path : {file, keyFile})
		Files::Read(path);

	std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
	SSL_CTX_set_options(context.get(), SSL_OP_NO_COMPRESSION | SSL_OP_NO_SESSION_RESUMPTION_ON_RENEGOTIATION);
	SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
	if (SSL_CTX_use_certificate_chain_file(context.get(), file.c_str()) != 1 ||
		SSL_CTX_use_PrivateKey_file(context.get(), keyFile.c_str(), SSL_FILETYPE_PEM) != 1 ||
		SSL_CTX_check_private_key(context.get()) != 1)
		throw std::runtime_error(fmt::format("{} and {} are not a certificate and its key", file, keyFile));
	return context;
}

std::optional<DateTime> TimeOf(const std::string& path)
{
	const auto facts = Files::FactsOf(path);
	return facts ? std::optional(facts->written) : std::nullopt;
}

} // namespace

// The times are taken before the files are read, so a change during the loading is noticed later.
Certificate::Certificate(std::string certificate, std::string key)
	: file(std::move(certificate)), keyFile(std::move(key)), read(TimesOfFiles()), seen(read), context(Load(file, keyFile))
{
	WarnIfExpired();
}

std::shared_ptr<SSL_CTX> Certificate::Context() const
{
	const std::lock_guard lock(mutex);
	return context;
}

void Certificate::Follow()
{
	const auto now = std::chrono::steady_clock::now();
	if (now < nextLook)
		return;
	nextLook = now + kBetweenLooks;
	WarnIfExpired();

	// One of the two may still be on its way.
	const Times times = TimesOfFiles();
	// Goes on only with times that two looks in a row have found alike. If read and seen are A and
	// the files now say B, the first look just stores B in seen, and the second loads.
	if (times == read || times != std::exchange(seen, times))
		return;
	// Set before loading, so a pair that fails is logged once and not tried again until a file
	// changes.
	read = times;
	try {
		// Loaded outside the lock, so new connections need not wait for the disk.
		auto renewed = Load(file, keyFile);
		const std::lock_guard lock(mutex);
		context = std::move(renewed);
		hasExpired = false;
	} catch (const std::runtime_error& failure) {
		EngineLog::Error(fmt::format("The certificate stays as it was. {}", failure.what()));
	}
}

Certificate::Times Certificate::TimesOfFiles() const
{
	return {TimeOf(file), TimeOf(keyFile)};
}

void Certificate::WarnIfExpired()
{
	const bool isOver = X509_cmp_current_time(X509_get0_notAfter(SSL_CTX_get0_certificate(context.get()))) < 0;
	if (isOver && !std::exchange(hasExpired, true))
		EngineLog::Warning(file + " has expired, so no game can connect");
}

} // namespace Local
