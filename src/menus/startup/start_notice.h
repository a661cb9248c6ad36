#pragma once

#include "engine/core/clock.h"

#include <string>

// Bad news from before there was a screen. The title tells it, once.
namespace StartNotice {

// Title and body are keys of the texts, and the body may name the date.
void Set(std::string title, std::string body, DateTime date = {});

// Does nothing when there is none.
void Show();

} // namespace StartNotice
