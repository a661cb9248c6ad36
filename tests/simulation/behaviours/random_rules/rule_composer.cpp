#include "simulation/behaviours/random_rules/rule_composer.h"

#include "common/random/random_sequences.h"
#include "data/behaviour_records.h"
#include "data/variables.h"
#include "engine/core/json.h"

namespace {

using namespace ValueTypes;

// Lists of rules are empty from here on, so that a rule ends.
constexpr int kDeepest = 4;

// The fields whose type does not say enough, each with a list of values to choose from. How often something repeats is
// a constant, which no rule writes: a count of millions would take as long.
const Json& ValuesByField()
{
	static const Json values = [] {
		Json table = ParseJson(R"json({
			"expressionString": ["X", "X1 * X1 - 3", "PlayerPlimpCount - X1", "(Delay + 1) / X2"],
			"cardId": ["Puffling", "Lookout", "PinPrick", "Hailstone", "Juggler", "FreshInk"],
			"plimpIndex": ["CardIndex"],
			"cosmeticId": ["AvatarTinker"],
			"heroId": ["None", "Harrow"],
			"maxTargetCount": ["TargetCount"],
			"drawCharges": ["TriggerCount"],
			"overideVariableLookup": [{"CostToPlayCard": 0}],
			"targetTypes": [["PlayerPlimp", "OpponentPlimp"], ["PlayerMonkey", "OpponentMonkey"], ["PlayerHero", "OpponentHero"],
				["PlayerCard"], ["PlayerDeckCardPlimp", "OpponentCardMonkey"], ["OpponentPlimp", "PlayerMonkey", "OpponentPlimp"]]
		})json");
		table["targetType"] = Json(table["targetTypes"]);
		for (const char* count :
			{"cardVariable", "countVariable", "repeatCount", "repeatVariable", "plimpCount", "monkeyCount", "cardDrawCount"})
			table[count] = {"ConstantValueOne", "ConstantValueTwo"};
		return table;
	}();
	return values;
}

} // namespace

RuleComposer::RuleComposer(const DataStore& store, std::vector<std::string> recordNames, int seed)
	: store(store), recordNames(std::move(recordNames)), random(seed)
{}

Json RuleComposer::Compose(RecordTest family, int depth)
{
	const std::string_view kind = Deal(family);
	composed.insert(kind);
	const std::unique_ptr<Record> sample = Kinds::Create(kind, family);
	Json record = ComposeFields(sample->Fields(), depth + 1);
	record["kind"] = kind;
	if (record.contains("expressionString"))
		KeepExpressionReadable(record);
	if (IsA<GameActionData>(*sample))
		KeepAmountDeclared(record);
	return record;
}

// Each kind has placeholders of its own, and the loader refuses the others.
void RuleComposer::KeepExpressionReadable(Json& record) const
{
	try {
		store.Parse<std::shared_ptr<const Record>>(record.dump());
	} catch (const std::exception&) {
		record["expressionString"] = "1 / 0";
	}
}

// A rule may go to any carrier, and all that they have in common are the constants.
void RuleComposer::KeepAmountDeclared(Json& record) const
{
	const VariableNameObject* amount = store.Parse<std::shared_ptr<const GameActionData>>(record.dump())->OwnAmount();
	if (!amount || amount->name.starts_with("Constant"))
		return;
	for (const char* field : {"damageVariable", "healVariable", "increaseAmount", "variableIncreaseAmount",
			 "variableReduceAmount", "variableToCopy"}) {
		if (record.contains(field))
			record[field] = "ConstantValueThree";
	}
}

Json RuleComposer::ComposeFields(FieldView fields, int depth)
{
	Json members = Json::object();
	for (const Field& field : *fields.table) {
		const std::string name(field.name);
		if (const auto values = ValuesByField().find(name); values != ValuesByField().end())
			members[name] = values->at(random.Next(static_cast<int>(values->size())));
		else if (name == "triggerOnCreate" || name.starts_with("canCancel"))
			members[name] = OneIn(6);
		else if (name == "ownerOnly")
			members[name] = !OneIn(3);
		else if (name != "targetGatherer" || field.options.required || (depth <= kDeepest && !OneIn(3)))
			members[name] = ComposeValue(*field.type, fields.ValueOf(field), depth);
	}
	return members;
}

// The sample is a value of the type, which an object needs to show its fields.
Json RuleComposer::ComposeValue(const ValueType& type, void* sample, int depth)
{
	if (const auto* pointer = dynamic_cast<const RecordPointer*>(&type))
		return pointer->owned ? Compose(pointer->family, depth) : Json(NameOfAny(pointer->family));
	if (const auto* list = dynamic_cast<const List*>(&type))
		return ComposeList(*list, sample, depth);
	if (const auto* object = dynamic_cast<const Object*>(&type)) {
		FieldView fields;
		object->GetFields(sample, fields);
		return ComposeFields(fields, depth);
	}
	if (const auto* enumeration = dynamic_cast<const Enumeration*>(&type))
		return enumeration->table.members[random.Next(static_cast<int>(enumeration->table.members.size()))].name;
	if (&type == &ValueTypeOf<bool>())
		return OneIn(2);
	return random.Next(-1, 4);
}

Json RuleComposer::ComposeList(const List& list, void* sample, int depth)
{
	// Most conditions fail most of the time, and a rule that never acts shows nothing.
	const bool ofConditions = &list == &ValueTypeOf<ConditionList>();
	int length = ofConditions ? OneIn(4) : random.Next(1, 4);
	if (list.fixed)
		length = static_cast<int>(list.Size(sample));
	else if (depth > kDeepest)
		length = 0;

	list.Resize(sample, length);
	Json elements = Json::array();
	for (int index = 0; index < length; ++index)
		elements.push_back(ComposeValue(list.element(), list.At(sample, index), depth));
	return elements;
}

std::string_view RuleComposer::Deal(RecordTest family)
{
	std::vector<std::string_view>& kinds = undealt[family];
	if (kinds.empty()) {
		kinds = Kinds::Names(family);
		ShuffleInPlace(kinds, random);
	}
	const std::string_view kind = kinds.back();
	kinds.pop_back();
	return kind;
}

std::string RuleComposer::NameOfAny(RecordTest family)
{
	std::vector<std::string>& fitting = recordsByFamily[family];
	if (fitting.empty())
		std::ranges::copy_if(
			recordNames, std::back_inserter(fitting), [&](const auto& name) { return store.Find(name, family) != nullptr; });
	if (fitting.empty())
		throw std::logic_error("a kind refers to a family of records that the composer was given none of");
	return fitting[random.Next(static_cast<int>(fitting.size()))];
}
