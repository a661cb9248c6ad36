#pragma once

#include "engine/core/task.h"

class Application;

// What every screen needs, once the assets can be loaded.
Task<> LoadRecordsSoundAndTexts();

// The same with the packaged assets, for a program that does without "Main". It runs frames until the texts are there.
void StartServices(Application& application);
