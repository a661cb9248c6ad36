/*
 * Keeps the tables from path to handler, which modules fill and a lookup by exact path reads.
 * Plain and waiting handlers share one table, so a path can have only one of them; documents have
 * their own.
 */
#include "local_services/routes.h"

namespace Local {
namespace {

template <class T>
void Insert(std::map<std::string, T>& table, const std::string& path, T entry)
{
	if (!table.emplace(path, std::move(entry)).second)
		throw std::logic_error("The path is answered twice: " + path);
}

template <class T>
const T* FindIn(const std::map<std::string, T>& table, const std::string& path)
{
	const auto found = table.find(path);
	// A std::map does not move its entries, so the pointer stays valid when more paths are added.
	return found == table.end() ? nullptr : &found->second;
}

} // namespace

void Routes::Add(Service service, const std::string& path, Handler handler, RouteOptions options)
{
	Insert(routes, path, {service, options, std::move(handler)});
}

void Routes::AddWaiting(Service service, const std::string& path, WaitingHandler handler, RouteOptions options)
{
	Insert(routes, path, {service, options, std::move(handler)});
}

void Routes::AddDocument(const std::string& path, Document document)
{
	Insert(documents, path, std::move(document));
}

const Routes::Route* Routes::Find(const std::string& path) const
{
	return FindIn(routes, path);
}

const Routes::Document* Routes::FindDocument(const std::string& path) const
{
	return FindIn(documents, path);
}

} // namespace Local
