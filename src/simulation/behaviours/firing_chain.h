#pragma once

class VariableObject;

// Firings that set each other off form a chain. A loop in the rules may run through ever new triggers, so only the
// chain as a whole can tell that it will not end. It breaks then: nothing more fires until it has unwound.
//
// Each firing holds one of these. So does a loop of the simulator that rules can keep going, such as that of the
// death check: its firings are then one chain.
class FiringChain {
public:
	static constexpr int kMaxDepth = 64;
	static constexpr int kMaxFirings = 20000;

	FiringChain();
	FiringChain(const FiringChain&) = delete;
	~FiringChain();

	// Counts a firing, and says whether it may take place. The one that breaks the chain is reported.
	bool Admits(const VariableObject& owner);
};
