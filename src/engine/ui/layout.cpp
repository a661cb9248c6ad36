#include "engine/ui/layout.h"

#include "engine/ui/layout_rules.h"

namespace {

// Rules that contradict each other never settle.
constexpr int kMostRounds = 3;
constexpr float kUnnoticedChange = 0.01f;

// Empties itself, because every rule is disabled before it ends.
std::vector<LayoutRule*> runningRules;

// Parents first, and an object's own size before the places of its children.
int RankOf(const LayoutRule& rule)
{
	int rank = dynamic_cast<const LayoutGroup*>(&rule) ? 1 : 0;
	for (const SceneObject* above = rule.Object().Parent(); above; above = above->Parent())
		rank += 2;
	return rank;
}

std::vector<LayoutRule*> RulesInOrder(const SceneObject* root)
{
	std::vector<std::pair<int, LayoutRule*>> ranked;
	for (LayoutRule* rule : runningRules) {
		if (!root || rule->Object().IsWithin(*root))
			ranked.emplace_back(RankOf(*rule), rule);
	}
	std::ranges::stable_sort(ranked, {}, [](const auto& entry) { return entry.first; });

	std::vector<LayoutRule*> rules;
	for (const auto& [rank, rule] : ranked)
		rules.push_back(rule);
	return rules;
}

// False when a width changed with a height, as that of a fixed shape does: what lies inside must be placed again.
bool ApplyOnce(const std::vector<LayoutRule*>& rules)
{
	for (LayoutRule* rule : rules)
		rule->Apply(0);

	bool settled = true;
	for (LayoutRule* rule : rules) {
		const float width = rule->Object().Size().x;
		rule->Apply(1);
		settled &= std::abs(rule->Object().Size().x - width) < kUnnoticedChange;
	}
	return settled;
}

void ApplyRules(const SceneObject* root)
{
	const std::vector<LayoutRule*> rules = RulesInOrder(root);
	for (int round = 0; round < kMostRounds; ++round) {
		if (ApplyOnce(rules))
			return;
	}
}

} // namespace

void LayoutRule::OnEnable()
{
	runningRules.push_back(this);
}

void LayoutRule::OnDisable()
{
	std::erase(runningRules, this);
}

void Layout::Update()
{
	ApplyRules(nullptr);
}

void Layout::Arrange(SceneObject& root)
{
	ApplyRules(&root);
}
