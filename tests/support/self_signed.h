#pragma once

#include "engine/system/byte_text.h"

#include <algorithm>
#include <memory>
#include <openssl/ec.h>
#include <openssl/x509v3.h>

// A new key, and a certificate for the loopback address that is signed with it and valid for so many seconds.
struct SelfSigned {
	explicit SelfSigned(long life = 3600)
	{
		X509_NAME* name = X509_get_subject_name(certificate.get());
		X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, AsBytes("127.0.0.1").data(), -1, -1, 0);
		X509_set_issuer_name(certificate.get(), name);

		// Later versions of the HTTP library look for an address only here.
		const std::unique_ptr<X509_EXTENSION, void (*)(X509_EXTENSION*)> address{
			X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"), X509_EXTENSION_free};
		X509_add_ext(certificate.get(), address.get(), -1);
		X509_set_version(certificate.get(), X509_VERSION_3);

		X509_gmtime_adj(X509_getm_notBefore(certificate.get()), std::min(life, 0L) - 3600);
		X509_gmtime_adj(X509_getm_notAfter(certificate.get()), life);
		X509_set_pubkey(certificate.get(), key.get());
		X509_sign(certificate.get(), key.get(), EVP_sha256());
	}

	const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
	const std::unique_ptr<X509, void (*)(X509*)> certificate{X509_new(), X509_free};
};
