#pragma once

#include "data/ids.h"
#include "engine/text/text.h"
#include "engine/ui/widget.h"

#include <span>

class ClientUI;

// The picked ids in the order in which they are sent. A new pick takes the place that was given up last.
class PickList {
public:
	void Add(ObjectId id);
	void Remove(ObjectId id);
	bool Contains(ObjectId id) const { return std::ranges::find(slots, id) != slots.end(); }
	std::vector<ObjectId> Ids() const;
	int Count() const { return static_cast<int>(slots.size() - freed.size()); }

private:
	std::vector<std::optional<ObjectId>> slots;
	std::vector<size_t> freed;
};

// Lets the player choose targets on the board when the match asks for some. Every change is reported, so that a turn that
// runs out takes what was picked so far. Its object fills a canvas, on which the marks follow their views.
class TargetPicker : public Component {
public:
	struct Request {
		std::vector<ObjectId> availableTargets;
		ObjectId pickerSource;
		int maxPickCount = 0;
		bool targetUpto = false;
	};

	void Init(ClientUI& owner) { half = &owner; }

	// Without a candidate it answers at once.
	void StartTargetPicking(Request newRequest);
	void StopTargetPicking();
	void UpdateTargetPicking();

	bool IsPicking() const { return picking.has_value(); }
	std::span<const ObjectId> Candidates() const;
	std::vector<ObjectId> Picked() const { return pickedTargets.Ids(); }

	// The candidate under the pointer, or Default.
	ObjectId AimedAt() const { return aimedAt; }

	Ref<SceneObject> targetPickPanel;
	Ref<Text> request;
	Ref<Button> confirmBtn;
	Ref<SceneObject> marks;
	Ref<SceneObject> targetUI;
	Ref<SceneObject> targetSourceUI;

	FIELDS(targetPickPanel, request, confirmBtn, marks, targetUI, targetSourceUI)

protected:
	void OnCreate() override { Listen(confirmBtn->onClick, &TargetPicker::TargetsPicked); }
	void OnLateUpdate() override;

private:
	void TargetsPicked();
	void Toggle(ObjectId id);
	void AddTarget(ObjectId id);
	void RemoveTarget(ObjectId id);
	void SendNewTargetPicked();
	int NeededCount() const;
	std::string RequestText() const;

	ClientUI* half = nullptr;
	std::optional<Request> picking;
	PickList pickedTargets;
	OrderedMap<ObjectId, Ref<SceneObject>> markOf;
	ObjectId aimedAt;
	std::pair<ObjectId, TimeSpan> lastToggle;
	bool draggingTargetPicker = false;

	// A press that began before the question was asked does not answer it.
	bool pressedWhilePicking = false;
};
