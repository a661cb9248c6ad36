#pragma once

// Prints every kind of the language of cards, family by family, with its fields. A "!" marks those that must be given.
void PrintKinds();
