/*
 * Reads animator data from JSON and answers what playback asks of it: which clip a value selects,
 * and how far a motion has come at a given time. Named tables are loaded once and shared through a
 * cache, while a table written in place belongs to its controller and the copies of that.
 */
#include "engine/animation/controller.h"

#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/scene/scene_files.h"

#include <map>

namespace {

std::map<std::string, std::shared_ptr<const AnimatorTable>> loadedTables;

const GlobalState reset([] { loadedTables.clear(); });

} // namespace

void MotionValue::ReadJson(const Json& json, JsonReader& reader)
{
	if (json.is_boolean()) {
		xyz.x = json.get<bool>();
	} else if (json.is_string() || json.size() == 4) {
		Color color;
		reader.Read(json, color);
		*this = {{color.r, color.g, color.b}, color.a};
	} else {
		// Three numbers leave w at its default of 1, so a tint of [1, 0, 0] is opaque red.
		reader.Read(json, xyz);
	}
}

void MotionValue::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write(Color{xyz.x, xyz.y, xyz.z, w}, json);
}

void Motion::ReadJson(const Json& json, JsonReader& reader)
{
	reader.ReadFields(json, Fields());
	// Both have defaults, so a motion that lacks one would otherwise go unnoticed.
	if (!IsEvent() && !(json.contains("property") && json.contains("to")))
		reader.Fail("needs \"property\" and \"to\", or \"event\"");

	// A scale given as [x, y] must not flatten the object.
	const auto isPair = [&](const char* key) { return json.contains(key) && json[key].size() == 2; };
	if (property == MotionProperty::Scale && isPair("to"))
		to.xyz.z = 1;
	if (property == MotionProperty::Scale && isPair("from"))
		from->xyz.z = 1;
}

float Motion::FractionAt(float seconds) const
{
	float progress = time > 0 ? seconds / time : 1;
	// After 1.25 s of a 0.5 s motion, progress is 2.5: a loop is at 0.5, and a single run stays at
	// 1. For there and back, 0.25 then folds to 0.5, 0.5 to 1, and 1 to 0.
	progress = Repeats() ? progress - std::floor(progress) : Clamp01(progress);
	if (repeat == MotionRepeat::ThereAndBack || repeat == MotionRepeat::Pulse)
		progress = 1 - std::abs(2 * progress - 1);
	return Eased(ease, progress);
}

const Clip& AnimatorParameter::ClipFor(float value) const
{
	if (const Clip* single = is.Find(value))
		return *single;
	return value != 0 ? on : off;
}

void AnimatorParameter::AfterRead(JsonReader& reader) const
{
	if (std::ranges::any_of(follow, &Motion::IsEvent))
		reader.Fail("\"follow\" has no time, so it can raise no event");
}

AnimatorController AnimatorController::Load(const std::string& name)
{
	// A load that throws leaves an empty entry, so the next call tries the file again.
	auto& table = loadedTables[name];
	if (!table) {
		const std::string file = "animations/" + name + ".json";
		table = std::make_shared<AnimatorTable>(FromJsonText<AnimatorTable>(SceneFiles::Read(file), JsonReader(file)));
	}
	return {name, table};
}

void AnimatorController::ReadJson(const Json& json, JsonReader& reader)
{
	*this = {};
	if (json.is_string()) {
		try {
			*this = Load(json.get<std::string>());
		} catch (const std::runtime_error& error) {
			reader.Fail(error.what());
		}
	} else if (!json.is_null()) {
		const auto own = std::make_shared<AnimatorTable>();
		reader.Read(json, *own);
		// The name stays empty, and by that WriteJson knows to write out the whole table.
		table = own;
	}
}

void AnimatorController::WriteJson(Json& json, JsonWriter& writer) const
{
	json = nullptr;
	if (!name.empty())
		json = name;
	else if (table)
		writer.Write(*table, json);
}
