#pragma once

class Application;

// Readies assets, records, sound and texts for the first scene. It runs frames until the texts are there.
void StartServices(Application& application);
