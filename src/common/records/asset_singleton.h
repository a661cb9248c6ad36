#pragma once

#include "engine/content/data_store.h"

// The base of a data asset of which the content has one.
template <class T>
class AssetSingleton : public DataAsset {
public:
	// The one in the installed store, or null.
	static const T* Instance()
	{
		if (foundAtRevision != DataStore::Revision()) {
			foundAtRevision = DataStore::Revision();
			instance = DataStore::Installed() ? DataStore::Installed()->Last<T>() : nullptr;
		}
		return instance;
	}

private:
	static inline const T* instance = nullptr;
	static inline int foundAtRevision = -1;
};
