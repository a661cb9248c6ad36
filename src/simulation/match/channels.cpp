/*
 * Puts each subscriber into one list, its subject's or the channel's own, and brings the two
 * together in order when the channel fires or asks.
 */
#include "simulation/match/channels.h"

#include "simulation/objects/simulation_object.h"

int EventPriority::Value() const
{
	return owner ? level - owner->GetPriority() : level;
}

void Subscription::Remove()
{
	if (List* list = std::exchange(listedIn, nullptr))
		list->EraseIf([this](const Listing& listing) { return listing.subscription == this; });
}

Subscription& Channel::Enlist(Subscription& subscription, const Subject* subject)
{
	subscription.number = joinCount++;
	subscription.listedIn = subject ? &subject->subscriptions : &withoutSubject;
	subscription.listedIn->push_back({this, &subscription});
	return subscription;
}

void Channel::MergeThoseWithoutSubject(Snapshot& snapshot) const
{
	for (const Subscription::Listing& listing : withoutSubject)
		snapshot.push_back(listing.subscription);
	// Numbers run across both lists: subscribers 0 and 3 of the subject and 1 without one come out
	// as 0, 1, 3.
	snapshot.StableSortBy([](const Subscription* subscription) { return subscription->number; });
}

Channel::Snapshot Channel::InPriorityOrder(const Subject* subject) const
{
	Snapshot snapshot = InJoiningOrder(subject);
	// Negated to put the highest first, and widened before that because the lowest int has no
	// positive counterpart.
	snapshot.StableSortBy([](const Subscription* subscription) { return -int64_t{subscription->priority.Value()}; });
	return snapshot;
}
