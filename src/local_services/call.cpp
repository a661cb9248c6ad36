/*
 * Reads members of a request's body within bounds, and refuses the request by throwing, so a
 * handler can use the results without checking them again.
 */
#include "local_services/call.h"

namespace Local {

std::string Call::Text(std::string_view member, size_t longest) const
{
	const auto text = body.Require(member).As<std::string>();
	return text.size() <= longest ? text : throw Refusal(kInvalidRequest);
}

int64_t Call::Integer(std::string_view member, int64_t lowest, int64_t highest) const
{
	const auto number = body.Require(member).As<int64_t>();
	return number >= lowest && number <= highest ? number : throw Refusal(kInvalidRequest);
}

Vessa::Texts Call::TextList(std::string_view member, size_t most) const
{
	const auto texts = body.Require(member).As<Vessa::Texts>();
	const bool fits =
		texts.size() <= most && std::ranges::all_of(texts, [](const auto& text) { return text.size() <= kLongestText; });
	return fits ? texts : throw Refusal(kInvalidRequest);
}

Vessa::MaybeText Call::OptionalText(std::string_view member, size_t longest) const
{
	// An empty text is still returned as a text, and one that is too long is refused as in Text.
	return body[member].IsNull() ? Vessa::MaybeText() : Text(member, longest);
}

void Call::RequireOwn(std::string_view member) const
{
	// Without the first check, an empty member would match the empty account of an open path.
	if (account.empty() || Text(member) != account)
		throw Refusal(kAccessDenied);
}

} // namespace Local
