#pragma once

#include "common/basics/debug.h"
#include "common/basics/strings.h"
#include "engine/core/type_name.h"
#include "settings/document/server_event.h"
#include "settings/remote/static_documents.h"

// The base of a kind of event whose bulk is a static document of its own, which the event names.
template <class Metadata, class Data>
struct RemoteDataServerEvent : ServerEvent<Metadata>, KeptByTasks {
	using DataPtr = std::shared_ptr<const Data>;

	// Null when the event names no document. Callers share a download, and after a failure the next one tries again.
	Task<DataPtr> GetData() const
	{
		if (!eventData && eventDataTask.IsDone())
			eventDataTask = Download();
		return eventDataTask;
	}

	bool HasCachedEventData() const { return eventData != nullptr; }
	DataPtr CachedEventData() const { return eventData; }

	std::string dataId;

	FIELDS_WITH_BASE(ServerEvent<Metadata>, Named("name", dataId))

protected:
	// Where the documents of this kind lie on the content server.
	virtual std::string DataFolder() const = 0;

	// Gives what is to be used in place of the download, which may be null.
	virtual DataPtr ValidateData(DataPtr data) const { return data; }

private:
	Task<DataPtr> Download() const
	{
		if (Strings::IsBlank(dataId)) {
			QMDebug::LogErrorFormat("Can't load data for empty ID @ {} with ID {}! Ensure the event's name on the events manager "
									"matches a data file.",
				SimpleTypeName(typeid(*this)), this->id);
			co_return nullptr;
		}
		eventData = ValidateData(co_await StorageDataFetcher::Get<Data>(DataFolder(), dataId));
		co_return eventData;
	}

	mutable Task<DataPtr> eventDataTask;
	mutable DataPtr eventData;
};
