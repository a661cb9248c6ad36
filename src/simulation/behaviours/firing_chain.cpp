#include "simulation/behaviours/firing_chain.h"

#include "simulation/behaviours/content_error.h"

namespace {

struct Progress {
	int depth = 0;
	int firings = 0;
	bool broken = false;
};

// It follows the call stack, and so carries nothing from one command or match to the next.
thread_local Progress progress;

} // namespace

FiringChain::FiringChain()
{
	++progress.depth;
}

FiringChain::~FiringChain()
{
	if (--progress.depth == 0)
		progress = {};
}

bool FiringChain::Admits(const VariableObject& owner)
{
	if (!progress.broken && (progress.depth > kMaxDepth || ++progress.firings > kMaxFirings)) {
		progress.broken = true;
		ReportContentError(owner, ContentError("triggers keep setting each other off"));
	}
	return !progress.broken;
}
