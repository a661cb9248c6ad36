#pragma once

#include "engine/core/json_fwd.h"

#include <memory>
#include <string>
#include <vector>

// Finds and parses scene and template files, and writes out the templates that they use, so that what is
// left describes plain objects. A file's name is its path in the content. Mistakes throw SceneError.
namespace SceneFiles {

std::string SceneFile(std::string_view name);
std::string TemplateFile(std::string_view name);
bool Exists(const std::string& file);
std::string Read(const std::string& file);

// The names of the files in and below "scenes" or "templates".
std::vector<std::string> NamesIn(std::string_view folder);

// The list of root objects.
Json ParseScene(std::string_view text, const std::string& file);

// The root object, with the parameters at their defaults.
Json ParseTemplate(std::string_view text, const std::string& file);

// The same for a file, which is read only once.
std::shared_ptr<const Json> LoadTemplate(std::string_view name);

// A member of an object that begins with a capital is a component.
bool IsComponentKey(std::string_view key);

} // namespace SceneFiles
