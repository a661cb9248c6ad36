/*
 * Loads the font and outline records of a language's folder from JSON. Both loaders build an
 * address with FontAssetName and share the cache logic, and a missing or malformed file ends as a
 * null record, which callers must check after waiting.
 */
#include "common/localisation/language_fonts.h"

namespace {

template <class T>
Task<std::shared_ptr<const T>> LoadRecord(std::string address)
{
	const TextAssetPtr file = co_await LocalizationUtils::LoadAssetAsync(address);
	try {
		co_return file ? std::make_shared<T>(FromJsonText<T>(file->text, JsonReader(address))) : nullptr;
	} catch (const JsonError& error) {
		EngineLog::ErrorOnce(error.what());
		co_return nullptr;
	}
}

template <class T>
LocAssetHandle<T> Cached(std::map<std::string, LocAssetHandle<T>>& cache, const std::string& address)
{
	// A new address gets an empty handle here; the reference lets the loaded one take its place in
	// the map.
	LocAssetHandle<T>& handle = cache[address];
	if (!handle.IsValid())
		handle = LoadHandle(LoadRecord<T>(address));
	return handle;
}

} // namespace

std::string LanguageFonts::FontAssetName(std::string_view assetName, std::string_view extension) const
{
	return fontsLocation + "/" + std::string(assetName) + std::string(extension);
}

LocAssetHandle<FontAsset> LanguageFonts::LoadFont(std::string_view name)
{
	return Cached(fontRefCache, FontAssetName(name, ".asset"));
}

LocAssetHandle<FontMaterial> LanguageFonts::LoadMaterial(std::string_view name)
{
	return Cached(materialRefCache, FontAssetName(name, ".mat"));
}
