/*
 * Lists the kinds of each family with their fields, by creating a record of each kind and walking
 * its field table.
 */
#include "programs/match/kinds.h"

#include "data/behaviour_records.h"
#include "simulation/behaviours/statuses/aura.h"

#include <fmt/core.h>

namespace {

template <class Family>
void PrintFamily(std::string_view title)
{
	fmt::print("{}\n", title);
	for (std::string_view name : Kinds::Names(&IsA<Family>)) {
		const std::unique_ptr<Record> record = Kinds::Create(name, &IsA<Family>);
		// The suffix is cut only after Create, which is given the name just as Names lists it.
		if (name.ends_with("Data"))
			name.remove_suffix(4);
		fmt::print("  {}:", name);
		for (const Field& field : *record->Fields().table)
			fmt::print(" {}{}", field.name, field.options.required ? "!" : "");
		fmt::print("\n");
	}
	fmt::print("\n");
}

} // namespace

void PrintKinds()
{
	PrintFamily<TriggerData>("Triggers");
	PrintFamily<Condition>("Conditions");
	PrintFamily<TargetGatherer>("Target gatherers");
	PrintFamily<GameActionData>("Game actions");
	PrintFamily<StatusData>("Statuses");
	PrintFamily<AuraActionData>("Aura actions");
	PrintFamily<IAICalculator>("Calculators");
	fmt::print("A field with \"!\" must be given.\n");
}
