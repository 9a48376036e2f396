#pragma once

// Registers the component types of this folder. May be called repeatedly.
void addVillagerComponents();
