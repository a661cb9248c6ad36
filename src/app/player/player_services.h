#pragma once

// The layers below the player ask small interfaces for what they need of it. Here these get their answers from whoever is
// signed in at the moment, and from the settings document.

// For analytics, the match screen and the choice of the settings' branch. They outlast restarts.
void InstallPlayerServices();
