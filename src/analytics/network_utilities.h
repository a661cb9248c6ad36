#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Small things that requests to our services have in common.
namespace NetworkUtilities {

constexpr const char* kHeader_UserAgent = "user-agent";
constexpr const char* kHeader_ContentType = "Content-Type";
constexpr const char* kContentTypeJson = "application/json";

std::string MakeVessaUserAgentName(std::string_view gameName, std::string_view platform, std::string_view appVersion);

constexpr bool IsHTTPSuccess(int64_t code)
{
	return code >= 200 && code <= 299;
}

constexpr bool IsHTTPFailure(int64_t code)
{
	return !IsHTTPSuccess(code);
}

// The digest of the salt's bytes followed by those of the body.
std::string Signature(std::string_view salt, std::string_view body);

// 32 hexadecimal digits in lower case. In a text, each character outside ASCII counts as a question mark.
std::string md5(std::span<const uint8_t> buffer);
std::string md5(std::string_view str);

} // namespace NetworkUtilities
