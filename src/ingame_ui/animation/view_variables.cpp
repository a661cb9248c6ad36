/*
 * Keeps three maps in step, so that a view can tell a change from a value it has shown already.
 * The writers differ only in which maps they touch, and Base and Previous fall back on the current
 * value.
 */
#include "ingame_ui/animation/view_variables.h"

int ReadVariable(const VariableMap& values, VariableId variable, int otherwise)
{
	const int* value = values.Find(variable);
	return value ? *value : otherwise;
}

void ViewVariables::Reset(const VariableMap& values)
{
	current = base = previous = values;
}

void ViewVariables::Replace(const VariableMap& values)
{
	current = previous = values;
}

void ViewVariables::SetStarting(VariableId variable, int value)
{
	if (!base.contains(variable))
		base[variable] = value;
	current[variable] = previous[variable] = value;
}

void ViewVariables::Add(VariableId variable, int value)
{
	current[variable] = base[variable] = previous[variable] = value;
}

void ViewVariables::Set(VariableId variable, int value)
{
	// Read before current is overwritten. A variable not held yet gives 0 here, so a first value
	// of 5 shows as a change from 0.
	previous[variable] = Get(variable);
	current[variable] = value;
}

int ViewVariables::Get(VariableId variable) const
{
	return ReadVariable(current, variable);
}

int ViewVariables::Base(VariableId variable) const
{
	return ReadVariable(base, variable, Get(variable));
}

int ViewVariables::Previous(VariableId variable) const
{
	return ReadVariable(previous, variable, Get(variable));
}
