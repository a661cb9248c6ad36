/*
 * Saves files to cloud storage and loads them back. Storage_Save and Storage_Load read a
 * StorageModel from the reply's "storage" member, while the temporary and transient saves ask for
 * the "success" flag and give their caller no value. A load also checks the data it receives
 * against the entity tag.
 */
#include "vessa/endpoints/storage.h"

#include "vessa/utils/hash.h"

namespace Vessa {

Task<StorageModel> Storage_Save::Call(
	const std::string& filename, const std::string& data, const StorageOptionsModel& options, Buffered buffered) const
{
	return SendFor<StorageModel>(buffered == Buffered::Yes ? "/storage/save/buffer" : "/storage/save",
		{{"filename", filename}, {"data", data}, {"options", options}}, "storage");
}

Task<StorageModel> Storage_Load::Call(const std::string& filename, const std::string& owner, Wanted wanted) const
{
	const Request request = {{"filename", filename}, {"owner", owner}, {"includeBody", wanted == Wanted::Body}};
	constexpr const char* kPath = "/storage/load";
	return Send<StorageModel>(kPath, request, [](const JsonValue& reply) {
		auto file = reply.Require("storage").As<StorageModel>();
		// The tag has to contain the MD5 of the data as hex text; a search still matches if quotes
		// surround it. Absent or empty data skips the check, so a load of metadata alone passes.
		if (file.data && !file.data->empty() && file.etag.find(Hash::HexMD5(*file.data)) == std::string::npos)
			throw DamagedFileException(kPath, std::move(file));
		return file;
	});
}

Task<> Storage_SaveTemp::Call(
	const std::string& id, const std::string& filename, const std::string& data, TimeSpan expiresIn) const
{
	return Send<bool>(
		"/storage/save/temp", {{"identifier", id}, {"filename", filename}, {"data", data}, {"expiresIn", expiresIn}}, "success");
}

Task<> Storage_SaveTransient::Call(const std::string& filename, const std::string& data, TimeSpan expiresIn) const
{
	return Send<bool>("/storage/save/transient", {{"filename", filename}, {"data", data}, {"expiresIn", expiresIn}}, "success");
}

} // namespace Vessa
