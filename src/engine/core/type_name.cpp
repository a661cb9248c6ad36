#include "engine/core/type_name.h"

#include <cxxabi.h>
#include <memory>

std::string SimpleTypeName(const std::type_info& type)
{
	const std::unique_ptr<char, void (*)(void*)> demangled(
		abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
	std::string_view name = demangled ? demangled.get() : type.name();

	// std::throw_with_nested throws a class of its own, derived from the one that it was given.
	constexpr std::string_view kWrapper = "std::_Nested_exception<";
	if (name.starts_with(kWrapper))
		name.remove_prefix(kWrapper.size());

	name = name.substr(0, name.find_first_of("<>"));
	return std::string(name.substr(name.rfind(':') + 1));
}
