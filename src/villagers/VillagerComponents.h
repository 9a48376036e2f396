#pragma once

// Adds the components of people and animals to those that templates and scenes can name. Safe to call again.
void addVillagerComponents();
