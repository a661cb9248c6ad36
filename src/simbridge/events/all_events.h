#pragma once

// Every kind of record. Code that makes or shows one family includes only that family.

#include "simbridge/events/announcement_events.h"
#include "simbridge/events/attachment_events.h"
#include "simbridge/events/board_events.h"
#include "simbridge/events/choice_events.h"
#include "simbridge/events/combat_events.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/events/stored_board_events.h"
#include "simbridge/events/tutorial_events.h"
#include "simbridge/events/variable_events.h"
